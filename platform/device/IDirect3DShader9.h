#pragma once

#include "base/Math.h"
#include "base/com_ptr.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace Kesk {

class GlContext;

// A value that the device itself gives to a program, if this has a place for it.
template <class T> struct Uniform {
    int place = -1;
    std::optional<T> sent;

    bool Changes(const T& value) {
        if (place < 0 || sent == value) return false;
        sent = value;
        return true;
    }
};

// A linked pair of shaders.
struct ShaderProgram {
    uint32_t program = 0;
    bool knowsStages = false; // which of them its fixed textures are
    Uniform<Math::Vector2> halfPixel;
    Uniform<Math::Vector2> alphaTest; // comparison and reference
    Uniform<Math::Matrix4> transform;
    Uniform<Math::Vector4> factor;
};

// One half of a pair of shaders.
class IDirect3DShader9 : public ReferenceCounted {
public:
    // Only the last kind heeds the alpha test: a shader that may drop pixels is much slower, even when it drops none.
    enum Kind { Vertex, Pixel, TestedPixel };

private:
    friend class EffectReader;
    friend class IDirect3DDevice9;

    IDirect3DShader9(const com_ptr<GlContext>& context, uint32_t kind);
    ~IDirect3DShader9() override;

    // Null with the compiler's errors.
    static com_ptr<IDirect3DShader9> Create(
        const com_ptr<GlContext>& context, Kind kind, const std::string& source, std::string& errors);

    // Of a pixel shader with this vertex shader; null with the linker's errors.
    ShaderProgram* GetProgram(IDirect3DShader9& vertex, std::string& errors);

    com_ptr<GlContext> context;
    uint32_t shader;
    std::map<uint32_t, ShaderProgram> programs;
};

}
