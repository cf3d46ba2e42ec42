#pragma once

#include "platform/device/Direct3D9.h"

#include <cstddef>
#include <optional>
#include <span>

namespace Kesk {

// A DDS file with a plain picture; the levels lie one behind the other, the largest first.
struct DdsFile {
    D3DFORMAT format;
    int width, height, levelCount;
    std::span<const std::byte> texels;
};

// Nothing for another kind of file, an unknown format or one that ends too early.
std::optional<DdsFile> ReadDds(std::span<const std::byte> file);

}
