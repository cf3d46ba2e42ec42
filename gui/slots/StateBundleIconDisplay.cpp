#include "gui/slots/StateBundleIconDisplay.h"

#include "displaydata/DisplayDatabase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Bundle = GUI::CharacterData::Bundle;

StateBundleIconDisplay::Icon& StateBundleIconDisplay::Provide(size_t index) {
    constexpr float Gap = 2;
    if (index < icons.size()) return icons[index];
    View picture = parent.Add(L"Image/Picture"), shadow = picture.Add(L"Image/Picture");
    picture.SetPosition(float(index) * (iconSize + Gap), 0);
    picture.SetSize(iconSize, iconSize);
    shadow.SetProperty(L"Area", L"{{0.1,0},{0.1,0},{0.9,0},{0.9,0}}");
    return icons.emplace_back(picture, shadow);
}

void StateBundleIconDisplay::Show(const GUI::CharacterData* character) {
    constexpr int Unseen = 4, ShadowSteps = 16;
    std::vector<Bundle> bundles;
    if (character)
        for (const auto& [hash, bundle] : character->stateBundles) bundles.push_back(bundle);
    std::ranges::stable_sort(bundles, std::greater(), &Bundle::elapsed);

    count = 0;
    for (auto [info, elapsed] : bundles) {
        auto* look = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StateBundles.Find(info->name.hash);
        float spent = info->duration > 0 ? elapsed / info->duration : 0;
        if (!look || info->sort == Unseen || spent >= 1 || (only && look->InfluenceType != *only)) continue;
        if (takes && !takes(*info)) continue;
        auto& [picture, shadow] = Provide(count++);
        int step = int(spent * ShadowSteps);
        picture.SetImage(look->IconName);
        shadow.SetImage(step ? Format(L"Mirvo/cooling-%02d", step) : L"");
    }
    for (size_t i = 0; i < icons.size(); ++i) icons[i].picture.SetVisible(i < count);
}

}
