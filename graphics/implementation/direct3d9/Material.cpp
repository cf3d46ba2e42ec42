/*
 * Builds materials from lists of names and texts, either a single one on an effect or a group read
 * from an XML file. CreateMaterial decides by the shader path, and a group calls it again for each
 * of its members. A single material lays the given values over the effect's defaults and fills in
 * the textures that the effect names. A group hands out parameter ids of its own and translates
 * them into the ids of its members, so callers can set a value on all of them at once.
 */
#include "graphics/implementation/direct3d9/Material.h"

#include "base/xml/Parser.h"
#include "graphics/implementation/TextureCache.h"
#include "graphics/implementation/direct3d9/Device.h"

#include <algorithm>

namespace Kesk::Graphics {

namespace {

// The last one wins; null when there is none.
const std::wstring* FindEntry(const IMaterial::Info& info, std::string_view name) {
    auto found = std::find_if(info.rbegin(), info.rend(), [&](auto& pair) { return pair.first == name; });
    return found == info.rend() ? nullptr : &found->second;
}

// These two entries describe the material itself and must not be taken for effect parameters.
bool IsParameter(const std::string& name) { return name != "name" && name != "shader"; }

}

// The info must contain a shader, since the entry is used unchecked; CreateMaterial makes sure of
// that.
Material::Material(Device& device, TextureCache& textures, const Info& info)
    : effect(device.GetEffect(*FindEntry(info, "shader"))), parameters(effect->GetDefaults()) {
    // Going forwards lets a later duplicate overwrite an earlier one, which agrees with FindEntry.
    // The HasParameter test is needed because SetFromString throws for a name that the effect
    // lacks.
    for (const auto& [name, value] : info)
        if (IsParameter(name) && effect->HasParameter(name)) SetFromString(textures, name, value);

    for (const auto& [name, file] : effect->GetTextureBindings()) {
        Log(Level::Trace, L"internal value %s=%s", StringUtil::FromUtf8(name), file);
        // Only fills gaps: a texture given in the info has already been set above and stays.
        if (parameters.Find(name) < 0) SetFromString(textures, name, file);
    }
}

int Material::GetParameterID(const std::string& name) {
    Effect::ParameterInfo info = effect->GetParameterInfo(name);
    return parameters.GetID(info.size, info.type, name);
}

// The material's own value comes first, then the one in the effect. At most size bytes are copied,
// fewer if the value is shorter, and false means that neither has it.
bool Material::GetValue(const std::string& name, void* value, size_t size) const {
    int id = parameters.Find(name);
    if (id < 0) return effect->GetValue(name, value, size);
    std::memcpy(value, parameters.GetValue(id), std::min<size_t>(size, parameters.GetEntry(id).size));
    return true;
}

ITexture* Material::GetTexture(const std::string& name) const {
    int id = parameters.Find(name);
    return id < 0 ? nullptr : parameters.GetTexture(id);
}

// Checked before it is stored, so a failed call keeps the former pass.
void Material::SetActivePass(uint32_t ordinal) {
    if (ordinal >= GetPassInfos().size()) throw Fail(L"ordinal out of bounds, ordinal=%d", ordinal);
    activePass = ordinal;
}

void Material::SetFromString(TextureCache& textures, const std::string& name, const std::wstring& text) {
    using Type = MaterialParameters::Type;
    int id = GetParameterID(name);
    // The effect decides how the text is read, not the text itself. Arrays and other types without
    // a text form are ignored.
    switch (parameters.GetEntry(id).type) {
    case Type::Int: return Set(id, StringUtil::ToInt(text));
    case Type::Float: return Set(id, StringUtil::ToFloat(text));
    case Type::Float2: return Set(id, StringUtil::ToVector2(text));
    case Type::Float3: return Set(id, StringUtil::ToVector3(text));
    case Type::Float4: return Set(id, StringUtil::ToVector4(text));
    case Type::Matrix: return Set(id, StringUtil::ToMatrix4(text));
    case Type::Texture: return SetTexture(id, textures.GetTexture(text));
    default: return;
    }
}

// The shader path has two parts: the file to read and, inside it, the name of the group.
MaterialGroup::MaterialGroup(Device& device, TextureCache& textures, const Info& info) {
    Locator shader(*FindEntry(info, "shader"));
    Xml::Parser document(Resource::ResourceInstance().Read(shader.GetFilePath()), shader.GetFilePath());
    for (const Xml::Element* group : document.FindElements(L"materialGroup")) {
        if (group->Get(L"name") != shader.GetInnerPath()) continue;
        std::wstring defaultName = group->Get(L"default");
        for (const Xml::Element& element : *group) {
            Info own = ReadMaterialInfo(element);
            const std::wstring* name = FindEntry(own, "name");
            if (!name) throw Fail(L"no submaterial name specified");
            // What is given to the group counts more than what its materials say.
            std::ranges::copy_if(info, std::back_inserter(own), [](auto& pair) { return IsParameter(pair.first); });
            // The group's entries now stand last in the list, so they win. Its shader is left out
            // on purpose: it would replace the member's own and make CreateMaterial build this
            // same group again without end.
            materials.emplace_back(element.Get(L"name"), CreateMaterial(device, textures, own));
            // The first material serves until the one named as default turns up; an unknown
            // default name thus still leaves a usable choice.
            if (!current || materials.back().first == defaultName) current = materials.back().second;
        }
    }
    if (!current) throw Fail(L"material group didnt have a one material defined");
}

bool MaterialGroup::HasParameter(const std::string& name) const {
    return std::ranges::any_of(materials, [&](auto& material) { return material.second->HasParameter(name); });
}

// An id is where a block of slots starts in materialIDs, one slot per material in their order,
// with -1 for those that lack the parameter. With three materials, the first name gets 0 and the
// second 3. The list of materials must not change once ids are handed out.
int MaterialGroup::GetParameterID(const std::string& name) {
    auto [found, isNew] = ids.try_emplace(name, int(materialIDs.size()));
    if (isNew)
        for (auto& [own, material] : materials)
            materialIDs.push_back(material->HasParameter(name) ? material->GetParameterID(name) : -1);
    return found->second;
}

// The id must come from GetParameterID. With three materials, id 3 visits slots 3, 4 and 5, and
// materials marked -1 are passed over.
template <class F> void MaterialGroup::ForEachWith(int id, F f) {
    for (size_t i = 0; i < materials.size(); ++i)
        if (materialIDs[id + i] >= 0) f(*materials[i].second, materialIDs[id + i]);
}

void MaterialGroup::SetTexture(int id, const com_ptr<ITexture>& texture) {
    ForEachWith(id, [&](IMaterial& material, int own) { material.SetTexture(own, texture); });
}

void MaterialGroup::SetValue(int id, const void* value, size_t size) {
    ForEachWith(id, [&](IMaterial& material, int own) { material.SetValue(own, value, size); });
}

com_ptr<IMaterial> MaterialGroup::GetMaterial(const std::wstring& name) {
    auto found = std::ranges::find(materials, name, [](auto& material) { return material.first; });
    // An unknown name yields the current material instead of null.
    return found == materials.end() ? current : found->second;
}

// A path without an inner part names an effect file, and one with it names a group within a
// material file. A missing or empty shader throws here, before either constructor relies on it.
com_ptr<IMaterial> CreateMaterial(Device& device, TextureCache& textures, const IMaterial::Info& info) {
    const std::wstring* shader = FindEntry(info, "shader");
    if (!shader || shader->empty()) throw Fail(L"material info didn't define shader");
    if (Locator(*shader).GetInnerPath().empty()) return MakeCounted<Material>(device, textures, info);
    return MakeCounted<MaterialGroup>(device, textures, info);
}

// Keeps the order of the attributes, as later entries count more.
IMaterial::Info ReadMaterialInfo(const Xml::Element& element) {
    IMaterial::Info info;
    for (const auto& [name, value] : element.GetAttributes()) info.emplace_back(StringUtil::ToNarrow(name), value);
    return info;
}

}
