#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <vector>

namespace Kesk::Graphics {
class ITexture;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The side of a texture that has room for so many pixels: 8, 16 and so on up to 1024.
inline int RoundUpTextureSize(int pixels) {
    return std::clamp(int(std::bit_ceil(uint32_t(std::clamp(pixels, 0, 1024)))), 8, 1024);
}

// A picture that the program paints pixel by pixel. The game itself doesn't use it.
struct GdiBitmap {
    GdiBitmap(int width, int height)
        : width(RoundUpTextureSize(width)), height(RoundUpTextureSize(height)), pixels(this->width * this->height) {}

    int width, height;
    std::vector<uint32_t> pixels; // row by row
};

struct PixelArea {
    int left, top, right, bottom;
};

// The pen draws on the inner side of the edge.
void DrawEllipseOnBitmap(GdiBitmap& bitmap, PixelArea box, uint32_t fill, uint32_t pen, int penWidth);

// Gives a new value to the pixels below those of an area that have the key. What lies outside is left out.
void CopyKeyedPixels(const GdiBitmap& from, PixelArea area, GdiBitmap& to, int x, int y, uint32_t key, uint32_t value);

// The same for a texture, whose other pixels in the area get the second value.
void StampKeyedPixelsToTexture(const GdiBitmap& from, PixelArea area, Graphics::ITexture& to, int x, int y,
    uint32_t key, uint32_t value, uint32_t otherwise);

}
