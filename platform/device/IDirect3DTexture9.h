#pragma once

#include "base/com_ptr.h"
#include "platform/device/Direct3D9.h"

#include <cstddef>
#include <vector>

namespace Kesk {

class GlContext;

// A depth and stencil buffer.
class IDirect3DSurface9 : public ReferenceCounted {
public:
    const D3DSURFACE_DESC& GetDesc() const { return desc; }

private:
    friend class IDirect3DDevice9;

    IDirect3DSurface9(const com_ptr<GlContext>& context, int width, int height);
    ~IDirect3DSurface9() override;

    com_ptr<GlContext> context;
    D3DSURFACE_DESC desc;
    uint32_t renderbuffer = 0;
};

// A picture that draws read and, with D3DUSAGE_RENDERTARGET, write. Its first row is always the top one.
class IDirect3DTexture9 : public ReferenceCounted {
public:
    int GetLevelCount() const { return int(levels.size()); }
    D3DSURFACE_DESC GetLevelDesc(int level) const;

    // The texels in the texture's own format, with their former content unless discarded.
    // No bits for a render target or an impossible level.
    D3DLOCKED_RECT LockRect(int level, uint32_t flags = 0);

    void UnlockRect(int level);

    // Makes all levels transparent black.
    void Empty();

    // Makes the smaller levels from this one.
    void GenerateMipSubLevels(int level = 0);

    // Levels above this one are not drawn; gives the former value.
    int SetLOD(int level);

    // The top level as 0xAARRGGBB, row by row.
    std::vector<uint32_t> ReadPixels();

private:
    friend class GlContext;
    friend class IDirect3DDevice9;

    struct Level {
        std::vector<std::byte> texels; // empty while only the device has them
        uint32_t lockFlags = 0;
        bool filled = false;
    };

    IDirect3DTexture9(const com_ptr<GlContext>& context, const D3DSURFACE_DESC& desc, int levelCount);
    ~IDirect3DTexture9() override;

    void Upload(int level);

    com_ptr<GlContext> context;
    D3DSURFACE_DESC desc;
    std::vector<Level> levels;
    uint32_t texture = 0, framebuffer = 0;
    com_ptr<IDirect3DSurface9> depthStencil; // joined to the framebuffer
    int lod = 0;
};

}
