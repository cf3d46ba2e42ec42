#pragma once

#include "base/StringUtil.h"

#include <map>
#include <type_traits>

namespace Kesk::Config {

// Values by section and key, whose case doesn't matter.
class Store {
public:
    // Adds an XML file of the working directory; its values take the place of earlier ones. Below a root of any name,
    // sections hold <width value="1024"/> or have attributes: <graphics width="1024"/>.
    void Load(const std::wstring& path);

    bool Exists(std::wstring_view section, std::wstring_view key) const { return Find(section, key); }

    // The value's text, or null.
    const std::wstring* Find(std::wstring_view section, std::wstring_view key) const;

    // In memory only.
    void Set(std::wstring_view section, std::wstring_view key, std::wstring value);

private:
    std::map<std::wstring, std::wstring> values;
};

Store& ConfigInstance();

}

namespace Kesk {

// A configured value, read as the type of the default that holds without it. Numbers are read leniently.
template <class T> auto Setting(std::wstring_view section, std::wstring_view key, T otherwise) {
    const std::wstring* text = Config::ConfigInstance().Find(section, key);
    if constexpr (std::is_convertible_v<T, std::wstring>) return text ? *text : std::wstring(otherwise);
    else if (!text) return otherwise;
    else if constexpr (std::is_same_v<T, bool>) return *text != L"0" && StringUtil::ToBool(*text);
    else if constexpr (std::is_floating_point_v<T>) return T(StringUtil::ToFloat(*text));
    else if constexpr (std::is_unsigned_v<T>) return T(StringUtil::ToUInt(*text));
    else return T(StringUtil::ToInt(*text));
}

}
