/*
 * Moves finished text from the shared canvas into textures and hands used textures on to later
 * texts. Take asks FindTexture for one of the right size, copies and adjusts the pixels, then
 * wipes the canvas for the next text. Release puts a texture on the free list, where FindTexture
 * looks first, and freeBytes has to follow each change of that list.
 */
#include "graphics/text/TextPool.h"

#include "graphics/IGraphics.h"
#include "platform/device/IDirect3DTexture9.h"

#include <bit>

namespace Kesk::Graphics {

// A picture that was not seen for so many frames makes room for another of its size.
constexpr int EvictionAge = 1112;

// What the textures that wait for a text may take together.
constexpr size_t FreeBytes = 4 << 20;

static bool HasSize(const ITexture& texture, int width, int height) {
    return texture.GetInfo().width == width && texture.GetInfo().height == height;
}

com_ptr<ITexture> TextPool::FindTexture(int width, int height) {
    auto find = [&] {
        return std::ranges::find_if(free, [&](auto& texture) { return HasSize(*texture, width, height); });
    };
    auto found = find();
    if (found == free.end()) {
        TextPicture* oldest = nullptr;
        for (TextPicture* picture : evictable)
            if (HasSize(*picture->texture, width, height) && (!oldest || picture->lastUse < oldest->lastUse))
                oldest = picture;
        // A picture last used at clock 100 can be taken from clock 1212 on; before that a new
        // texture is made.
        if (!oldest || clock - oldest->lastUse < EvictionAge)
            return graphics.CreateTexture({width, height, 1, ITexture::Usage::Ordinary});
        // This empties the owner's picture and puts its texture at the back of the list. Trimming
        // starts at the front and spares the last one, so the second search finds it.
        Release(*oldest);
        found = find();
    }
    com_ptr<ITexture> texture = std::move(*found);
    free.erase(found);
    freeBytes -= texture->GetSize();
    return texture;
}

TextPicture TextPool::Take(int width, int height, const FontInfo& font, bool isWhite, int skippedColumns) {
    width = std::min(width, canvas.GetWidth()), height = std::min(height, canvas.GetHeight());
    // A text of 300 by 20 gets a texture of 512 by 32, while the picture keeps the smaller size.
    TextPicture picture{FindTexture(std::bit_ceil(uint32_t(width)), std::bit_ceil(uint32_t(height))), width, height};

    // Discarding: the texture begins empty, and only the device keeps its pixels.
    IDirect3DTexture9& texture = picture.texture->GetD3DTexture();
    D3DLOCKED_RECT lock = texture.LockRect(0, D3DLOCK_DISCARD);
    auto pixels = static_cast<uint32_t*>(lock.pBits);
    int rowLength = lock.Pitch / 4;
    canvas.Read(width, height, pixels, rowLength);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            uint32_t& pixel = pixels[y * rowLength + x];
            uint32_t alpha = pixel >> 24;
            if (font.NoAntialias && alpha) alpha = 255;
            // With a factor of 2 an alpha of 128 becomes 64.
            if (font.AlphaFactor != 1) alpha = uint32_t(std::pow(float(alpha) / 255, font.AlphaFactor) * 255);
            if (x < skippedColumns) alpha = 0;
            pixel = alpha << 24 | (isWhite ? 0xFFFFFF : pixel & 0xFFFFFF);
        }
    texture.UnlockRect(0);
    canvas.Clear(width + 10, height + 10);
    return picture;
}

void TextPool::Release(TextPicture& picture) {
    // The list holds bare pointers, so a picture has to leave it before it dies.
    std::erase(evictable, &picture);
    if (!picture.texture) return;
    freeBytes += picture.texture->GetSize();
    free.push_back(std::move(picture.texture));
    for (; freeBytes > FreeBytes && free.size() > 1; free.pop_front()) freeBytes -= free.front()->GetSize();
}

}
