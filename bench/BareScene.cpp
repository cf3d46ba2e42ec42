/*
 * Takes the quads, camera matrix and pictures of a stage's frame and draws them with plain OpenGL
 * calls, one for each batch. Copy has to come before Draw, which uploads the vertices anew each
 * time. A sheet is uploaded only once, as `textures` remembers it by its address.
 */
#define GL_GLEXT_PROTOTYPES
#include "bench/BareScene.h"

#include <SDL_opengl.h>

namespace Kesk::Bench {

constexpr const char* VertexShader = R"(#version 330 core
layout(location = 0) in vec3 place;
layout(location = 1) in vec4 color;
layout(location = 2) in vec2 texel;
uniform mat4 matrix;
out vec4 v_color;
out vec2 v_texel;
void main() {
    v_color = vec4(color.rgb * color.a, color.a);
    v_texel = texel;
    gl_Position = matrix * vec4(place, 1);
})";

BareScene::BareScene() {
    window.DrawWith([&] {
        using Vertex = Vorxen::Display::Quads::Vertex;
        BareWindow::UseProgram(VertexShader);
        // The vertex shader has already multiplied the color by its alpha, so the source is added
        // unscaled.
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(Vertex), nullptr);
        glVertexAttribPointer(1, GL_BGRA, GL_UNSIGNED_BYTE, true, sizeof(Vertex), (void*)offsetof(Vertex, color));
        glVertexAttribPointer(2, 2, GL_FLOAT, false, sizeof(Vertex), (void*)offsetof(Vertex, u));
    });
}

void BareScene::Copy(Vorxen::Display::IStage& scene) {
    quads = scene.GetQuads();
    for (const auto& batch : quads.batches)
        if (batch.sheet && !textures.contains(batch.sheet)) Copy(*batch.sheet);
    window.DrawWith([&] {
        int program = 0;
        glGetIntegerv(GL_CURRENT_PROGRAM, &program);
        glUniformMatrix4fv(glGetUniformLocation(program, "matrix"), 1, false, scene.GetCamera().GetMatrix().m[0]);
    });
}

void BareScene::Draw() {
    window.DrawWith([&] {
        auto bytes = std::as_bytes(std::span(quads.vertices));
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(bytes.size()), bytes.data(), GL_STREAM_DRAW);
        int first = 0;
        for (const auto& batch : quads.batches) {
            // A batch without a sheet was passed over in Copy; the map then yields 0, which binds
            // no picture.
            glBindTexture(GL_TEXTURE_2D, textures[batch.sheet]);
            // A quad has 4 vertices and 6 indices. Every batch reads the indices from their start,
            // and `first` is added to each: after a batch of 3 quads, the next one begins at
            // vertex 12. With 16 bits, an index reaches 16384 quads in one batch.
            glDrawElementsBaseVertex(GL_TRIANGLES, batch.quads * 6, GL_UNSIGNED_SHORT, nullptr, first);
            first += batch.quads * 4;
        }
    });
}

void BareScene::Copy(IDirect3DTexture9& sheet) {
    D3DSURFACE_DESC size = sheet.GetLevelDesc(0);
    std::vector<uint32_t> pixels = sheet.ReadPixels();
    window.DrawWith([&] {
        glGenTextures(1, &textures[&sheet]);
        glBindTexture(GL_TEXTURE_2D, textures[&sheet]);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.Width, size.Height, 0, GL_BGRA, GL_UNSIGNED_BYTE, pixels.data());
        // Needs the pixels of level 0 in place; the filter below reads the smaller levels made
        // here.
        glGenerateMipmap(GL_TEXTURE_2D);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    });
}

}
