#pragma once

#include "base/Math.h"
#include "platform/device/FixedFunction.h"
#include "platform/device/IDirect3DBuffer9.h"
#include "platform/device/IDirect3DShader9.h"
#include "platform/device/IDirect3DTexture9.h"

#include <array>
#include <map>
#include <string>

namespace Kesk::Platform {
class Window;
}

namespace Kesk {

// Takes the states that an effect's pass sets: the device itself, or whoever stands before it.
class ID3DXEffectStateManager : public virtual IReferenceCounted {
public:
    virtual void SetRenderState(D3DRENDERSTATETYPE state, uint32_t value) = 0;
    virtual void SetSamplerState(int sampler, D3DSAMPLERSTATETYPE state, uint32_t value) = 0;
    virtual void SetTextureStageState(int stage, D3DTEXTURESTAGESTATETYPE state, uint32_t value) = 0;
    virtual void SetTexture(int stage, IDirect3DTexture9* texture) = 0;
    virtual void SetVertexShader(IDirect3DShader9* shader) = 0;
    virtual void SetPixelShader(IDirect3DShader9* shader) = 0;
};

// Draws into its back buffer and textures; Present shows the back buffer in the window.
// Without shaders it draws with the three transforms and the texture stages.
class IDirect3DDevice9 : public ReferenceCounted, public ID3DXEffectStateManager {
public:
    // D3D_OK, or how far a lost device is: D3DERR_DEVICELOST, then D3DERR_DEVICENOTRESET until it is reset.
    HRESULT TestCooperativeLevel() const { return state; }

    // Takes the window's new size, if the parameters name none, and makes a lost device usable again.
    HRESULT Reset(D3DPRESENT_PARAMETERS& parameters);

    // For tests: brings the device into one of the states above. Losing it empties all that lives in default memory.
    void SimulateLoss(HRESULT lost);

    HRESULT Present();
    void SetGammaRamp(const D3DGAMMARAMP& ramp);

    // Bytes, as far as 32 bits count.
    uint32_t GetAvailableTextureMem() const;

    // Null when the size or the format is impossible. No levels ask for the whole chain.
    com_ptr<IDirect3DTexture9> CreateTexture(
        int width, int height, int levels, uint32_t usage, D3DFORMAT format, D3DPOOL pool);
    com_ptr<IDirect3DSurface9> CreateDepthStencilSurface(int width, int height);
    com_ptr<IDirect3DBuffer9> CreateBuffer(int bytes, uint32_t usage = 0);

    // GLSL 3.30 that defines "vec4 Vertex()", a place as Direct3D counts it, or "vec4 Pixel()", a colour.
    // Null with the compiler's errors.
    com_ptr<IDirect3DShader9> CreateShader(IDirect3DShader9::Kind kind, const std::string& source, std::string& errors);

    // The new target's whole area becomes the viewport.
    HRESULT SetRenderTarget(const com_ptr<IDirect3DTexture9>& texture);
    const com_ptr<IDirect3DTexture9>& GetRenderTarget() const { return target; }

    // Null draws without depth and stencil.
    void SetDepthStencilSurface(const com_ptr<IDirect3DSurface9>& surface);
    const com_ptr<IDirect3DSurface9>& GetDepthStencilSurface() const { return depthStencil; }

    void SetViewport(const D3DVIEWPORT9& area);
    const D3DVIEWPORT9& GetViewport() const { return viewport; }

    // In pixels; works while D3DRS_SCISSORTESTENABLE is on.
    void SetScissorRect(const Math::Rect& rect);

    HRESULT Clear(uint32_t flags, uint32_t color, float depth, uint32_t stencil);

    // Copies the whole picture, scaled if the sizes differ.
    HRESULT StretchRect(IDirect3DTexture9& from, IDirect3DTexture9& to, D3DTEXTUREFILTERTYPE filter);

    // Into a texture of the same size and format in system memory.
    HRESULT GetRenderTargetData(IDirect3DTexture9& from, IDirect3DTexture9& to);

    void SetRenderState(D3DRENDERSTATETYPE state, uint32_t value) override;
    void SetSamplerState(int sampler, D3DSAMPLERSTATETYPE state, uint32_t value) override;
    void SetTextureStageState(int stage, D3DTEXTURESTAGESTATETYPE state, uint32_t value) override;
    void SetTexture(int stage, IDirect3DTexture9* texture) override;
    void SetVertexShader(IDirect3DShader9* shader) override;
    void SetPixelShader(IDirect3DShader9* shader) override;
    void SetTransform(D3DTRANSFORMSTATETYPE type, const Math::Matrix4& matrix);

    void SetStreamSource(const com_ptr<IDirect3DBuffer9>& vertices, int offset, int stride);
    void SetFVF(uint32_t format);
    void SetIndices(const com_ptr<IDirect3DBuffer9>& indices);

    HRESULT DrawPrimitive(D3DPRIMITIVETYPE type, int startVertex, int primitiveCount);
    HRESULT DrawIndexedPrimitive(D3DPRIMITIVETYPE type, int baseVertex, int startIndex, int primitiveCount);

    // What was really sent to the graphics card since the last Present.
    struct Statistics {
        int draws = 0, states = 0;
    };
    const Statistics& GetStatistics() const { return statistics; }

private:
    friend class Direct3D9;
    friend class EffectReader;
    friend class ID3DXEffect;

    IDirect3DDevice9(Platform::Window& window, const com_ptr<GlContext>& context, D3DPRESENT_PARAMETERS& parameters);
    ~IDirect3DDevice9() override;

    void MakeBackBuffer(D3DPRESENT_PARAMETERS& parameters);
    void SetDefaultStates();
    void UseProgram(const ShaderProgram& program);

    // Bring the graphics card up to date.
    bool Prepare();
    void SendTarget();
    void SendStates();
    void SendVertexFormat();
    bool SendShaders();

    void MakeFixedPixelShader();
    void BindFramebuffer(uint32_t place, IDirect3DTexture9& texture);

    Platform::Window& window;
    com_ptr<GlContext> context;
    HRESULT state = D3D_OK;
    Statistics statistics;
    uint32_t changes = 0; // what the graphics card doesn't know yet

    com_ptr<IDirect3DTexture9> backBuffer, target;
    com_ptr<IDirect3DSurface9> depthStencil;
    D3DVIEWPORT9 viewport;
    Math::Rect scissor;

    std::array<uint32_t, RenderStateCount> renderStates{};
    std::array<std::array<uint32_t, SamplerStateCount>, StageCount> samplerStates{};
    std::array<uint32_t, StageCount> samplers{};
    std::array<com_ptr<IDirect3DTexture9>, StageCount> textures;
    com_ptr<IDirect3DTexture9> white; // where a stage has no texture
    std::array<TextureStage, StageCount> textureStages{};
    Math::Matrix4 world, view, projection;

    com_ptr<IDirect3DShader9> vertexShader, pixelShader, fixedVertexShader, fixedPixelShader;
    std::map<std::pair<IDirect3DShader9::Kind, decltype(textureStages)>, com_ptr<IDirect3DShader9>> fixedPixelShaders;
    uint32_t program = 0;

    com_ptr<IDirect3DBuffer9> vertices, indices;
    uint32_t vertexArray = 0, vertexFormat = 0;
    int vertexOffset = 0, stride = 0;
};

}
