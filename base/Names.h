#pragma once

#include "base/StringUtil.h"

// Players are known by their names whatever the capitals.
namespace Kesk::StringUtil {

// std::ranges::find_if(friends, IsNamed(name), &Friend::name)
inline auto IsNamed(std::wstring_view wanted) {
    return [wanted](std::wstring_view name) { return EqualNoCase(name, wanted); };
}

struct NameOrder { // for maps and sets of them
    bool operator()(const std::wstring& a, const std::wstring& b) const { return ToLower(a) < ToLower(b); }
};

}
