/*
 * Writes the GLSL for draws without shaders of their own. The vertex shader is a fixed text, while
 * MakeFixedPixelShader builds the pixel shader from the texture stage states, up to the first
 * stage whose colour operation is disabled. For each of these stages Join writes one line for
 * colour and one for alpha. The GLSL variable current carries the result from stage to stage,
 * starting as v_color and ending as the pixel.
 */
#include "platform/device/FixedFunction.h"

#include "base/StringUtil.h"

#include <algorithm>

namespace Kesk {

const char* const FixedVertexShader = R"(
uniform mat4 d3d_transform;
vec4 Vertex() {
    v_color = a_color;
    v_uv = a_uv;
    v_uv2 = a_uv2;
    return d3d_transform * vec4(a_pos, 1);
})";

// By D3DTEXTUREARGUMENT.
static constexpr const char* arguments[] = {"v_color", "current", "texel", "d3d_factor"};

// By D3DTEXTUREOP, with a and b as the arguments.
static constexpr const char* operations[] = {"a", "current", "a", "b", "a * b", "a * b * 2.0", "a * b * 4.0", "a + b",
    "a + b - 0.5", "(a + b - 0.5) * 2.0", "a - b", "a + b - a * b", "mix(b, a, v_color.a)", "mix(b, a, texel.a)",
    "mix(b, a, d3d_factor.a)", "a + b * (1.0 - texel.a)", "mix(b, a, current.a)"};

static std::string Join(const char* result, const TextureStage& stage, D3DTEXTURESTAGESTATETYPE operation) {
    // The two arguments lie directly behind their operation in the states, hence + 1 and + 2.
    // Operations past the table take its last entry; & 3 drops higher bits of an argument, so 0x12
    // becomes 2, "texel".
    size_t number = std::min<size_t>(stage[operation], std::size(operations) - 1);
    return Format("a = %s, b = %s, %s = %s;\n", arguments[stage[operation + 1] & 3],
        arguments[stage[operation + 2] & 3], result, operations[number]);
}

std::string MakeFixedPixelShader(std::span<const TextureStage> stages) {
    std::string samplers, steps;
    for (size_t i = 0; i < stages.size() && stages[i][D3DTSS_COLOROP] != D3DTOP_DISABLE; ++i) {
        samplers += Format("uniform sampler2D d3d_texture%d;\n", i);
        steps += Format("texel = texture(d3d_texture%d, %s);\n", i, i ? "v_uv2" : "v_uv");
        steps += Join("color", stages[i], D3DTSS_COLOROP);
        steps += Join("alpha", stages[i], D3DTSS_ALPHAOP);
        // Both steps above may read the former current, so it changes only after both.
        steps += "current = vec4(color.rgb, alpha.a);\n";
        // Without a graphics card a shader that only picks and multiplies is several times as fast.
        if (std::max(stages[i][D3DTSS_COLOROP], stages[i][D3DTSS_ALPHAOP]) > D3DTOP_MODULATE)
            steps += "current = clamp(current, 0.0, 1.0);\n";
    }
    return samplers + "uniform vec4 d3d_factor;\nvec4 Pixel() {\nvec4 texel, a, b, color, alpha, current = v_color;\n" +
           steps + "return current;\n}";
}

}
