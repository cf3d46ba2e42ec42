/*
 * Holds one record whose Fields template lists the stored members for readers and writers alike.
 * It borrows Item and Jewel from NonPlayerInfo and State from ActionInfo, so a change to the
 * fields of those types changes the format of this record too.
 */
#pragma once

#include "Info/NonPlayerInfo.h"

namespace Kesk::Vorxen::Database::Info {

// A thing that stands in a stage and can be broken, such as a box.
struct MiscInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::MiscInfo";

    Info::Name Name;
    std::wstring DisplayName;
    float Radius = 0;
    uint32_t Hp = 0;
    bool BonusBox = false;
    std::vector<NonPlayerInfo::Item> Items;
    Math::Vector3 Scale;
    std::wstring AnimationPath, EffectCategory;
    Locator EffectPath;
    std::vector<NonPlayerInfo::Jewel> Jewels;
    std::vector<ActionInfo::State> States;
    std::wstring Description;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"DisplayName", DisplayName);
        f(L"Radius", Radius);
        f(L"Hp", Hp);
        f.Optional(L"BonusBox", BonusBox);
        f(L"Items", Items);
        f(L"Scale", Scale);
        f(L"AnimationPath", AnimationPath);
        f(L"EffectCategory", EffectCategory);
        f.Optional(L"EffectPath", EffectPath);
        f(L"Jewels", Jewels);
        // Optional here, while NonPlayerInfo passes its States as a plain field.
        f.Optional(L"States", States);
        f.Optional(L"Description", Description);
    }
};

}
