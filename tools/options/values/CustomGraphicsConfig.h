/*
 * Declares the option source for custom graphics values. Reads can go to the defaults or to the
 * player's store, while SetValue and Save touch only the latter.
 */
#pragma once

#include "tools/options/values/DynamicOptionInfo.h"
#include "tools/options/values/IDynamicOptionSource.h"
#include "tools/options/values/XmlHandler.h"

namespace Kesk::Options {

// The values of the custom quality profile. Load narrows the description to what the adapter can do.
class CustomGraphicsConfig : public IDynamicOptionSource {
public:
    CustomGraphicsConfig(std::wstring file, DynamicOptionInfo& description, int adapter, int profile)
        : file(std::move(file)), description(description), adapter(adapter), profile(profile) {}

    State GetState(const std::wstring& key) const override;
    std::wstring GetValue(const std::wstring& key, bool fromDefault) const override;
    void SetValue(const std::wstring& key, const std::wstring& value, bool force) override;
    void Save() override { user.Save(file, L"kesk"); }
    void Load() override;

private:
    void ApplyCurrentAdapter();

    XmlHandler defaults{XmlHandler::AsWritten}, user{XmlHandler::AsWritten};
    const std::wstring file;
    // Belongs to the caller and must outlive this object. Load removes list items and lowers
    // maxima in it directly.
    DynamicOptionInfo& description;
    // Both are fixed for the object's life, and Load reads the file only for profile 0.
    const int adapter, profile;
};

}
