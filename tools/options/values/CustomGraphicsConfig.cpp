/*
 * Keeps the values of the graphics options in two stores, the defaults and the player's own, and
 * fits them to the adapter. Load prepares the adapter, fills the stores and then lets
 * ApplyCurrentAdapter limit each option. The stores are empty before Load, so it has to run before
 * values are asked for.
 */
#include "tools/options/values/CustomGraphicsConfig.h"

#include "base/fileio/FileIO.h"
#include "graphics/Adapter.h"

namespace Kesk::Options {

using StringUtil::ToInt;

static const std::wstring Prefix = L"General.Custom.";

IDynamicOptionSource::State CustomGraphicsConfig::GetState(const std::wstring& key) const {
    // The defaults decide whether a key is known at all.
    return !defaults.Exists(Prefix + key) ? Unknown : user.Exists(Prefix + key) ? User : Default;
}

std::wstring CustomGraphicsConfig::GetValue(const std::wstring& key, bool fromDefault) const {
    return (fromDefault ? defaults : user).GetValue(Prefix + key);
}

// Stores the value as it comes; only Load fits values to the adapter.
void CustomGraphicsConfig::SetValue(const std::wstring& key, const std::wstring& value, bool) {
    user.SetValue(Prefix + key, value);
}

void CustomGraphicsConfig::Load() {
    Graphics::Adapter& card = Graphics::Config2::Instance().GetAdapter(adapter);
    card.ApplyProfile(profile);
    card.Validate();
    // Other profiles leave the file unread, so their values come from the adapter.
    if (profile == 0) {
        defaults.Load(file);
        user.LoadOwn(file);
    }
    ApplyCurrentAdapter();
}

// What the player's file doesn't say is the adapter's value.
void CustomGraphicsConfig::ApplyCurrentAdapter() {
    Log(Level::Trace, L"Apply Current Adapter : Adapter=%d, Profile=%d", adapter, profile);
    const Graphics::Adapter& card = Graphics::Config2::Instance().GetAdapter(adapter);
    for (DynamicOptionInfo::Option& option : description.Options) {
        const std::wstring key = Prefix + option.Key;
        // A property that the adapter lacks gives -1, which makes deviceMax 0 and so the fitted
        // value 0.
        int raw = user.Exists(key) ? ToInt(user.GetValue(key)) : card.GetPropertyOr(option.Key, -1);
        int deviceMax = raw == -1 ? 0 : card.GetDeviceProperty(option.Key), configMax = option.MaxValue;
        if (option.Type == option.List) {
            // With items 0 to 3 and a deviceMax of 2, item 3 goes and configMax becomes 2.
            std::erase_if(option.ItemList, [&](const auto& item) { return ToInt(item.Value) > deviceMax; });
            configMax = 0;
            for (const auto& item : option.ItemList) configMax = std::max(configMax, ToInt(item.Value));
        }
        option.MaxValue = std::min(configMax, deviceMax);
        // A slider up to 10 on a device that allows 8 turns a raw 12 into 8.
        int fit = std::min(std::max(raw, 0), option.MaxValue);
        user.SetValue(key, std::to_wstring(fit));
        if (!defaults.Exists(key)) defaults.SetValue(key, std::to_wstring(fit));
        Log(Level::Trace, L"  Raw=%d\tFitValue=%d\tConfigMax=%d\t DeviceMax=%d\t Min=%d\t%s ", raw, fit, configMax,
            deviceMax, option.MinValue, option.Key);
    }
}

}
