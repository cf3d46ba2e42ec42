/*
 * Lays out a character's states as a row of icons. Every call of Show collects and sorts the
 * states anew, filters them and writes the rest into icons that Provide makes on demand and that
 * are reused afterwards.
 */
#include "gui/slots/StateBundleIconDisplay.h"

#include "displaydata/DisplayDatabase.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Bundle = GUI::CharacterData::Bundle;

// Appends at most one icon, so indexes must be asked for in order, without gaps.
StateBundleIconDisplay::Icon& StateBundleIconDisplay::Provide(size_t index) {
    constexpr float Gap = 2;
    if (index < icons.size()) return icons[index];
    View picture = parent.Add(L"Image/Picture");
    picture.SetPosition(float(index) * (iconSize + Gap), 0);
    picture.SetSize(iconSize, iconSize);
    picture.SetProperty(L"MousePassThroughEnabled", L"false"); // for its tooltip
    View time = picture.Add(L"Template/OutlinedText");
    time.SetProperty(L"Area", L"{{0,0},{0,0},{1,1},{1,2}}");
    time.SetProperty(L"Font", iconSize < 24 ? L"Number9Font" : L"Number10Font");
    time.SetProperty(L"HorzFormatting", L"RightAligned");
    time.SetProperty(L"VertFormatting", L"BottomAligned");
    return icons.emplace_back(picture, time);
}

void StateBundleIconDisplay::Show(const GUI::CharacterData* character) {
    constexpr int Unseen = 4;
    std::vector<Bundle> bundles;
    if (character)
        for (const auto& [hash, bundle] : character->stateBundles) bundles.push_back(bundle);
    std::ranges::stable_sort(bundles, std::greater(), &Bundle::elapsed);

    count = 0;
    for (auto [info, elapsed] : bundles) {
        auto* look = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StateBundles.Find(info->name.hash);
        // A duration of 0 or less never runs out and shows no time.
        bool isOver = info->duration > 0 && elapsed >= info->duration;
        if (!look || info->sort == Unseen || isOver || (only && look->InfluenceType != *only)) continue;
        if (takes && !takes(*info)) continue;
        // Counted only after all the filters, so what is left out leaves no hole in the row.
        auto& [picture, time, shown] = Provide(count++);
        // Picture and tooltip are set only when another state moves into this place.
        if (std::exchange(shown, info->name.hash) != info->name.hash) {
            picture.SetImage(look->IconName);
            picture.SetTooltip(Locale::LocalizeText(L"$State." + info->name.text + L"$"));
        }
        // With a duration of 130 and 5 elapsed, 125.1 is left, which is shown as 2 minutes.
        float left = info->duration - elapsed + 0.1f;
        time.SetText(info->duration > 0 ? std::to_wstring(int(left > 60 ? left / 60 : left)) : L"");
    }
    for (size_t i = 0; i < icons.size(); ++i) icons[i].picture.SetVisible(i < count);
}

}
