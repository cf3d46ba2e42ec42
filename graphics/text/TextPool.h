#pragma once

#include "graphics/ITextWriter.h"
#include "platform/canvas/Canvas.h"

#include <deque>

namespace Kesk::Graphics {

class IGraphics;

// A drawn text in a texture whose sides are powers of two.
struct TextPicture {
    com_ptr<ITexture> texture = {};
    int width = 0, height = 0;
    int lastUse = 0; // by the pool's clock
};

// The canvas on which all texts are drawn, and the textures that keep them. Textures are used again.
class TextPool {
public:
    explicit TextPool(IGraphics& graphics) : graphics(graphics) {}

    Platform::Canvas canvas{4096, 2048}; // for a line across the largest screen

    // Moves the canvas's upper left part into a texture.
    TextPicture Take(int width, int height, const FontInfo& font, bool isWhite = false, int skippedColumns = 0);
    void Release(TextPicture& picture);

    // Until its release the texture may go to another text when it wasn't used for long. Whoever needs it then draws
    // it again.
    void AllowEviction(TextPicture& picture) { evictable.push_back(&picture); }

    // In frames.
    int GetClock() const { return clock; }
    void Tick() { ++clock; }

private:
    com_ptr<ITexture> FindTexture(int width, int height);

    IGraphics& graphics;
    std::deque<com_ptr<ITexture>> free; // the oldest first
    size_t freeBytes = 0;
    std::vector<TextPicture*> evictable;
    int clock = 0;
};

}
