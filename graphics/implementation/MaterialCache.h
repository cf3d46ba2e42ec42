#pragma once

#include "graphics/Resource/Cache.h"
#include "graphics/implementation/direct3d9/Material.h"

namespace Kesk::Graphics {

// All materials, "file|name" for a <material> of a material file.
class MaterialCache {
public:
    MaterialCache(Device& device, TextureCache& textures);

    // One that isn't shared has values of its own.
    com_ptr<IMaterial> GetMaterial(const std::wstring& name, bool isShared);
    com_ptr<IMaterial> CreateMaterial(const IMaterial::Info& info);

private:
    struct InfoRecord : Resource::CachedResource {
        IMaterial::Info info;
    };

    void LoadInfos(const std::wstring& key);

    Device& device;
    TextureCache& textures;
    Resource::Cache<InfoRecord> infos;
    Resource::Cache<IMaterial> shared, unique;
    int created = 0;
};

}
