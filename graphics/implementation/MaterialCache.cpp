#include "graphics/implementation/MaterialCache.h"

#include "base/xml/Parser.h"

namespace Kesk::Graphics {

MaterialCache::MaterialCache(Device& device, TextureCache& textures)
    : device(device), textures(textures),
      infos(L"MaterialInfoCache", infos.Permanent, [this](auto& key) { LoadInfos(key); }),
      shared(L"SharedMaterialCache", shared.Permanent,
          [this](auto& key) {
              shared.Add(key, Kesk::Graphics::CreateMaterial(this->device, this->textures, infos.Get(key)->info));
          }),
      unique(L"UniqueMaterialCache", unique.Transient, {}) {}

void MaterialCache::LoadInfos(const std::wstring& key) {
    std::wstring file = Locator(key).GetFilePath();
    Log(Level::Trace, L"searching file %s for materials", file);
    Xml::Parser document(Resource::ResourceInstance().Read(file), file);
    for (const Xml::Element& element : *document.GetRoot().begin()) {
        if (!element.Is(L"material")) continue;
        auto record = MakeCounted<InfoRecord>();
        record->info = ReadMaterialInfo(element);
        infos.Add(file + L"|" + element.Get(L"name"), record);
    }
}

com_ptr<IMaterial> MaterialCache::GetMaterial(const std::wstring& name, bool isShared) {
    return isShared ? shared.Get(name) : CreateMaterial(infos.Get(name)->info);
}

com_ptr<IMaterial> MaterialCache::CreateMaterial(const IMaterial::Info& info) {
    auto material = Kesk::Graphics::CreateMaterial(device, textures, info);
    unique.Add(Format(L"|runtime_%03d", ++created), material);
    return material;
}

}
