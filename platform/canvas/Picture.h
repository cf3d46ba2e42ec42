#pragma once

#include <SDL_surface.h>

#include <cstddef>
#include <memory>
#include <span>

namespace Kesk::Platform {

struct SurfaceDeleter {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Picture = std::unique_ptr<SDL_Surface, SurfaceDeleter>;

// Reads a whole PNG, JPEG, TGA, BMP or CUR file. Null when the data is none of them or damaged.
Picture ReadPicture(std::span<const std::byte> file);

Picture Scale(SDL_Surface& picture, float scale);

}
