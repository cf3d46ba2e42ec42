#pragma once

#include "graphics/Adapter.h"
#include "graphics/IRender.h"
#include "graphics/Resource/AsynchronousLoader.h"
#include "graphics/Resource/Cache.h"
#include "graphics/implementation/direct3d9/Buffer.h"
#include "graphics/implementation/direct3d9/Effect.h"
#include "graphics/implementation/direct3d9/StateManager.h"

namespace Kesk::Graphics {

constexpr int QuadsPerDraw = 10000;

// One thing of a batch.
struct DrawItem {
    const DrawCall* call;
    const MaterialParameters* parameters; // of the call, or null
    const Math::Matrix4 *world, *view, *projection;
};

// The window's picture and what draws on it.
class Device : public ReferenceCounted {
public:
    Device(Adapter& adapter, Platform::Window& window);
    ~Device() override { loader.Stop(); }

    Adapter& GetAdapter() const { return adapter; }
    const D3DCAPS9& GetCaps() const { return caps; }
    IDirect3DDevice9& GetDirect3D() const { return *device; }
    ITexture::Info GetBackBufferInfo() const;

    com_ptr<IBuffer> CreateStaticBuffer(const BufferInfo& info) { return MakeCounted<Buffer>(*device, info); }
    com_ptr<IBuffer> CreateDynamicBuffer(const BufferInfo& info) { return MakeCounted<Buffer>(sharedBuffers, info); }
    void SetDynamicBuffersValid(bool areValid) { sharedBuffers.areValid = areValid; } // unused by the game
    com_ptr<Effect> GetEffect(const std::wstring& file) { return effects.Get(file); }

    // D3D_OK when it can draw. A lost device comes back in three steps; what else lives in its memory is freed before
    // the second and made again after it.
    HRESULT TestCooperativeLevel() const { return device->TestCooperativeLevel(); }
    void OnDeviceLost();
    void Reset();
    void OnDeviceReset();

    // Forgets the dynamic vertices and what depth buffer was bound.
    void BeginFrame();
    void Present() { device->Present(); }

    // Null is the window's picture.
    void SetRenderTarget(ITexture* target, bool useDepth);
    void SetViewport(const D3DVIEWPORT9& area) { device->SetViewport(area); }
    void Clear(const ClearValues& values);
    void CopyBackBufferToTexture(ITexture& to);
    void CopyTextureToTexture(ITexture& from, ITexture& to);

    void SetGammaRamp(const D3DGAMMARAMP& ramp) { device->SetGammaRamp(ramp); }
    void SetCullInversion(bool invert) { stateManager->SetCullInversion(invert); }
    void SetDrawParameters(const MaterialParameters* parameters) { drawParameters = parameters; }

    // Draws things that share an effect and this group of its passes.
    void DrawBatch(const PassInfo& pass, std::span<const DrawItem> items, const TransformOverrides& overrides);

    // Lets others draw, who may leave any state behind.
    void DrawForeign(const std::function<void(IDirect3DDevice9&)>& draw);

private:
    com_ptr<IDirect3DDevice9> CreateDevice(Platform::Window& window);
    void FillPresentParameters();
    D3DFORMAT FindSupportedFormat(bool with32Bits);
    int FindMultiSampleType();
    void InitializeGpuState();
    void Draw(const DrawCall& call, int count);

    Adapter& adapter;
    AsynchronousLoader& loader = AsynchronousLoader::Instance(); // no job runs while the device is away
    com_ptr<IDirect3D9> direct3D;
    D3DCAPS9 caps;
    D3DPRESENT_PARAMETERS present;
    bool lazyClears = true; // a new depth buffer is cleared before its first draw
    com_ptr<IDirect3DDevice9> device;
    com_ptr<IDirect3DTexture9> backBuffer;
    com_ptr<IDirect3DSurface9> depthStencil;

    com_ptr<StateManager> stateManager;
    com_ptr<ID3DXEffectPool> effectPool;
    Resource::Cache<Effect> effects;
    SharedBuffers sharedBuffers;
    com_ptr<IBuffer> quadIndices;

    const MaterialParameters* drawParameters = nullptr;
    uint32_t pendingClears = 0; // D3DCLEAR flags
    bool isDepthKnown = false;
};

// A thing's matrices with the overrides of its flush.
Transforms Combine(const DrawItem& item, const TransformOverrides& overrides);

// What a result of Direct3D means.
const wchar_t* GetDirect3DErrorText(HRESULT result);

}
