#pragma once

#include "graphics/Resource/CachedResource.h"

namespace Kesk {
class IDirect3DTexture9;
}

namespace Kesk::Graphics {

class ITexture : public Resource::CachedResource {
public:
    enum class Usage {
        Dynamic,      // rewritten often
        Ordinary,     // survives a lost device
        SystemMemory, // readable
        RenderTarget,
        RenderTargetWithDepth, // has a depth-stencil surface of its own
    };

    enum class Format { ARGB8888, RGB888, DXT1, DXT2, DXT3, DXT4, DXT5, Unknown, ARGB1555, RGB565, A8 };

    // Pixels in memory, read once.
    struct Pixels {
        const void* memory = nullptr;
        int width = 0, height = 0, pitch = 0;
        Format format = Format::ARGB8888;
    };

    // What a texture is made from: a file, pixels or nothing.
    struct Info {
        int width = 0, height = 0; // 0: as the file has it
        int mipLevels = 0;         // 0: the full chain
        Usage usage = Usage::Ordinary;
        Format forceFormat = Format::Unknown;
        int type = 0; // 0 has two dimensions and is the only one
        std::wstring source = {};
        Pixels pixels = {};
    };

    struct LockInfo {
        std::byte* bits;
        int width, height, pitch;
        Format format;
    };

    virtual LockInfo Lock(int level = 0, bool discard = false) = 0;
    virtual void Unlock(int level = 0) = 0;
    virtual const Info& GetInfo() const = 0;
    virtual int GetLevelCount() const = 0;
    virtual void GenerateMipSubLevels() = 0;

    // Makes the texture again, from another description or its own.
    virtual void Recreate(const Info& info) = 0;
    virtual void Recreate() = 0;

    // Throws while a lost device has taken the texture's memory.
    virtual IDirect3DTexture9& GetD3DTexture() const = 0;

    // Writes a picture file; false when it can't.
    virtual bool Save(const std::wstring& file) = 0;
};

}
