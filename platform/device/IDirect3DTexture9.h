#pragma once

#include "base/com_ptr.h"
#include "platform/device/Direct3D9.h"

#include <cstddef>
#include <vector>

namespace Kesk {

class GlContext;

// A picture that the device draws on: a depth buffer or the top level of a texture.
class IDirect3DSurface9 : public ReferenceCounted {
public:
    const D3DSURFACE_DESC& GetDesc() const { return desc; }

protected:
    friend class IDirect3DDevice9;

    IDirect3DSurface9(com_ptr<GlContext> context, const D3DSURFACE_DESC& desc);
    ~IDirect3DSurface9() override;

    com_ptr<GlContext> context;
    D3DSURFACE_DESC desc;
    uint32_t renderbuffer = 0;
};

// A texture is also the surface of its top level. Its first row is the top one, when it is a target too.
class IDirect3DTexture9 : public IDirect3DSurface9 {
public:
    int GetLevelCount() const { return int(levels.size()); }
    D3DSURFACE_DESC GetLevelDesc(int level) const;

    // The texels in the texture's own format, with their former content unless discarded. No bits when it is refused.
    D3DLOCKED_RECT LockRect(int level, uint32_t flags = 0);

    void UnlockRect(int level);

    // Makes the smaller levels from the top one.
    void GenerateMipSubLevels();

    // Levels above this one are not drawn; gives the former value.
    int SetLOD(int level);

private:
    friend class IDirect3DDevice9;

    struct Level {
        std::vector<std::byte> texels; // empty while only the device has them
        uint32_t lockFlags = 0;
        bool locked = false;
    };

    IDirect3DTexture9(com_ptr<GlContext> context, const D3DSURFACE_DESC& desc, int levelCount);
    ~IDirect3DTexture9() override;

    std::vector<Level> levels;
    uint32_t texture = 0, framebuffer = 0;
    int lod = 0;
};

}
