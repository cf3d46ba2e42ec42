#pragma once

#include "base/StringUtil.h"

namespace Kesk::Xml {

// A text in UTF-8 as the value of an attribute.
inline std::string Escape(std::string_view value) {
    std::string text;
    for (char c : value)
        if (c == '&') text += "&amp;";
        else if (c == '<') text += "&lt;";
        else if (c == '"') text += "&quot;";
        else if (c == '\t' || c == '\n' || c == '\r') text += Format("&#%d;", int(c));
        else text += uint8_t(c) < ' ' ? '?' : c; // XML has no other control characters
    for (std::string_view banned : {"\uFFFE", "\uFFFF"})
        for (size_t at; (at = text.find(banned)) != text.npos;) text.replace(at, banned.size(), "\uFFFD");
    return text;
}

}
