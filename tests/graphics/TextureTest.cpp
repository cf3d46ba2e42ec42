/*
 * Checks how the largest mip levels are cut from a DDS file in memory, and how much memory a
 * texture is estimated to take. The first test builds a header word by word, changes at most one
 * word per case and reads the header back from the shortened data. Files that can't be shortened
 * must keep their size.
 */
#include "graphics/implementation/direct3d9/Texture.h"

#include <cstring>
#include <gtest/gtest.h>
#include <vector>

namespace Kesk::Graphics {

TEST(Texture, SkipsTheLargestLevelsOfADdsFile) {
    // 256 x 256 texels with 9 levels; the header's words as they stand in the file.
    std::vector<uint32_t> header(32);
    auto set = [&](std::initializer_list<std::pair<int, uint32_t>> words) {
        for (auto [place, value] : words) header[place] = value;
    };
    set({{0, FourCc("DDS ")}, {1, 124}, {2, 0x20000}, {3, 256}, {4, 256}, {5, 65536}, {7, 9}, {20, 4},
        {21, D3DFMT_DXT5}, {27, 0x401008}});
    struct {
        const char* name;
        int skip;
        std::pair<int, uint32_t> change;
        size_t dropped;
        uint32_t width, levels;
    } cases[] = {
        {"none", 0, {}, 0, 256, 9},
        {"two", 2, {}, 65536 + 16384, 64, 7},
        {"all but the smallest", 99, {}, 65536 + 16384 + 4096 + 1024 + 256 + 64 + 16 + 16, 1, 1},
        {"a cube map", 2, {28, 0x200}, 0, 256, 9},
        {"no levels", 2, {2, 0}, 0, 256, 9},
        {"a false size", 2, {5, 0x7FFFFFFF}, 0, 256, 9},
    };
    for (const auto& [name, skip, change, dropped, width, levels] : cases) {
        SCOPED_TRACE(name);
        std::vector<uint32_t> file = header;
        // Place 0 stands for no change, so a case can't alter the first word.
        if (change.first) file[change.first] = change.second;
        // The nine levels add up to 87408 bytes behind the 128 of the header.
        file.resize(32 + 87408 / 4);
        std::span bytes = std::as_writable_bytes(std::span(file));
        std::span rest = SkipMipLevels(bytes, skip);
        EXPECT_EQ(bytes.size() - rest.size(), dropped);
        uint32_t words[32];
        // The header must stand directly before the levels that are left, whatever was dropped.
        std::memcpy(words, rest.data(), sizeof words);
        EXPECT_EQ(words[0], FourCc("DDS "));
        EXPECT_EQ(words[4], width);
        EXPECT_EQ(words[7], levels);
        EXPECT_EQ(words[21], D3DFMT_DXT4) << "colours multiplied with alpha";
    }
    // Less than a header comes back untouched.
    std::byte few[10] = {};
    EXPECT_EQ(SkipMipLevels(few, 2).size(), 10u);
}

TEST(Texture, EstimatesItsMemory) {
    EXPECT_EQ(EstimateMemory(ITexture::Format::ARGB8888, 256, 256, 9), 349520u);
    // DXT1 takes half a byte per texel: 65536 / 2.
    EXPECT_EQ(EstimateMemory(ITexture::Format::DXT1, 256, 256, 1), 32768u);
}

}
