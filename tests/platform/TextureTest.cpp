/*
 * Checks how textures are created, read from picture files, saved and scaled. Tests write raw
 * texels or build whole files in memory, turn them into textures, and compare what is read back or
 * drawn with values worked out by hand. Damaged files and headers that claim huge sizes must be
 * refused with a null result. Tests that go through the disk hold a temporary folder for as long
 * as they use their files.
 */
#include "platform/canvas/Picture.h"
#include "tests/platform/TestDevice.h"
#include "tests/support/Support.h"

#include <SDL_image.h>
#include <cstring>

namespace Kesk::Tests {

class TextureTest : public DeviceTest {
protected:
    // Takes the length from the view, so zero bytes inside a std::string count as data. A refused
    // file gives null.
    com_ptr<IDirect3DTexture9> Load(std::string_view file, const D3DXTextureInfo& info = {}) {
        return D3DXCreateTextureFromFileInMemory(device, std::as_bytes(std::span(file)), info);
    }

    // Puts a header of 32 words, 128 bytes, before the texels. Height comes before width, and the
    // count of levels is word 7. Sizes and texels aren't compared here, which lets tests build
    // files that contradict themselves. fourCc must have at least four characters.
    static std::string MakeDds(
        uint32_t width, uint32_t height, uint32_t levels, const char* fourCc, std::string texels) {
        uint32_t header[32] = {0x20534444, 124, 0x20000, height, width, 0, 0, levels};
        header[19] = 32;
        header[20] = 4;
        std::memcpy(&header[21], fourCc, 4);
        return std::string(reinterpret_cast<char*>(header), sizeof header) + texels;
    }
};

TEST_F(TextureTest, FormatsKeepWhatTheyCanHold) {
    // Texels are given as bytes in memory, lowest first. "\x1F\xF8" is 0xF81F: red 31, green 0,
    // blue 31, drawn as magenta. "\xE0\x03" is 0x03E0: full green with the top bit 0, which is
    // alpha 0 in A1R5G5B5 and ignored in X1R5G5B5.
    struct {
        D3DFORMAT format;
        std::string texel;
        uint32_t drawn;
    } cases[] = {
        {D3DFMT_A8R8G8B8, "\x10\x20\x30\x40", 0x40302010},
        {D3DFMT_X8R8G8B8, "\x10\x20\x30\x40", 0xFF302010},
        {D3DFMT_R8G8B8, "\x10\x20\x30", 0xFF302010},
        {D3DFMT_R5G6B5, "\x1F\xF8", 0xFFFF00FF},
        {D3DFMT_A1R5G5B5, "\xE0\x03", 0x0000FF00},
        {D3DFMT_X1R5G5B5, "\xE0\x03", 0xFF00FF00},
        {D3DFMT_A8, "\x40", 0x40FFFFFF},
    };
    for (const auto& [format, texel, drawn] : cases) {
        auto texture = device.CreateTexture(1, 1, 1, 0, format, D3DPOOL_MANAGED);
        std::ranges::copy(texel, static_cast<char*>(texture->LockRect(0).pBits));
        texture->UnlockRect(0);
        EXPECT_EQ(drawn, GetPixel(*texture, 0, 0)) << format;
        // A later lock must return the very bytes written, even those that drawing ignores, such
        // as the 0x40 of X8R8G8B8.
        auto* kept = static_cast<char*>(texture->LockRect(0, D3DLOCK_READONLY).pBits);
        EXPECT_EQ(texel, std::string_view(kept, texel.size()));
        // Changes the memory under a read-only lock. Unlocking must not carry that over into the
        // texture.
        kept[0] ^= 1;
        texture->UnlockRect(0);
        EXPECT_EQ(drawn, GetPixel(*texture, 0, 0)) << "who only reads changes nothing";
    }
    // No texture comes from an empty size, nor from a depth format.
    EXPECT_FALSE(device.CreateTexture(0, 8, 1, 0, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED));
    EXPECT_FALSE(device.CreateTexture(8, 8, 1, 0, D3DFMT_D24S8, D3DPOOL_MANAGED));
}

// One block each: red and blue at the ends, then the texels 0 to 3 as red, blue and both mixtures.
TEST_F(TextureTest, ReadsDxtBlocks) {
    // The length is given because the blocks contain zero bytes. The index byte 0xE4 holds 0, 1,
    // 2, 3 from its lowest bits up. In colors the first end, 0xF800, is the greater one, so
    // entries 2 and 3 are mixtures by thirds. In holes the first end is the smaller one, so entry
    // 2 is the half and entry 3 is transparent.
    const std::string colors("\x00\xF8\x1F\x00\xE4\x00\x00\x00", 8), holes("\x1F\x00\x00\xF8\xE4\x00\x00\x00", 8);
    // Four bits for each texel, low half first: 0, F, 4, 8 become 0x00, 0xFF, 0x44, 0x88.
    const std::string alphas("\xF0\x84\x00\x00\x00\x00\x00\x00", 8);
    // Ends 0xFF and 0x00, then indices of three bits: 0, 1, 2, 0. Index 2 is six sevenths of 255,
    // about 0xDA, and the fourth texel is opaque again.
    const std::string ramp("\xFF\x00\x88\x00\x00\x00\x00\x00", 8);
    struct {
        const char* fourCc;
        std::string block;
        std::vector<uint32_t> firstRow;
    } cases[] = {
        {"DXT1", colors, {0xFFFF0000, 0xFF0000FF, 0xFFAA0055, 0xFF5500AA}},
        {"DXT1", holes, {0xFF0000FF, 0xFFFF0000, 0xFF7F007F, 0x00000000}},
        {"DXT3", alphas + colors, {0x00FF0000, 0xFF0000FF, 0x44AA0055, 0x885500AA}},
        {"DXT5", ramp + colors, {0xFFFF0000, 0x000000FF, 0xDAAA0055, 0xFF5500AA}},
    };
    for (const auto& [fourCc, block, firstRow] : cases) {
        com_ptr<IDirect3DTexture9> texture = Load(MakeDds(4, 4, 1, fourCc, block), {.levels = 1});
        ASSERT_TRUE(texture);
        // Without a format in the request, the texture stays compressed as in the file.
        EXPECT_EQ(FourCc({fourCc[0], fourCc[1], fourCc[2], fourCc[3], 0}), texture->GetLevelDesc(0).Format);
        std::vector<uint32_t> texels = texture->ReadPixels();
        for (int i = 0; i < 4; ++i)
            EXPECT_TRUE(IsNear(firstRow[i], texels[i], 1)) << fourCc << i << std::hex << " " << texels[i];

        // Asking for plain texels decodes the block while loading. The outcome must match the
        // compressed texture exactly, without tolerance.
        com_ptr<IDirect3DTexture9> plain = Load(MakeDds(4, 4, 1, fourCc, block), {.format = D3DFMT_A8R8G8B8});
        EXPECT_EQ(texels, plain->ReadPixels());
    }
}

TEST_F(TextureTest, DdsLevelsAreUsedAsTheyAre) {
    // An 8 x 8 level takes four blocks of 8 bytes and the 4 x 4 level takes one, so the file below
    // has a white level 0 and a black level 1.
    std::string white("\xFF\xFF\xFF\xFF\0\0\0\0", 8), black("\0\0\0\0\0\0\0\0", 8);
    com_ptr<IDirect3DTexture9> texture = Load(MakeDds(8, 8, 2, "DXT1", white + white + white + white + black));
    ASSERT_TRUE(texture);
    // Sizes 8, 4, 2 and 1: the file brings two, and the rest are made.
    EXPECT_EQ(4, texture->GetLevelCount());
    device.SetTexture(0, texture.Get());
    // Picks a single level instead of blending two, so the quads of 8, 4 and 2 pixels show the
    // levels 0, 1 and 2.
    device.SetSamplerState(0, D3DSAMP_MIPFILTER, D3DTEXF_POINT);
    DrawQuad({0, 0, 8, 8});
    DrawQuad({8, 0, 12, 4});
    DrawQuad({12, 0, 14, 2});
    EXPECT_EQ(0xFFFFFFFF, GetPixel(4, 4));
    EXPECT_EQ(0xFF000000, GetPixel(10, 2));
    EXPECT_EQ(0xFF000000, GetPixel(12, 1)) << "made from the last one that the file has";
}

TEST_F(TextureTest, RefusesDamagedFiles) {
    EXPECT_FALSE(Load(""));
    EXPECT_FALSE(Load("DDS but not really"));
    // 64 x 64 texels are 256 blocks of 8 bytes, 2048 in all, and five bytes follow.
    EXPECT_FALSE(Load(MakeDds(64, 64, 1, "DXT1", "short")));
    EXPECT_FALSE(Load(MakeDds(4, 4, 1, "DX10", std::string(64, 'x'))));
    // A size computed in 32 bits would wrap: 0xFFFFFFFF + 3 is 2, which makes 0 blocks and would
    // seem to fit into the 64 bytes.
    EXPECT_FALSE(Load(MakeDds(0xFFFFFFFF, 0xFFFFFFFF, 1, "DXT1", std::string(64, 'x'))));

    using namespace std::string_literals;
    // Width and height, low byte first. The first pair is 0x7500 = 29952 both ways, about 3.6
    // billion bytes at four per pixel, while four bytes follow. The second has a width of 0.
    // "four" is added on its own because its f would otherwise be read as part of the hex escape
    // before it.
    for (std::string size : {"\0\x75\0\x75"s, "\0\0\1\0"s})
        EXPECT_FALSE(Load("\0\0\2\0\0\0\0\0\0\0\0\0"s + size + "\x20\x28" + "four"));
    TemporaryFolder folder;
    D3DXSaveTextureToFile(L"a.png", *MakeTexture(1, 1, {0xFFFF0000}));
    // The PNG signature takes 8 bytes and the first chunk 25. The chunk put behind them promises
    // 256 bytes and ends after three.
    constexpr size_t BehindHeader = 33;
    EXPECT_FALSE(Load(ReadFile("a.png").substr(0, BehindHeader) + "\0\0\1\0tEXtcut"s));
}

TEST_F(TextureTest, NoHeaderTakesAllTheMemory) {
    TemporaryFolder folder;
    for (const wchar_t* name : {L"a.png", L"a.bmp"}) D3DXSaveTextureToFile(name, *MakeTexture(1, 1, {0xFFFF0000}));
    Platform::Picture dot(SDL_CreateRGBSurfaceWithFormat(0, 1, 1, 24, SDL_PIXELFORMAT_RGB24));
    IMG_SaveJPG(dot.get(), "a.jpg", 50);

    using namespace std::string_literals;
    // File, place of its size, and the new size, in the byte order of the format: 20000 is 0x4E20,
    // high byte first in PNG and JPEG, low byte first in BMP. The place 0 means that it has to be
    // searched for.
    const std::tuple<const char*, size_t, std::string> sizes[] = {{"a.png", 16, "\0\0\x4E\x20\0\0\x4E\x20"s},
        {"a.bmp", 18, "\x20\x4E\0\0\x20\x4E\0\0"s}, {"a.jpg", 0, "\x4E\x20\x4E\x20"s}};
    for (const auto& [name, place, size] : sizes) {
        std::string file = ReadFile(name);
        // The untouched file must be readable, so that the refusal below is due to the changed
        // bytes.
        EXPECT_TRUE(Platform::ReadPicture(std::as_bytes(std::span(file)))) << name;
        // Marker, length and precision take 2 + 2 + 1 bytes before the height and width of a JPEG.
        constexpr size_t BehindMark = 5;
        file.replace(place ? place : file.find("\xFF\xC0") + BehindMark, size.size(), size); // 20000 x 20000
        EXPECT_FALSE(Platform::ReadPicture(std::as_bytes(std::span(file)))) << name;
    }
}

TEST_F(TextureTest, PicturesSurviveSavingAndLoading) {
    TemporaryFolder folder;
    for (const wchar_t* name : {L"a.png", L"a.tga", L"a.bmp"}) {
        // The bitmap is expected to come back opaque, so its fourth texel has no transparency to
        // lose. The wstring makes this a comparison of text, not of pointers.
        const uint32_t clear = name == std::wstring(L"a.bmp") ? 0xFFFFFFFF : 0x80FFFFFF;
        com_ptr<IDirect3DTexture9> texture = MakeTexture(2, 2, {0xFFFF0000, 0xFF00FF00, 0xFF0000FF, clear});
        ASSERT_EQ(D3D_OK, D3DXSaveTextureToFile(name, *texture));
        com_ptr<IDirect3DTexture9> loaded = Load(ReadFile(name));
        ASSERT_TRUE(loaded) << StringUtil::ToUtf8(name);
        EXPECT_EQ(texture->ReadPixels(), loaded->ReadPixels()) << StringUtil::ToUtf8(name);
        loaded = Load(ReadFile(name), {.usage = D3DUSAGE_RENDERTARGET, .pool = D3DPOOL_DEFAULT});
        EXPECT_TRUE(loaded && texture->ReadPixels() == loaded->ReadPixels()) << "as a render target";
    }
    EXPECT_EQ(ReadFile("a.bmp")[14], 40) << "the header that every viewer reads";
    // The folder "missing" doesn't exist, and saving has to report that instead of creating it.
    EXPECT_EQ(E_FAIL, D3DXSaveTextureToFile(L"missing/a.png", *MakeTexture(1, 1, {0})));
}

TEST_F(TextureTest, ScalesToTheAskedSize) {
    std::vector<uint32_t> stripes(64 * 64, 0xFF000000);
    // Rows are 64 long, an even number, so the white texels line up into columns.
    for (size_t i = 0; i < stripes.size(); i += 2) stripes[i] = 0xFFFFFFFF;
    auto texture = device.CreateTexture(8, 8, 0, 0, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED);
    // 256 is the length of a source row in bytes, 64 * 4. From 64 to 8, a target texel stands for
    // 8 x 8 source texels, half of them white, so a true average is near 0x80. Picking single
    // texels would give black or white.
    EXPECT_EQ(D3D_OK, D3DXLoadSurfaceFromMemory(*texture, stripes.data(), D3DFMT_A8R8G8B8, 256, 64, 64));
    EXPECT_TRUE(IsNear(0xFF808080, GetPixel(*texture, 3, 3), 4)) << std::hex << GetPixel(*texture, 3, 3);
}

}
