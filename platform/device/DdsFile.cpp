/*
 * Turns the bytes of a DDS file into a format, a size and a count of levels. ReadDds checks the
 * header, has GetFormat find the format and then walks down the levels, counting those that the
 * file holds in full. The texels aren't copied: the result points into the given bytes, which must
 * outlive it.
 */
#include "platform/device/DdsFile.h"

#include "platform/device/Texels.h"

#include <algorithm>
#include <cstring>

namespace Kesk {

// Behind the first four bytes.
struct DdsHeader {
    uint32_t size, flags, height, width, linearSize, depth, levelCount, reserved[11];
    struct {
        uint32_t size, flags, fourCc, bits, red, green, blue, alpha;
    } format;
    uint32_t caps, caps2, caps3, caps4, reserved2;
};

static constexpr uint32_t HasFourCc = 4;

static D3DFORMAT GetFormat(const DdsHeader& header) {
    const auto& format = header.format;
    if (format.flags & HasFourCc) return D3DFORMAT(format.fourCc);
    struct Masks {
        D3DFORMAT format;
        uint32_t bits, red, alpha;
    };
    static constexpr Masks known[] = {
        {D3DFMT_A8R8G8B8, 32, 0xFF0000, 0xFF000000},
        {D3DFMT_X8R8G8B8, 32, 0xFF0000, 0},
        {D3DFMT_R8G8B8, 24, 0xFF0000, 0},
        {D3DFMT_R5G6B5, 16, 0xF800, 0},
        {D3DFMT_X1R5G5B5, 16, 0x7C00, 0},
        {D3DFMT_A1R5G5B5, 16, 0x7C00, 0x8000},
        {D3DFMT_A8, 8, 0, 0xFF},
    };
    // Bits, red and alpha are enough to tell the rows apart: 16 bits with red 0x7C00 are A1R5G5B5
    // if alpha is 0x8000 and X1R5G5B5 if it is 0.
    for (const Masks& each : known)
        if (each.bits == format.bits && each.red == format.red && each.alpha == format.alpha) return each.format;
    return D3DFMT_UNKNOWN;
}

std::optional<DdsFile> ReadDds(std::span<const std::byte> file) {
    DdsHeader header;
    if (file.size() < 4 + sizeof header || std::memcmp(file.data(), "DDS ", 4)) return {};
    std::memcpy(&header, file.data() + 4, sizeof header);
    constexpr uint32_t largest = 16384;
    if (!header.width || !header.height || header.width > largest || header.height > largest) return {};

    DdsFile result{GetFormat(header), int(header.width), int(header.height), 0, file.subspan(4 + sizeof header)};
    size_t left = result.texels.size();
    for (int width = result.width, height = result.height;;
         width = std::max(width / 2, 1), height = std::max(height / 2, 1)) {
        size_t size = GetByteSize(result.format, width, height);
        if (!size || size > left) break;
        left -= size;
        ++result.levelCount;
        // The count is tested after the first level, so a header with 0 levels still gives one.
        if (result.levelCount >= int(header.levelCount) || (width == 1 && height == 1)) break;
    }
    if (!result.levelCount) return {};
    return result;
}

}
