/*
 * Turns the program's wide strings into the library's and back, by way of UTF-8.
 */
#pragma once

#include "base/StringUtil.h"

#include <CEGUI/String.h>

namespace Kesk::Vorxen::MirvoCEGUI {

/* Without the cast the library would take each byte for a character. */
inline CEGUI::String ToCegui(std::wstring_view text) {
    return reinterpret_cast<const CEGUI::utf8*>(StringUtil::ToUtf8(text).c_str());
}

inline std::wstring CEGUIStringToWide(const CEGUI::String& text) { return StringUtil::FromUtf8(text.c_str()); }

}
