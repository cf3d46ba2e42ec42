/*
 * Paints ellipses into pictures held in memory and transfers their shapes, pixel by pixel, to
 * other pictures or to textures. Both transfers go through Overlay, which cuts the area to what
 * source and target share, so the functions it calls can write without checking bounds.
 */
#include "gui/drawing/Bitmap.h"

#include "graphics/ITexture.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

void DrawEllipseOnBitmap(GdiBitmap& bitmap, PixelArea box, uint32_t fill, uint32_t pen, int penWidth) {
    float halfX = float(box.right - box.left) / 2, halfY = float(box.bottom - box.top) / 2;
    auto isInside = [&](int x, int y, int edge) {
        float radiusX = halfX - float(edge), radiusY = halfY - float(edge);
        float toX = (float(x - box.left) + 0.5f - halfX) / radiusX, toY = (float(y - box.top) + 0.5f - halfY) / radiusY;
        // Measured from the pixel's middle. A pen as wide as the radius leaves no inside, so
        // everything is pen. In a box 10 wide with a pen of 2, the inner radius is 3.
        return radiusX > 0 && radiusY > 0 && toX * toX + toY * toY <= 1;
    };
    for (int y = std::max(box.top, 0); y < std::min(box.bottom, bitmap.height); ++y)
        for (int x = std::max(box.left, 0); x < std::min(box.right, bitmap.width); ++x)
            if (isInside(x, y, 0)) bitmap.pixels[y * bitmap.width + x] = isInside(x, y, penWidth) ? fill : pen;
}

// Calls with each pixel of the area and the place of the one below it, as far as both pictures reach.
template <class F>
static void Overlay(const GdiBitmap& from, PixelArea area, int x, int y, int width, int height, F put) {
    // From here on x and y are the way from source to target. With area.left 10 and x -3 it is
    // -13, so the columns begin at 13, which lands on 0.
    x -= area.left, y -= area.top;
    for (int row = std::max({area.top, 0, -y}); row < std::min({area.bottom, from.height, height - y}); ++row)
        for (int column = std::max({area.left, 0, -x}); column < std::min({area.right, from.width, width - x});
             ++column)
            put(from.pixels[row * from.width + column], column + x, row + y);
}

void CopyKeyedPixels(const GdiBitmap& from, PixelArea area, GdiBitmap& to, int x, int y, uint32_t key, uint32_t value) {
    Overlay(from, area, x, y, to.width, to.height, [&](uint32_t pixel, int toX, int toY) {
        if (pixel == key) to.pixels[toY * to.width + toX] = value;
    });
}

void StampKeyedPixelsToTexture(const GdiBitmap& from, PixelArea area, Graphics::ITexture& to, int x, int y,
    uint32_t key, uint32_t value, uint32_t otherwise) {
    Graphics::ITexture::LockInfo locked = to.Lock();
    Overlay(from, area, x, y, locked.width, locked.height, [&](uint32_t pixel, int toX, int toY) {
        // The pitch counts bytes, so the row is found before the cast to pixels.
        reinterpret_cast<uint32_t*>(locked.bits + toY * locked.pitch)[toX] = pixel == key ? value : otherwise;
    });
    to.Unlock();
}

}
