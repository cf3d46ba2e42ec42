/*
 * Draws textured, blended quads with plain OpenGL, as a yardstick for the engine. The constructor
 * makes a context with one program, texture, vertex buffer and index buffer and leaves them bound,
 * so a draw has merely to send its vertices and make one call. Clear, swap and wait are wrapped
 * around whatever is drawn. The engine's context may be current meanwhile, so it is remembered
 * first and brought back at the end.
 */
#define GL_GLEXT_PROTOTYPES
#include "bench/BareWindow.h"

#include <SDL_opengl.h>

namespace Kesk::Bench {

using namespace Graphics;

namespace {

// With four vertices a quad the last index is 7999, which fits 16 bits. Draw must not get more
// quads than this, as the index buffer ends there.
constexpr int MostQuads = 2000;

// Places are pixels from the top left: (0, 0) becomes (-1, 1) and (1024, 768) becomes (1, -1). The
// divisors are half of Width and Height and must change with them.
constexpr const char* VertexShader = R"(#version 330 core
layout(location = 0) in vec3 place;
layout(location = 1) in vec4 color;
layout(location = 2) in vec2 texel;
out vec4 v_color;
out vec2 v_texel;
void main() {
    v_color = color;
    v_texel = texel;
    gl_Position = vec4(place.xy / vec2(512, -384) + vec2(-1, 1), 0, 1);
})";

constexpr const char* PixelShader = R"(#version 330 core
in vec4 v_color;
in vec2 v_texel;
out vec4 color;
uniform sampler2D picture;
void main() { color = texture(picture, v_texel) * v_color; })";

// Is current again at the end.
struct EngineContext {
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    SDL_GLContext context = SDL_GL_GetCurrentContext();
    ~EngineContext() { SDL_GL_MakeCurrent(window, context); }
};

}

std::vector<uint32_t> MakeTexels() {
    std::vector<uint32_t> texels;
    // The column goes into alpha and the row into blue: i = 33 is column 1, row 1, and gives
    // 0x0880FF08.
    for (uint32_t i = 0; i < 1024; ++i) texels.push_back((i % 32 * 8) << 24 | 0x80FF00 | i / 32 * 8);
    return texels;
}

void FinishDrawing() { glFinish(); }

void BareWindow::UseProgram(const char* vertexShader) {
    uint32_t program = glCreateProgram();
    for (auto [kind, source] : {std::pair(GL_VERTEX_SHADER, vertexShader), {GL_FRAGMENT_SHADER, PixelShader}}) {
        uint32_t shader = glCreateShader(kind);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    glUseProgram(program);
}

BareWindow::BareWindow() : window(SDL_CreateWindow("", 0, 0, Width, Height, SDL_WINDOW_OPENGL)) {
    // Must come before the new context, since SDL_GL_CreateContext makes that one current.
    EngineContext back;
    context = SDL_GL_CreateContext(window);
    SDL_GL_SetSwapInterval(0);
    UseProgram(VertexShader);

    uint32_t names[4];
    glGenTextures(1, &names[0]);
    glBindTexture(GL_TEXTURE_2D, names[0]);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 32, 32, 0, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, MakeTexels().data());
    // The default filter wants mipmaps. With level 0 alone the texture would be incomplete.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glGenVertexArrays(1, &names[1]);
    // The vertex array keeps the index buffer binding and the attribute layout, so it is bound
    // before both.
    glBindVertexArray(names[1]);
    glGenBuffers(2, &names[2]);
    glBindBuffer(GL_ARRAY_BUFFER, names[2]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, names[3]);
    std::vector<uint16_t> indices;
    // Two triangles a quad: quad 1 gives 4, 5, 6, 4, 6, 7.
    for (int i = 0; i < MostQuads; ++i)
        for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(uint16_t(i * 4 + corner));
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
    constexpr int stride = sizeof(Vertex::PositionColorTexture2);
    for (int i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 3, GL_FLOAT, false, stride, nullptr);
    glVertexAttribPointer(1, GL_BGRA, GL_UNSIGNED_BYTE, true, stride, reinterpret_cast<void*>(12));
    glVertexAttribPointer(2, 2, GL_FLOAT, false, stride, reinterpret_cast<void*>(16));
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
}

BareWindow::~BareWindow() {
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
}

void BareWindow::Draw(std::span<const Vertex::PositionColorTexture2> quads) {
    DrawWith([&] {
        // The frame is still cleared and swapped, which makes it the bare empty frame.
        if (quads.empty()) return;
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(quads.size_bytes()), quads.data(), GL_STREAM_DRAW);
        glDrawElements(GL_TRIANGLES, int(quads.size() / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
    });
}

void BareWindow::DrawWith(const std::function<void()>& calls) {
    EngineContext back;
    SDL_GL_MakeCurrent(window, context);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    calls();
    SDL_GL_SwapWindow(window);
    glFinish();
}

}
