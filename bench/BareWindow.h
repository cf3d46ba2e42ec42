#pragma once

#include "graphics/IBuffer.h"

#include <SDL.h>
#include <functional>

namespace Kesk::Bench {

constexpr int Width = 1024, Height = 768;

// 32 x 32, more and more opaque from left to right.
std::vector<uint32_t> MakeTexels();

// Waits until the current context has drawn all.
void FinishDrawing();

// Draws with nothing but OpenGL, in a window of its own that has a depth buffer.
class BareWindow {
public:
    BareWindow();
    ~BareWindow();

    // Clears, blends quads with those texels on it, swaps, and waits until all is done.
    void Draw(std::span<const Graphics::Vertex::PositionColorTexture2> quads);

    // The same with other calls of OpenGL.
    void DrawWith(const std::function<void()>& calls);
    static void UseProgram(const char* vertexShader);

private:
    SDL_Window* window;
    SDL_GLContext context;
};

}
