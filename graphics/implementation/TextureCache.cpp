/*
 * Finds or makes textures by name and takes them through the loss of the device. A name with a |
 * is first looked up among the descriptions, which are read from its XML file on demand; another
 * name is itself the source. Shared and unique textures are kept apart but are visited together
 * when the device is lost, regained or everything is made again.
 */
#include "graphics/implementation/TextureCache.h"

#include "base/xml/Parser.h"

#include <algorithm>

namespace Kesk::Graphics {

namespace {

bool HasInnerName(const std::wstring& name) { return name.find(L'|') != name.npos; }

// Whether the description only names a file.
bool IsPlain(const ITexture::Info& info) {
    // One setting that differs is enough to need a texture of its own, apart from that of the bare
    // file.
    return !info.source.empty() && info.usage == ITexture::Usage::Ordinary && info.type == 0 &&
           info.forceFormat == ITexture::Format::Unknown && !info.width && !info.height && !info.mipLevels;
}

}

TextureCache::TextureCache(com_ptr<Device> device)
    : device(std::move(device)), infos(L"TextureInfoCache", infos.Permanent, [this](auto& key) { LoadInfos(key); }),
      shared(
          L"SharedTextureCache", shared.Permanent,
          [this](auto& key) {
              ITexture::Info info{.source = key};
              if (HasInnerName(key)) info = infos.Get(key)->info;
              shared.Add(key, MakeCounted<Texture>(this->device, info));
          },
          [this](auto& name) { return MakeSharedKey(name); }),
      unique(L"UniqueTextureCache", unique.Transient, {}) {}

std::wstring TextureCache::MakeSharedKey(const std::wstring& name) {
    // A description that adds nothing to its file shares the file's own texture, so the picture is
    // not loaded twice under two names.
    if (HasInnerName(name))
        if (auto record = infos.Get(name); IsPlain(record->info)) return record->info.source;
    return Resource::Cache<Texture>::CanonicalName(name);
}

void TextureCache::LoadInfos(const std::wstring& key) {
    std::wstring file = Locator(key).GetFilePath();
    Log(Level::Trace, L"searching file %s for textures infos", file);
    Xml::Parser document(Resource::ResourceInstance().Read(file), file);
    // Adds every description of the file, not just the one asked for.
    for (const Xml::Element* element : document.FindElements(L"texture")) {
        auto number = [&](const wchar_t* name, int otherwise) {
            return element->Find(name) ? StringUtil::ToInt(element->Get(name)) : otherwise;
        };
        auto record = MakeCounted<InfoRecord>();
        // Numbers out of range are clamped so that the casts stay within known bounds: a usage of
        // 9 becomes 4, a missing one is 1.
        record->info = {number(L"x", 0), number(L"y", 0), number(L"mipmaps", 0),
            ITexture::Usage(std::clamp(number(L"usage", 1), 0, 4)),
            ITexture::Format(std::clamp(number(L"forceFormat", 7), 0, 10)), number(L"type", 0)};
        // Stored in canonical form because MakeSharedKey returns it as a key as it stands. Without
        // a source it stays empty and the texture is not plain.
        if (element->Find(L"source")) record->info.source = infos.CanonicalName(element->Get(L"source"));
        infos.Add(file + L"|" + element->Get(L"name"), record);
    }
}

com_ptr<ITexture> TextureCache::CreateTexture(const ITexture::Info& info) {
    auto texture = MakeCounted<Texture>(device, info);
    // The counter keeps names distinct; %03d is only a least width, so 1000 follows 999 without a
    // clash.
    unique.Add(Format(L"|runtime_%03d", ++created), texture);
    return texture;
}

template <class F> void TextureCache::ForEach(F f) {
    unique.ForEachAlive(f);
    shared.ForEachAlive(f);
}

void TextureCache::OnDeviceLost() {
    ForEach([](Texture& texture) { texture.OnDeviceLost(); });
}

void TextureCache::RecreateAll() {
    ForEach([](Texture& texture) { texture.Recreate(); });
}

void TextureCache::AcquireAll() {
    // Targets first, those with a depth buffer before the others.
    std::vector<Texture*> textures;
    ForEach([&](Texture& texture) { textures.push_back(&texture); });
    // Usages 1, 4, 3, 1 become 4, 3, 1, 1, and equal ones keep the order of ForEach. The plain
    // pointers hold only while no texture is released in between.
    std::ranges::stable_sort(textures, std::greater(), [](Texture* texture) { return texture->GetInfo().usage; });
    for (Texture* texture : textures) {
        Log(Level::Trace, L"usage=%d", texture->GetInfo().usage);
        texture->Acquire();
    }
}

}
