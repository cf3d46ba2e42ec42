#pragma once

#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Options {

struct FontData {
    static constexpr auto TypeName = L"FontData";
    std::wstring FontName, Size; // keys of the configuration's section "Locale"
    bool Bold = true;

    void Fields(auto& f) {
        f(L"FontName", FontName);
        f(L"Size", Size);
        f(L"Bold", Bold);
    }

    std::wstring GetFace() const {
        std::wstring usual = Locale::LocalizeText(L"$Options.DefaultFontName$");
        if (usual.starts_with(L'$')) usual = L"NanumBarunGothic"; // for the box that says which files are missing
        return Setting(L"Locale", FontName, Setting(L"Locale", L"defaultFont", usual));
    }

    int GetHeight() const { return Setting(L"Locale", Size, Setting(L"Locale", L"defaultFontSize", 10)); }
};

}
