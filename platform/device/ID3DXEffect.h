#pragma once

#include "platform/device/IDirect3DDevice9.h"

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

// Effects are text files of our own:
//
//     #include "Common.fx"
//
//     shared param float4 fog_color;                     // one value for all effects of a pool
//     param matrix  wvp : WorldViewProjection;
//     param texture diffuse_tex <name = "spark.png">;    // the first texture is stage 0
//     param float4  tint = 1 1 1 1;
//     varying float height;                              // from vertex to pixel, besides v_color, v_uv and v_uv2
//
//     functions { vec4 twice(vec4 c) { return c + c; } }
//     vertex plain { v_color = a_color; v_uv = a_uv; height = a_pos.y; return wvp * vec4(a_pos, 1); }
//     pixel textured { return texture(diffuse_tex, v_uv) * v_color * tint; }
//
//     technique Shader2 <RenderingSorting = 2> {
//         pass p0 <RenderingPass = PASS_STD> {
//             vertex = plain;
//             pixel = textured;
//             AlphaBlendEnable = true;
//             SrcBlend = SrcAlpha;
//             DestBlend = InvSrcAlpha;
//             AddressU[0] = Clamp;
//         }
//     }
//
// Bodies are GLSL 3.30. A vertex has a_pos, a_normal, a_color, a_specular, a_uv and a_uv2; what the buffer lacks is
// white or 0. States and their values have the names of Direct3D 9 without prefixes; behind the names of samplers and
// texture stages may stand a stage. "vertex = null; pixel = null;" draws with the device's transforms and texture
// stages.
namespace Kesk {

// What stands between angle brackets; numbers and macros in decimal.
using EffectAnnotations = std::map<std::string, std::string, std::less<>>;

struct EffectParameter {
    enum class Type { Int = 1, Float, Float2, Float3, Float4, Matrix, Texture = 8 };

    std::string name, semantic;
    EffectAnnotations annotations;
    Type type;
    std::vector<std::byte> value; // 4 bytes a number, all elements of an array in a row; empty for a texture
    com_ptr<IDirect3DTexture9> texture;
    uint32_t version = 1; // grows with each change

    // They copy at most what the parameter holds.
    void SetValue(std::span<const std::byte> bytes);
    void SetMatrix(const Math::Matrix4& matrix);
    void SetMatrixPointerArray(std::span<const Math::Matrix4* const> matrices);
    void SetVector(const Math::Vector4& vector);
    void SetTexture(IDirect3DTexture9* next);
};

// A render state, or the state of a sampler or texture stage.
struct EffectState {
    enum Kind { Render, Sampler, Stage };

    Kind kind;
    int stage;
    uint32_t type, value;
};

struct EffectPass {
    // Where a parameter goes: to a place in the program or to a stage.
    struct Use {
        EffectParameter* parameter;
        int place;
        uint32_t sentVersion = 0;
    };

    std::string name;
    EffectAnnotations annotations;
    std::vector<EffectState> states;
    bool setsShaders = false;
    com_ptr<IDirect3DShader9> vertex, pixel;
    ShaderProgram* program = nullptr;
    std::vector<Use> values, textures;
};

struct EffectTechnique {
    std::string name;
    EffectAnnotations annotations;
    std::vector<EffectPass> passes;
};

// The shared parameters of several effects.
class ID3DXEffectPool : public ReferenceCounted {
private:
    friend class EffectReader;

    std::map<std::string, std::shared_ptr<EffectParameter>> parameters;
};

// Opens the files that an effect includes.
class ID3DXInclude {
public:
    // Nothing when the file can't be read.
    virtual std::optional<std::string> Open(const std::string& name) = 0;

    // The file opened last was read to its end.
    virtual void Close() {}

protected:
    ~ID3DXInclude() = default;
};

class ID3DXEffect : public ReferenceCounted {
public:
    // All of them draw on this device; the first one is chosen.
    const std::vector<EffectTechnique>& GetTechniques() const { return techniques; }
    const EffectTechnique* GetTechniqueByName(std::string_view name) const;

    std::span<const std::shared_ptr<EffectParameter>> GetParameters() const { return parameters; }
    EffectParameter* GetParameterByName(std::string_view name) const;
    bool IsParameterUsed(const EffectParameter& parameter, const EffectTechnique& technique) const;

    // Takes the states of the passes in place of the device; null is the device again.
    void SetStateManager(const com_ptr<ID3DXEffectStateManager>& manager);

    void SetTechnique(const EffectTechnique& technique);
    const EffectTechnique& GetTechnique() const { return *technique; }

    // Sends the states and parameters of a pass of the chosen technique; nothing has to end it.
    void BeginPass(int pass);

    // Sends the parameters that changed since.
    void CommitChanges();

    // Lets go of textures in default memory.
    void OnLostDevice();

private:
    friend class EffectReader;

    explicit ID3DXEffect(IDirect3DDevice9& device) : device(&device), manager(&device) {}

    com_ptr<IDirect3DDevice9> device;
    com_ptr<ID3DXEffectStateManager> manager;
    std::vector<EffectTechnique> techniques;
    std::vector<std::shared_ptr<EffectParameter>> parameters;
    EffectTechnique* technique = nullptr;
    EffectPass* pass = nullptr;
};

}
