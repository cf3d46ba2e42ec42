#include "platform/canvas/Picture.h"

#include "base/StringUtil.h"

#include <SDL_image.h>
#include <cstring>

namespace Kesk::Platform {

static uint32_t ReadBigEndian(std::span<const std::byte> bytes) {
    uint32_t number = 0;
    for (std::byte byte : bytes.first(4)) number = number << 8 | uint8_t(byte);
    return number;
}

// The library takes all the memory that a header asks for, and fills it.
static void LimitMemory() {
    static SDL_malloc_func allocate;
    SDL_calloc_func allocateEmpty;
    SDL_realloc_func reallocate;
    SDL_free_func release;
    SDL_GetMemoryFunctions(&allocate, &allocateEmpty, &reallocate, &release);
    auto allocateLittle = [](size_t size) {
        constexpr size_t Most = size_t(8192) * 8192 * 4 + 4096; // a large picture and what the library adds
        return size <= Most ? allocate(size) : nullptr;
    };
    SDL_SetMemoryFunctions(allocateLittle, allocateEmpty, reallocate, release);
}

// The library waits for ever for the rest of a chunk.
static bool IsWholePng(std::span<const std::byte> file) {
    constexpr size_t Mark = 8, ChunkFrame = 12;
    for (size_t at = Mark; at + ChunkFrame <= file.size(); at += ChunkFrame + ReadBigEndian(file.subspan(at)))
        if (StringUtil::AsText(file.subspan(at + 4, 4)) == "IEND") return true;
    return false;
}

// TGA files have no mark of their own. Packed, a byte stands for 128 pixels at the most.
static bool MayBeTga(std::span<const std::byte> file) {
    constexpr size_t Header = 18, Size = 12;
    if (file.size() <= Header) return false;
    uint16_t size[2];
    std::memcpy(size, &file[Size], sizeof size);
    return size[0] && size[1] && size_t(size[0]) * size[1] <= 128 * (file.size() - Header);
}

Picture ReadPicture(std::span<const std::byte> file) {
    [[maybe_unused]] static const bool isLimited = (LimitMemory(), true);
    auto open = [&] { return SDL_RWFromConstMem(file.data(), int(file.size())); };
    if (StringUtil::AsText(file).starts_with("\x89PNG") && !IsWholePng(file)) return {};
    Picture picture(IMG_Load_RW(open(), 1));
    if (!picture && MayBeTga(file)) picture.reset(IMG_LoadTyped_RW(open(), 1, "TGA"));
    return picture;
}

// By halves, so that every pixel counts.
Picture Scale(SDL_Surface& picture, float scale) {
    auto fit = [&](int size) { return std::max(1, int(float(size) * scale + 0.5f)); };
    const int width = fit(picture.w), height = fit(picture.h);
    Picture scaled(SDL_ConvertSurfaceFormat(&picture, SDL_PIXELFORMAT_ARGB8888, 0));
    while (scaled && (scaled->w != width || scaled->h != height)) {
        Picture next(SDL_CreateRGBSurfaceWithFormat(
            0, std::max(width, scaled->w / 2), std::max(height, scaled->h / 2), 32, SDL_PIXELFORMAT_ARGB8888));
        if (!next || SDL_SoftStretchLinear(scaled.get(), nullptr, next.get(), nullptr)) return {};
        scaled = std::move(next);
    }
    return scaled;
}

}
