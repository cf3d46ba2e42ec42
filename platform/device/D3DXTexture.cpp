/*
 * Turns image files and raw pixels into textures and writes textures back to files. A DDS file
 * that already has the wanted size and format is copied level by level; anything else becomes a
 * picture of 32-bit pixels, is scaled if needed and converted into the top level, from which the
 * smaller levels are made. Render targets take a detour through an ordinary texture. Failures on
 * the way show as null pictures, which are passed along and end in a null texture or an error
 * code.
 */
#include "base/StringUtil.h"
#include "base/fileio/FileIO.h"
#include "platform/canvas/Picture.h"
#include "platform/device/D3DX.h"
#include "platform/device/DdsFile.h"
#include "platform/device/Texels.h"

#include <SDL_image.h>
#include <algorithm>
#include <cstring>

namespace Kesk {

using Platform::Picture;

// In memory, 0xAARRGGBB.
static Picture MakePicture(int width, int height) {
    return Picture(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888));
}

static Picture MakePicture(const void* texels, D3DFORMAT format, int pitch, int width, int height) {
    Picture picture = MakePicture(width, height);
    // The texels are written without gaps between rows, which fits because 32-bit surfaces have
    // none.
    if (picture) ReadTexels(format, texels, pitch, width, height, static_cast<uint32_t*>(picture->pixels));
    return picture;
}

// Halves large pictures first, so that no pixel is left out.
static Picture Scale(Picture picture, int width, int height) {
    // The linear stretch needs 32-bit pixels of one format on both sides.
    if (picture) picture.reset(SDL_ConvertSurfaceFormat(picture.get(), SDL_PIXELFORMAT_ARGB8888, 0));
    while (picture && (picture->w != width || picture->h != height)) {
        // A step goes down to half or to the wanted size, whichever is larger: 1000 to 300 goes by
        // 500. Enlarging takes a single step. If a surface can't be made, the null ends the loop
        // and is returned.
        Picture next = MakePicture(std::max(width, picture->w / 2), std::max(height, picture->h / 2));
        if (next) SDL_SoftStretchLinear(picture.get(), nullptr, next.get(), nullptr);
        picture = std::move(next);
    }
    return picture;
}

static bool Fill(IDirect3DTexture9& texture, Picture picture) {
    D3DSURFACE_DESC desc = texture.GetLevelDesc(0);
    // Then a blit is enough, and it converts from whatever format the picture has.
    bool fits = picture && picture->w == desc.Width && picture->h == desc.Height && desc.Format == D3DFMT_A8R8G8B8;
    if (!fits) picture = Scale(std::move(picture), desc.Width, desc.Height);
    D3DLOCKED_RECT rect = texture.LockRect(0, D3DLOCK_DISCARD);
    if (!picture || !rect.pBits) return false;
    if (fits) {
        // This surface only borrows the locked memory; freeing it leaves the texels in place.
        Picture texels(SDL_CreateRGBSurfaceWithFormatFrom(
            rect.pBits, desc.Width, desc.Height, 32, rect.Pitch, SDL_PIXELFORMAT_ARGB8888));
        // Pictures with alpha are blended by default, which would mix them with the texture's old
        // content.
        SDL_SetSurfaceBlendMode(picture.get(), SDL_BLENDMODE_NONE);
        SDL_BlitSurface(picture.get(), nullptr, texels.get(), nullptr);
    } else WriteTexels(desc.Format, rect.pBits, desc.Width, desc.Height, static_cast<uint32_t*>(picture->pixels));
    texture.UnlockRect(0);
    // Comes after unlocking, since the smaller levels are made from the finished top one.
    texture.GenerateMipSubLevels();
    return true;
}

// The file's own levels, as they are, and the smaller ones that it lacks.
static bool Fill(IDirect3DTexture9& texture, const DdsFile& file) {
    // The levels lie one after another, largest first. Sizes are taken from the texture, so its
    // size and format must equal the file's, which the caller checks.
    const std::byte* texels = file.texels.data();
    for (int i = 0; i < std::min(texture.GetLevelCount(), file.levelCount); ++i) {
        D3DSURFACE_DESC desc = texture.GetLevelDesc(i);
        D3DLOCKED_RECT rect = texture.LockRect(i, D3DLOCK_DISCARD);
        if (!rect.pBits) return false;
        int size = GetByteSize(desc.Format, desc.Width, desc.Height);
        std::memcpy(rect.pBits, texels, size);
        texture.UnlockRect(i);
        texels += size;
    }
    // With 3 levels in the file and 9 in the texture, levels 0 to 2 are copied and the rest start
    // from level 2.
    texture.GenerateMipSubLevels(file.levelCount - 1);
    return true;
}

// A render target can't be locked, so the picture is copied there.
static com_ptr<IDirect3DTexture9> MakeRenderTarget(
    IDirect3DDevice9& device, std::span<const std::byte> file, const D3DXTextureInfo& info) {
    // The usage of 0 keeps this call from coming back here. The format is fixed, so info.format
    // has no effect on a render target.
    auto picture = D3DXCreateTextureFromFileInMemory(
        device, file, {info.width, info.height, 1, 0, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED});
    if (!picture) return {};
    D3DSURFACE_DESC desc = picture->GetLevelDesc(0);
    auto target = device.CreateTexture(desc.Width, desc.Height, info.levels, info.usage, desc.Format, info.pool);
    // Both have the same size, so no filtering is needed.
    device.StretchRect(*picture, *target, D3DTEXF_POINT);
    target->GenerateMipSubLevels();
    return target;
}

com_ptr<IDirect3DTexture9> D3DXCreateTextureFromFileInMemory(
    IDirect3DDevice9& device, std::span<const std::byte> file, const D3DXTextureInfo& info) {
    if (info.usage & D3DUSAGE_RENDERTARGET) return MakeRenderTarget(device, file, info);
    std::optional<DdsFile> dds = ReadDds(file);
    Picture picture = dds ? nullptr : Platform::ReadPicture(file);
    if (!dds && !picture) return {};

    // Each side is chosen by itself: a file of 256 by 128 with only a width of 64 asked for
    // becomes 64 by 128.
    int width = info.width > 0 ? info.width : dds ? dds->width : picture->w;
    int height = info.height > 0 ? info.height : dds ? dds->height : picture->h;
    D3DFORMAT ownFormat = dds ? dds->format : D3DFMT_A8R8G8B8;
    D3DFORMAT format = info.format == D3DFMT_UNKNOWN ? ownFormat : info.format;
    // A DXT1 file stays DXT1 if nothing else is asked for; asked for at half its size, it has to
    // be unpacked and becomes A8R8G8B8.
    bool asItIs = dds && format == ownFormat && width == dds->width && height == dds->height;
    // Nothing here packs DXT blocks.
    if (!asItIs && format >= D3DFMT_DXT1) format = D3DFMT_A8R8G8B8;

    com_ptr<IDirect3DTexture9> texture =
        device.CreateTexture(width, height, info.levels, info.usage, format, info.pool);
    if (!texture) return {};
    // Only the file's top level is unpacked; its smaller levels are not used, and new ones are
    // made after scaling.
    if (dds && !asItIs) {
        int pitch = GetPitch(dds->format, dds->width);
        picture = MakePicture(dds->texels.data(), dds->format, pitch, dds->width, dds->height);
    }
    bool filled = asItIs ? Fill(*texture, *dds) : Fill(*texture, std::move(picture));
    return filled ? texture : nullptr;
}

HRESULT D3DXLoadSurfaceFromMemory(
    IDirect3DTexture9& texture, const void* pixels, D3DFORMAT format, int pitch, int width, int height) {
    // A format without a known size is turned down before its pixels are read, and so is a texture
    // in a DXT format.
    bool known = GetByteSize(format, width, height) && texture.GetLevelDesc(0).Format < D3DFMT_DXT1;
    return known && Fill(texture, MakePicture(pixels, format, pitch, width, height)) ? D3D_OK : D3DERR_INVALIDCALL;
}

static bool WriteTga(SDL_RWops* file, const SDL_Surface& picture) {
    // Kind 2 has true colours; 0x28 stands for 8 bits of alpha and the top row first.
    const uint8_t header[18] = {0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, uint8_t(picture.w), uint8_t(picture.w >> 8),
        uint8_t(picture.h), uint8_t(picture.h >> 8), 32, 0x28};
    // The size stands low byte first: a width of 800, 0x320, is written as 0x20, 0x03. The write
    // returns how many rows it wrote, so anything but the full height is a failure.
    return SDL_RWwrite(file, header, sizeof header, 1) &&
           SDL_RWwrite(file, picture.pixels, picture.pitch, picture.h) == size_t(picture.h);
}

HRESULT D3DXSaveTextureToFile(const std::wstring& path, IDirect3DTexture9& texture) {
    D3DSURFACE_DESC desc = texture.GetLevelDesc(0);
    std::vector<uint32_t> pixels = texture.ReadPixels();
    Picture picture = MakePicture(pixels.data(), D3DFMT_A8R8G8B8, desc.Width * 4, desc.Width, desc.Height);
    SDL_RWops* file = picture ? SDL_RWFromFile(FileIO::ResolvePath(path).c_str(), "wb") : nullptr;
    if (!file) return E_FAIL;
    // Only the comparison of endings ignores case; the file is opened under the path as given.
    std::wstring name = StringUtil::ToLower(path);
    // Without alpha it gets the old header, which every viewer reads.
    if (name.ends_with(L".bmp")) picture.reset(SDL_ConvertSurfaceFormat(picture.get(), SDL_PIXELFORMAT_BGR24, 0));
    // Any ending but these two gives a TGA. The library's functions return 0 for success, hence
    // the negations, and their last argument of 0 leaves the file open for the close below.
    bool written = name.ends_with(L".png")   ? !IMG_SavePNG_RW(picture.get(), file, 0)
                   : name.ends_with(L".bmp") ? !SDL_SaveBMP_RW(picture.get(), file, 0)
                                             : WriteTga(file, *picture);
    // Closing stands first so that it happens even after a failed write, and its own failure
    // counts too, as data may be written out only then.
    return !SDL_RWclose(file) && written ? D3D_OK : E_FAIL;
}

}
