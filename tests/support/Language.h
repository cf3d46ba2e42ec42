#pragma once

#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Tests {

// That of all texts which are looked up from now on.
inline void SetLanguage(const std::wstring& language) {
    Config::ConfigInstance().Set(L"Locale", L"Language", language);
    Locale::LocaleInstance() = {};
}

}
