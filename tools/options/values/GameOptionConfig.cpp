/*
 * Lays the player's values over the defaults, key by key. The defaults decide which keys exist:
 * GetState calls a key Unknown that only the player's file has, and SetValue throws for it.
 */
#include "tools/options/values/GameOptionConfig.h"

#include "base/Exception.h"

namespace Kesk::Options {

IDynamicOptionSource::State GameOptionConfig::GetState(const std::wstring& key) const {
    return !defaults.Exists(key) ? Unknown : user.Exists(key) ? User : Default;
}

std::wstring GameOptionConfig::GetValue(const std::wstring& key, bool fromDefault) const {
    bool isUsers = !fromDefault && user.Exists(key);
    const std::wstring& value = (isUsers ? user : defaults).GetValue(key);
    Log(Level::Trace, L"[%s=%s]\tGet from %s. ", key, value, isUsers ? L"UserFile" : L"DefaultFile");
    return value;
}

void GameOptionConfig::SetValue(const std::wstring& key, const std::wstring& value, bool force) {
    if (!defaults.Exists(key)) throw Fail(L"Could Not Find Key(%s).", key);
    // The comparison is of text, so "1" and "1.0" count as different. Setting a value back to its
    // default deletes the player's entry, and GetValue then follows the defaults again.
    if (force || value != defaults.GetValue(key)) {
        user.SetValue(key, value);
        Log(Level::Trace, L"(%s=%s)\tSet by User. ", key, value);
    } else if (user.Exists(key)) {
        user.DeleteParameter(key);
        Log(Level::Trace, L"(%s=%s)\tRemoved from UserData Because it's same as default. ", key, value);
    } else Log(Level::Trace, L"(%s=%s)\tIgnored Because it's same as default. ", key, value);
}

}
