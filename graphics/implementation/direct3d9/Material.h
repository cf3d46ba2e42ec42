/*
 * Offers two forms of IMaterial behind one interface. The single form pairs an effect with its own
 * parameter values: questions about passes and the frustum mask go to the effect, while values set
 * by ID land in the parameters. The group holds several named materials and lets the current one
 * answer for values, passes and the mask. Its parameter IDs are its own and lead through a table
 * to the IDs of its materials, so an ID from one form or object means nothing to another.
 */
#pragma once

#include "graphics/IMaterial.h"
#include "graphics/implementation/direct3d9/Effect.h"

namespace Kesk::Xml {
class Element;
}

namespace Kesk::Graphics {

class Device;
class TextureCache;

class Material : public IMaterial {
public:
    Material(Device& device, TextureCache& textures, const Info& info);

    bool HasParameter(const std::string& name) const override { return effect->HasParameter(name); }
    int GetParameterID(const std::string& name) override;
    void SetTexture(int id, const com_ptr<ITexture>& texture) override { parameters.SetTexture(id, texture); }
    void SetValue(int id, const void* value, size_t size) override { parameters.SetValue(id, value, size); }
    bool GetValue(const std::string& name, void* value, size_t size) const override;
    ITexture* GetTexture(const std::string& name) const override;
    const std::vector<PassInfo>& GetPassInfos() const override { return effect->GetPassInfos(); }
    void SetActivePass(uint32_t ordinal) override;
    // True when the two masks share at least one bit: an effect mask of 6 passes for 4 but not for
    // 1, and a mask of 0 never passes.
    bool TestFrustumMask(uint32_t mask) const override { return effect->GetFrustumMask() & mask; }
    // The name is ignored, so callers can pick a material by name without asking IsGroup first.
    com_ptr<IMaterial> GetMaterial(const std::wstring&) override { return this; }
    void SetCurrentMaterial(const std::wstring&) override {}
    bool IsGroup() const override { return false; }

    Effect& GetEffect() const { return *effect; }
    const MaterialParameters& GetParameters() const { return parameters; }

private:
    void SetFromString(TextureCache& textures, const std::string& name, const std::wstring& text);

    com_ptr<Effect> effect;
    MaterialParameters parameters;
    uint32_t activePass = 0;
};

class MaterialGroup : public IMaterial {
public:
    // The info's "shader" names the file and the group.
    MaterialGroup(Device& device, TextureCache& textures, const Info& info);

    bool HasParameter(const std::string& name) const override;
    int GetParameterID(const std::string& name) override;
    void SetTexture(int id, const com_ptr<ITexture>& texture) override;
    void SetValue(int id, const void* value, size_t size) override;
    // This and the forwards below depend on the last SetCurrentMaterial, and current must not be
    // null when they run.
    bool GetValue(const std::string& name, void* value, size_t size) const override {
        return current->GetValue(name, value, size);
    }
    ITexture* GetTexture(const std::string& name) const override { return current->GetTexture(name); }
    const std::vector<PassInfo>& GetPassInfos() const override { return current->GetPassInfos(); }
    void SetActivePass(uint32_t ordinal) override { current->SetActivePass(ordinal); }
    bool TestFrustumMask(uint32_t mask) const override { return current->TestFrustumMask(mask); }
    com_ptr<IMaterial> GetMaterial(const std::wstring& name) override;
    void SetCurrentMaterial(const std::wstring& name) override { current = GetMaterial(name); }
    bool IsGroup() const override { return true; }

private:
    template <class F> void ForEachWith(int id, F f);

    std::vector<std::pair<std::wstring, com_ptr<IMaterial>>> materials;
    com_ptr<IMaterial> current;
    // From a parameter's name to the group's ID, which is also where its run in materialIDs
    // starts. With three materials, ID 3 covers entries 3 to 5.
    std::map<std::string, int> ids;
    std::vector<int> materialIDs; // from a group's ID on, one for each material; -1 where it lacks the parameter
};

// A material, or a group when its "shader" names one.
com_ptr<IMaterial> CreateMaterial(Device& device, TextureCache& textures, const IMaterial::Info& info);

// The attributes of an element in a material file.
IMaterial::Info ReadMaterialInfo(const Xml::Element& element);

}
