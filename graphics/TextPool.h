#pragma once

#include "graphics/ITextWriter.h"
#include "platform/canvas/Canvas.h"

namespace Kesk::Graphics {

class IGraphics;

// A drawn text in a texture whose sides are powers of two.
struct TextPicture {
    com_ptr<ITexture> texture = {};
    int width = 0, height = 0;
};

// Who holds a picture that may be taken away; he draws it again when it is needed.
class ITextPictureOwner {
public:
    virtual const TextPicture& GetPicture() const = 0;
    virtual int GetLastUse() const = 0;
    virtual void Evict() = 0;

protected:
    ~ITextPictureOwner() = default;
};

// The canvas on which all texts are drawn, and the textures that keep them. Textures are used again.
class TextPool {
public:
    explicit TextPool(IGraphics& graphics) : graphics(graphics) {}

    Platform::Canvas canvas;

    // Moves the canvas's upper left part into a texture.
    TextPicture Take(int width, int height, const FontInfo& font, bool isWhite = false, int skippedColumns = 0);
    void Release(TextPicture& picture);

    void AddOwner(ITextPictureOwner& owner) { owners.push_back(&owner); }
    void RemoveOwner(ITextPictureOwner& owner) { std::erase(owners, &owner); }

    // In frames.
    int GetClock() const { return clock; }
    void Tick() { ++clock; }

private:
    com_ptr<ITexture> FindTexture(int width, int height);

    IGraphics& graphics;
    std::vector<com_ptr<ITexture>> free;
    std::vector<ITextPictureOwner*> owners;
    int clock = 0;
};

}
