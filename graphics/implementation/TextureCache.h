#pragma once

#include "graphics/Resource/Cache.h"
#include "graphics/implementation/direct3d9/Device.h"
#include "graphics/implementation/direct3d9/Texture.h"

namespace Kesk::Graphics {

// All textures: pictures, or "file|name" for a <texture> of a texture file, are shared; others have one owner.
class TextureCache {
public:
    explicit TextureCache(com_ptr<Device> device);

    com_ptr<ITexture> GetTexture(const std::wstring& name) { return shared.Get(name); }
    com_ptr<ITexture> CreateTexture(const ITexture::Info& info);

    // Around a reset of the device.
    void OnDeviceLost();
    void AcquireAll();

    // Reads and makes everything again.
    void RecreateAll();

private:
    struct InfoRecord : Resource::CachedResource {
        ITexture::Info info;
    };

    void LoadInfos(const std::wstring& key);
    std::wstring MakeSharedKey(const std::wstring& name);
    template <class F> void ForEach(F f);

    com_ptr<Device> device;
    Resource::Cache<InfoRecord> infos;
    Resource::Cache<Texture> shared, unique;
    int created = 0;
};

}
