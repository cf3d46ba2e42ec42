/*
 * Creates textures from image files, from pixels in memory or blank, and makes them again after a
 * device reset. Create is the one path for all of these: it checks the size, makes the texture,
 * then writes the real size and format back into info, which later calls build on. OnDeviceLost
 * and Acquire must enclose a reset, and in between GetD3DTexture throws for a freed texture. The
 * free functions at the end trim DDS files before loading and estimate memory.
 */
#include "graphics/implementation/direct3d9/Texture.h"

#include "base/fileio/DamagedFile.h"
#include "graphics/implementation/direct3d9/Device.h"
#include "platform/device/D3DX.h"
#include "runtime/resource/Resource.h"

#include <algorithm>

namespace Kesk::Graphics {

namespace {

struct FormatRow {
    D3DFORMAT direct3D;
    const wchar_t* name;
    int bitsPerPixel;
};

// By ITexture::Format.
constexpr FormatRow Formats[] = {
    {D3DFMT_A8R8G8B8, L"ARGB 8888", 32},
    {D3DFMT_R8G8B8, L"RGB 888", 24},
    {D3DFMT_DXT1, L"DXT1", 4},
    {D3DFMT_DXT2, L"DXT2", 8},
    {D3DFMT_DXT3, L"DXT3", 8},
    {D3DFMT_DXT4, L"DXT4", 8},
    {D3DFMT_DXT5, L"DXT5", 8},
    {D3DFMT_UNKNOWN, L"Unknown", 8},
    {D3DFMT_A1R5G5B5, L"ARGB 1555", 16},
    {D3DFMT_R5G6B5, L"RGB 565", 16},
    {D3DFMT_A8, L"A8", 8},
};

// The enum's value is the row's index, so the table must keep the enum's order; FormatOf relies on
// the same order to turn a position back into a format.
const FormatRow& RowOf(ITexture::Format format) { return Formats[int(format)]; }

ITexture::Format FormatOf(D3DFORMAT direct3D) {
    auto found = std::ranges::find(Formats, direct3D, &FormatRow::direct3D);
    return found == std::end(Formats) ? ITexture::Format::Unknown : ITexture::Format(found - Formats);
}

// The last two usages have equal rows. They differ in Create, where one of them also gets a depth
// stencil surface.
struct UsageRow {
    uint32_t usage;
    D3DPOOL pool;
};

// By ITexture::Usage.
constexpr UsageRow Usages[] = {
    {D3DUSAGE_DYNAMIC, D3DPOOL_DEFAULT},
    {0, D3DPOOL_MANAGED},
    {0, D3DPOOL_SYSTEMMEM},
    {D3DUSAGE_RENDERTARGET, D3DPOOL_DEFAULT},
    {D3DUSAGE_RENDERTARGET, D3DPOOL_DEFAULT},
};

}

Texture::Texture(com_ptr<Device> device, const Info& info) : device(std::move(device)), info(info) {
    if (info.type != 0) throw Fail(L"DX9Texture, texture type not supported");
    Create();
}

Texture::~Texture() { Log(Level::Trace, L"Texture destroyed, name=%s", info.source); }

IDirect3DTexture9& Texture::GetD3DTexture() const {
    if (!texture) throw Fail(L"texture is freed due to the device reset event, only Recreate is allowed");
    return *texture;
}

std::wstring Texture::GetDescription() const { return RowOf(info.forceFormat).name; }

void Texture::Create() {
    CheckSize();
    // Pixels in memory win over a source name, which then serves merely as a label.
    bool isFile = !info.source.empty() && !info.pixels.memory;
    texture = isFile ? CreateFromFile() : CreateEmpty();
    // The texture may differ from what was asked for, as when a file brings its own size, so the
    // facts are read back. The memory estimate and the depth stencil surface below need these real
    // values.
    D3DSURFACE_DESC top = texture->GetLevelDesc(0);
    info.width = top.Width;
    info.height = top.Height;
    info.forceFormat = FormatOf(top.Format);
    memorySize = EstimateMemory(info.forceFormat, info.width, info.height, texture->GetLevelCount());

    if (const Pixels& from = info.pixels; from.memory) {
        D3DXLoadSurfaceFromMemory(
            *texture, from.memory, RowOf(from.format).direct3D, from.pitch, from.width, from.height);
        // The load above fills the top level alone; the smaller ones are derived from it.
        texture->GenerateMipSubLevels();
        // The caller's memory is needed only up to here. Clearing the pointer keeps a later Create
        // from reading it again; that one goes by the source, or makes a blank texture if there is
        // none.
        info.pixels = {};
    }
    depthStencil = info.usage == Usage::RenderTargetWithDepth
                       ? device->GetDirect3D().CreateDepthStencilSurface(info.width, info.height)
                       : nullptr;
    Log(Level::Trace, L"Texture created: x=%d, y=%d,levels=%d, filename=%s, usage=%d, format=%s, memory=%d kb",
        info.width, info.height, texture->GetLevelCount(), isFile ? info.source : L"[runtime generated]", info.usage,
        GetDescription(), memorySize / 1024);
    // Relies on both render target usages standing last in the enum.
    if (info.usage >= Usage::RenderTarget)
        Log(Level::Info, L"Offscreen rendertarget created: x=%d, y=%d,levels=%d, usage=%d", info.width, info.height,
            texture->GetLevelCount(), info.usage);
}

void Texture::CheckSize() const {
    uint32_t caps = device->GetCaps().TextureCaps;
    // A power of two shares no bit with its predecessor: 64 & 63 is 0, but 96 & 95 is 64. A size
    // of 0 passes as well.
    auto isPowerOf2 = [](int size) { return !(size & (size - 1)); };
    // Devices that allow other sizes under conditions set both flags, so the first flag alone
    // doesn't rule a size out.
    if (!(isPowerOf2(info.width) && isPowerOf2(info.height)) && caps & D3DPTEXTURECAPS_POW2 &&
        !(caps & D3DPTEXTURECAPS_NONPOW2CONDITIONAL))
        throw Fail(L"device does not have support for non-power of 2 sized textures");
    if (info.width != info.height && caps & D3DPTEXTURECAPS_SQUAREONLY)
        throw Fail(L"device does have support for square textures only");
}

com_ptr<IDirect3DTexture9> Texture::CreateEmpty() const {
    auto [usage, pool] = Usages[int(info.usage)];
    Format format = info.forceFormat == Format::Unknown ? Format::ARGB8888 : info.forceFormat;
    auto result = device->GetDirect3D().CreateTexture(
        info.width, info.height, info.mipLevels, usage, RowOf(format).direct3D, pool);
    if (!result) throw Fail(L"invalid texture size or something else: %d x %d", info.width, info.height);
    result->Empty();
    return result;
}

com_ptr<IDirect3DTexture9> Texture::CreateFromFile() const {
    const Adapter& adapter = device->GetAdapter();
    bool compressed = adapter.GetPropertyOr(L"ForceNoCompressedTextures", 0) != 1;
    auto [usage, pool] = Usages[int(info.usage)];
    // With ForceNoCompressedTextures at 1, the file is unpacked to ARGB8888 whatever format info
    // asks for.
    D3DXTextureInfo create{info.width, info.height, info.mipLevels, usage,
        RowOf(compressed ? info.forceFormat : Format::ARGB8888).direct3D, pool};

    std::string file = Resource::ResourceInstance().Read(info.source);
    // Writable, because SkipMipLevels changes the header within this buffer. The span it returns
    // points into file, which must therefore outlive the call that creates the texture.
    std::span bytes = std::as_writable_bytes(std::span(file));
    auto result = D3DXCreateTextureFromFileInMemory(
        device->GetDirect3D(), SkipMipLevels(bytes, adapter.GetPropertyOr(L"LOD_MipMapSkip", 0)), create);
    if (!result) throw Fail<FileIO::DamagedFileException>(L"failed to load image, filename=%s", info.source);
    return result;
}

ITexture::LockInfo Texture::Lock(int level, bool discard) {
    uint32_t flags = 0;
    // Direct3D accepts the discard flag just for dynamic textures, so for other usages the wish is
    // dropped and the old contents stay.
    if (discard && info.usage == Usage::Dynamic) flags = D3DLOCK_DISCARD;
    D3DLOCKED_RECT locked = GetD3DTexture().LockRect(level, flags);
    if (!locked.pBits) throw Fail(L"lock failed");
    // Plain use of texture is fine here, as GetD3DTexture has already thrown if it was null. The
    // size is that of the locked level, not of the whole texture.
    D3DSURFACE_DESC desc = texture->GetLevelDesc(level);
    return {static_cast<std::byte*>(locked.pBits), desc.Width, desc.Height, locked.Pitch, info.forceFormat};
}

bool Texture::Save(const std::wstring& file) { return D3DXSaveTextureToFile(file, GetD3DTexture()) == D3D_OK; }

void Texture::OnDeviceLost() {
    // Direct3D 9 can't reset a device while resources of its default pool exist, so these
    // references have to go first.
    if (info.usage != Usage::Ordinary) texture.Reset();
    depthStencil.Reset();
}

void Texture::Acquire() {
    // Textures that outlived the reset are left alone; the rest are rebuilt from info.
    if (!texture) Create();
}

void Texture::Recreate(const Info& info) {
    this->info = info;
    Create();
}

std::span<std::byte> SkipMipLevels(std::span<std::byte> file, int skip) {
    struct Header {
        uint32_t magic, size, flags, height, width, linearSize, depth, mipMapCount, reserved[11];
        uint32_t formatSize, formatFlags, fourCC, bitCount, masks[4];
        uint32_t caps, caps2, caps3, caps4, reserved2;
    } header;
    constexpr uint32_t hasFourCC = 4, hasMipMapCount = 0x20000, isMipMapped = 0x401008;

    if (file.size() < sizeof header) return file;
    std::memcpy(&header, file.data(), sizeof header);
    if (header.magic != FourCc("DDS ") || !(header.formatFlags & hasFourCC)) return file;

    // Our pictures hold colours multiplied with their alpha, which these names tell.
    if (header.fourCC == D3DFMT_DXT3) header.fourCC = D3DFMT_DXT2;
    if (header.fourCC == D3DFMT_DXT5) header.fourCC = D3DFMT_DXT4;
    // Written back before the checks below, so the new names hold even when no level is dropped.
    std::memcpy(file.data(), &header, sizeof header);

    // A nonzero caps2 marks cube maps and volumes, whose levels don't follow each other in the
    // simple row that the loop assumes.
    if (!(header.flags & hasMipMapCount) || (header.caps & isMipMapped) != isMipMapped || header.caps2) return file;
    if (FormatOf(D3DFORMAT(header.fourCC)) == ITexture::Format::Unknown) return file;

    uint32_t block = header.fourCC == D3DFMT_DXT1 ? 8 : 16;
    size_t dropped = 0;
    // The last level always stays. A 256 x 256 DXT1 file with 9 levels and a skip of 2 drops 32768
    // + 8192 = 40960 bytes, which leaves 64 x 64, 7 levels and a linearSize of 2048.
    for (; skip > 0 && header.mipMapCount > 1; --skip) {
        dropped += std::max(block, header.linearSize);
        header.linearSize = std::max(block, header.linearSize / 4);
        header.width = std::max(1u, header.width / 2);
        header.height = std::max(1u, header.height / 2);
        --header.mipMapCount;
    }
    // The size check at the top keeps this subtraction from wrapping. A file too short for its
    // levels comes back whole, since the smaller sizes are so far only in the local header.
    if (dropped > file.size() - sizeof header) return file;
    // The header moves to just before the first level that is kept, over data that is no longer
    // needed, so the levels themselves needn't be copied.
    std::memcpy(file.data() + dropped, &header, sizeof header);
    return file.subspan(dropped);
}

uint32_t EstimateMemory(ITexture::Format format, int width, int height, int levels) {
    uint64_t pixels = uint64_t(width) * height, level = pixels / 4;
    // Each level has a quarter of the pixels before it, and the sum stops once 2 or fewer are
    // left. A 16 x 16 DXT1 texture with 0 for levels counts 256 + 64 + 16 + 4 = 340 pixels, which
    // makes 170 bytes.
    for (int i = 1; (i < levels || levels == 0) && level > 2; ++i, level /= 4) pixels += level;
    return uint32_t(pixels * RowOf(format).bitsPerPixel / 8);
}

}
