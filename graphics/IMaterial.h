#pragma once

#include "graphics/implementation/MaterialParameters.h"

#include <utility>

namespace Kesk::Graphics {

struct PassInfo;

// An effect with values for its parameters. A group holds several under names; one of them is current and draws, while
// values go to all.
class IMaterial : public Resource::CachedResource {
public:
    // What a material is made from: the attributes of its element in a material file.
    using Info = std::vector<std::pair<std::string, std::wstring>>;

    virtual bool HasParameter(const std::string& name) const = 0;

    // For the setters; stays valid as long as the material. The effect must have the parameter.
    virtual int GetParameterID(const std::string& name) = 0;
    virtual void SetTexture(int id, const com_ptr<ITexture>& texture) = 0;
    virtual void SetValue(int id, const void* value, size_t size) = 0;
    template <class T> void Set(int id, const T& value) { SetValue(id, &value, sizeof value); }

    // Copies at most so many bytes of a parameter's value; false when it has none.
    virtual bool GetValue(const std::string& name, void* value, size_t size) const = 0;

    template <class T> T Get(const std::string& name, T otherwise = {}) const {
        GetValue(name, &otherwise, sizeof otherwise);
        return otherwise;
    }

    // The texture that a parameter has, or null.
    virtual ITexture* GetTexture(const std::string& name) const = 0;

    virtual const std::vector<PassInfo>& GetPassInfos() const = 0;

    // Marks one of the pass infos; draws take them all the same.
    virtual void SetActivePass(uint32_t ordinal) = 0;
    virtual bool TestFrustumMask(uint32_t mask) const = 0;

    // The group's material of this name, else the current one; a single material gives itself.
    virtual com_ptr<IMaterial> GetMaterial(const std::wstring& name = {}) = 0;
    virtual void SetCurrentMaterial(const std::wstring& name) = 0; // unused by the game
    virtual bool IsGroup() const = 0;                              // unused by the game
};

}
