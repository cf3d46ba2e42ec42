/*
 * Compiles shaders and links them in pairs. Create wraps the given source with inputs and a main
 * function that calls its Vertex() or Pixel(), which is where Direct3D's conventions turn into
 * OpenGL's. GetProgram is called on the pixel shader, which owns the linked programs and finds
 * them by the vertex shader's name. The places of the device's uniforms are looked up once, at
 * linking.
 */
#include "platform/device/IDirect3DShader9.h"

#include "platform/device/GlContext.h"

namespace Kesk {

// The locations must keep the order of the elements in SendVertexFormat, which enables attributes
// by their index there. The outputs have to match the inputs in PixelShaderStart by name and type,
// or linking fails.
static const std::string VertexShaderStart = R"(#version 330 core
layout(location = 0) in vec3 a_pos;
layout(location = 1) in vec3 a_normal;
layout(location = 2) in vec4 a_color;
layout(location = 3) in vec4 a_specular;
layout(location = 4) in vec2 a_uv;
layout(location = 5) in vec2 a_uv2;
out vec4 v_color;
out vec2 v_uv, v_uv2;
)";

// Direct3D counts pixels from their centres, rows from the top and depths from 0.
static const std::string VertexShaderEnd = R"(
uniform vec2 d3d_half_pixel;
void main() {
    vec4 place = Vertex();
    place.xy += d3d_half_pixel * place.w;
    gl_Position = vec4(place.x, -place.y, 2.0 * place.z - place.w, place.w);
})";

static const std::string PixelShaderStart = R"(#version 330 core
in vec4 v_color;
in vec2 v_uv, v_uv2;
)";

static const std::string PixelShaderEnd = R"(
out vec4 d3d_color;
void main() { d3d_color = Pixel(); })";

// The comparisons are Direct3D's numbers; 1, never, matches none and so drops the pixel. Alpha is
// rounded to 0 to 255 like the reference: 0.5 becomes floor(127.5 + 0.5) = 128 and passes "at
// least 128".
static const std::string AlphaTestEnd = R"(
uniform vec2 d3d_alpha_test;
out vec4 d3d_color;
bool Passes(float a, int comparison, float b) {
    return comparison == 2 && a < b || comparison == 3 && a == b || comparison == 4 && a <= b ||
        comparison == 5 && a > b || comparison == 6 && a != b || comparison == 7 && a >= b || comparison == 8;
}
void main() {
    d3d_color = Pixel();
    if (!Passes(floor(d3d_color.a * 255.0 + 0.5), int(d3d_alpha_test.x), d3d_alpha_test.y)) discard;
})";

IDirect3DShader9::IDirect3DShader9(const com_ptr<GlContext>& context, uint32_t kind)
    : context(context), shader(glCreateShader(kind)) {}

IDirect3DShader9::~IDirect3DShader9() {
    // glDeleteProgram takes a single name, not a count and a pointer like glDeleteTextures, so it
    // is wrapped into that form.
    auto remove = [](int, const uint32_t* name) { glDeleteProgram(*name); };
    for (auto& [vertex, program] : programs) context->DeleteObject(remove, program.program);
    context->DeleteObject([](int, const uint32_t* name) { glDeleteShader(*name); }, shader);
}

com_ptr<IDirect3DShader9> IDirect3DShader9::Create(
    const com_ptr<GlContext>& context, Kind kind, const std::string& source, std::string& errors) {
    com_ptr<IDirect3DShader9> result =
        new IDirect3DShader9(context, kind == Vertex ? GL_VERTEX_SHADER : GL_FRAGMENT_SHADER);
    std::string whole = kind == Vertex ? VertexShaderStart + source + VertexShaderEnd
                                       : PixelShaderStart + source + (kind == Pixel ? PixelShaderEnd : AlphaTestEnd);
    const char* text = whole.c_str();
    glShaderSource(result->shader, 1, &text, nullptr);
    glCompileShader(result->shader);
    int compiled = 0;
    glGetShaderiv(result->shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return result;
    char log[4096] = "";
    glGetShaderInfoLog(result->shader, sizeof log, nullptr, log);
    // Added to what the caller's string already holds. The unfinished shader goes away with
    // result.
    errors += log;
    return {};
}

ShaderProgram* IDirect3DShader9::GetProgram(IDirect3DShader9& vertex, std::string& errors) {
    // A name stays unique as a key even after its vertex shader is deleted, because OpenGL keeps
    // an attached shader, and its name, as long as the program exists.
    auto found = programs.find(vertex.shader);
    if (found != programs.end()) return &found->second;

    uint32_t name = glCreateProgram();
    glAttachShader(name, vertex.shader);
    glAttachShader(name, shader);
    glLinkProgram(name);
    int linked = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &linked);
    // A failure leaves no entry in programs, so the next call tries to link again.
    if (!linked) {
        char log[4096] = "";
        glGetProgramInfoLog(name, sizeof log, nullptr, log);
        errors += log;
        glDeleteProgram(name);
        return nullptr;
    }
    auto find = [&](const char* uniform) { return glGetUniformLocation(name, uniform); };
    // Entries of a std::map don't move when others are added, so the returned pointer holds as
    // long as this pixel shader.
    ShaderProgram& result = programs[vertex.shader];
    result.program = name;
    // A uniform that neither shader uses gets the place -1, and Uniform::Changes then never asks
    // to send it.
    result.halfPixel.place = find("d3d_half_pixel");
    result.alphaTest.place = find("d3d_alpha_test");
    result.transform.place = find("d3d_transform");
    result.factor.place = find("d3d_factor");
    return &result;
}

}
