/*
 * Converts texture memory to and from pixels of 0xAARRGGBB. One table holds the bits per texel and
 * the matching SDL format; pitches and sizes follow from it, and SDL converts the plain formats.
 * Alpha-only and DXT texels are handled here: ReadBlocks walks over blocks of 4 by 4 texels,
 * decodes their colours, then lays the alphas over them and copies what lies within the picture.
 */
#include "platform/device/Texels.h"

#include <SDL.h>
#include <algorithm>
#include <cstring>
#include <iterator>

namespace Kesk {

struct TexelFormat {
    D3DFORMAT format;
    int bits;
    SDL_PixelFormatEnum sdl; // unknown: read by ourselves
};

// SDL names the 24-bit layout by the order of bytes in memory but the 16 and 32-bit ones by the
// bits of a value, so R8G8B8, with blue in the first byte, is BGR24.
static constexpr TexelFormat formats[] = {
    {D3DFMT_A8R8G8B8, 32, SDL_PIXELFORMAT_ARGB8888},
    {D3DFMT_X8R8G8B8, 32, SDL_PIXELFORMAT_RGB888},
    {D3DFMT_R8G8B8, 24, SDL_PIXELFORMAT_BGR24},
    {D3DFMT_R5G6B5, 16, SDL_PIXELFORMAT_RGB565},
    {D3DFMT_X1R5G5B5, 16, SDL_PIXELFORMAT_XRGB1555},
    {D3DFMT_A1R5G5B5, 16, SDL_PIXELFORMAT_ARGB1555},
    {D3DFMT_A8, 8, SDL_PIXELFORMAT_UNKNOWN},
    {D3DFMT_DXT1, 4, SDL_PIXELFORMAT_UNKNOWN},
    {D3DFMT_DXT2, 8, SDL_PIXELFORMAT_UNKNOWN},
    {D3DFMT_DXT3, 8, SDL_PIXELFORMAT_UNKNOWN},
    {D3DFMT_DXT4, 8, SDL_PIXELFORMAT_UNKNOWN},
    {D3DFMT_DXT5, 8, SDL_PIXELFORMAT_UNKNOWN},
};

// An unknown format gives an entry of zeros; its 0 bits make the pitch and the byte size 0.
static TexelFormat FindFormat(D3DFORMAT format) {
    auto found = std::ranges::find(formats, format, &TexelFormat::format);
    return found == std::end(formats) ? TexelFormat{} : *found;
}

static bool IsBlocks(D3DFORMAT format) { return format >= D3DFMT_DXT1; }

int GetPitch(D3DFORMAT format, int width) {
    int bits = FindFormat(format).bits;
    // A block has 16 texels, so it takes bits * 2 bytes. DXT1 at width 5 has 2 blocks in a row: 2
    // * 4 * 2 = 16 bytes.
    return IsBlocks(format) ? (width + 3) / 4 * bits * 2 : width * bits / 8;
}

int GetByteSize(D3DFORMAT format, int width, int height) {
    return GetPitch(format, width) * (IsBlocks(format) ? (height + 3) / 4 : height);
}

// Joins two colours channel by channel.
static uint32_t Mix(uint32_t a, uint32_t b, int partOfA, int partOfB) {
    // The quotient never exceeds 255, so no channel spills into the next. 255 and 0 mixed 2 to 1
    // give 510 / 3 = 170.
    uint32_t result = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        uint32_t sum = (a >> shift & 255) * partOfA + (b >> shift & 255) * partOfB;
        result |= sum / (partOfA + partOfB) << shift;
    }
    return result;
}

static uint32_t Widen565(uint32_t color) {
    uint32_t red = color >> 11, green = color >> 5 & 63, blue = color & 31;
    // Scaling instead of shifting makes the full value 31 or 63 exactly 255.
    return 0xFF000000 | red * 255 / 31 << 16 | green * 255 / 63 << 8 | blue * 255 / 31;
}

// The 16 texels of a block.
static void DecodeColors(const uint8_t* block, bool mayHaveHoles, uint32_t* texels) {
    uint32_t first = block[0] | block[1] << 8, second = block[2] | block[3] << 8;
    uint32_t colors[4] = {Widen565(first), Widen565(second)};
    // In DXT1 the order of the two colours chooses the palette. If the first isn't greater, the
    // third is their half-way mix and the fourth stays 0, transparent black.
    if (mayHaveHoles && first <= second) colors[2] = Mix(colors[0], colors[1], 1, 1);
    else colors[2] = Mix(colors[0], colors[1], 2, 1), colors[3] = Mix(colors[0], colors[1], 1, 2);
    // Each byte holds a row, two bits for each texel, the leftmost in the lowest bits.
    for (int i = 0; i < 16; ++i) texels[i] = colors[block[4 + i / 4] >> i % 4 * 2 & 3];
}

static void DecodeAlphas(const uint8_t* block, bool interpolated, uint32_t* texels) {
    uint64_t bits;
    std::memcpy(&bits, block, 8);
    uint32_t alphas[8] = {block[0], block[1], 0, 0, 0, 0, 0, 255};
    // With 7 steps the loop fills all six places in between, also the last, preset to 255. With 5
    // it fills four and leaves the 0 and 255 at the end. From 70 down to 0 the first step is 6 *
    // 70 / 7 = 60.
    int steps = block[0] > block[1] ? 7 : 5;
    for (int i = 1; i < steps; ++i) alphas[i + 1] = ((steps - i) * block[0] + i * block[1]) / steps;
    for (int i = 0; i < 16; ++i) {
        // Interpolated blocks have 3-bit indices behind the two end values; the others have 4 bits
        // of alpha for each texel, and 15 * 17 = 255.
        const auto alpha = uint32_t(interpolated ? alphas[bits >> (16 + 3 * i) & 7] : (bits >> 4 * i & 15) * 17);
        texels[i] = (texels[i] & 0xFFFFFF) | alpha << 24;
    }
}

static void ReadBlocks(D3DFORMAT format, const uint8_t* rows, int pitch, int width, int height, uint32_t* pixels) {
    bool hasAlphas = format != D3DFMT_DXT1, interpolated = format == D3DFMT_DXT4 || format == D3DFMT_DXT5;
    for (int top = 0; top < height; top += 4, rows += pitch) {
        const uint8_t* block = rows;
        for (int left = 0; left < width; left += 4, block += hasAlphas ? 16 : 8) {
            uint32_t texels[16];
            // In blocks of 16 bytes the alphas come first. The colours must be decoded first,
            // since DecodeAlphas keeps their lower 24 bits.
            DecodeColors(hasAlphas ? block + 8 : block, !hasAlphas, texels);
            if (hasAlphas) DecodeAlphas(block, interpolated, texels);
            // Blocks at the edge reach beyond the picture: at width 5 the second one gives one
            // column.
            for (int y = top; y < std::min(top + 4, height); ++y)
                std::copy_n(texels + (y - top) * 4, std::min(4, width - left), pixels + y * width + left);
        }
    }
}

void ReadTexels(D3DFORMAT format, const void* texels, int pitch, int width, int height, uint32_t* pixels) {
    auto rows = static_cast<const uint8_t*>(texels);
    if (IsBlocks(format)) return ReadBlocks(format, rows, pitch, width, height, pixels);
    if (format != D3DFMT_A8) {
        SDL_ConvertPixels(
            width, height, FindFormat(format).sdl, texels, pitch, SDL_PIXELFORMAT_ARGB8888, pixels, width * 4);
        return;
    }
    for (int y = 0; y < height; ++y, rows += pitch)
        for (int x = 0; x < width; ++x) *pixels++ = 0xFFFFFF | rows[x] << 24;
}

void WriteTexels(D3DFORMAT format, void* texels, int width, int height, const uint32_t* pixels) {
    if (format == D3DFMT_A8) {
        std::transform(
            pixels, pixels + width * height, static_cast<uint8_t*>(texels), [](uint32_t p) { return p >> 24; });
        return;
    }
    SDL_ConvertPixels(width, height, SDL_PIXELFORMAT_ARGB8888, pixels, width * 4, FindFormat(format).sdl, texels,
        GetPitch(format, width));
}

}
