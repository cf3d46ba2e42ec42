/*
 * Turns the flags of a blow into a short-lived row of two animations, one for its property and one
 * for dealt or taken. The hit handler sorts out which blows count, ShowProperty queues the row at
 * the front, Update ages the rows and DrawContent stacks them downwards.
 */
#include "gui/stageguimodule/hud/PropertyWindow.h"

#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"

#include <bit>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

static ScreenAnimationList Play(const std::wstring& table, int picture) {
    std::wstring files = L"ui2/Animations/DamageProperties/" + table;
    const SpriteInfo* sprite = FindOrDefault(GetUiTable<SpriteInfos>(files + L"Info.xml"), std::to_wstring(picture));
    if (!sprite) return {};
    ScreenAnimationList animation(files + L"Ani.xml", *sprite);
    animation.SetPlay(true);
    return animation;
}

PropertyWindow::PropertyWindow(StageGUIBase& gui) : Overlay(gui, L"PropertyWindow") {
    Hear(state.objects.hit, [this](const Hit& hit) {
        if (hit.hpChange >= 0 || hit.flags & (Hit::NoNumber | Hit::Miss)) return;
        // Blows against the watched player are tested first and count as taken, whoever struck
        // them.
        if (hit.target.serial == state.match.GetWatched()) ShowProperty(hit.flags, false);
        else if (hit.target.AsNpc() && state.objects.IsLocal(hit.attacker)) ShowProperty(hit.flags, true);
    });
}

void PropertyWindow::ShowProperty(uint32_t flags, bool dealt) {
    if (entries.size() == 3) entries.pop_back();
    // Bits 9 to 17 hold the properties, and the lowest set one picks the picture. Flags of 0x1400
    // shift down to 0xA, whose lowest set bit is 1, so picture 1 plays.
    if (uint32_t properties = flags >> 9 & 0x1FF)
        entries.push_front({Play(L"Property", std::countr_zero(properties)), Play(L"DamageType", !dealt)});
}

void PropertyWindow::Update(float seconds) {
    for (auto& [property, direction, time] : entries)
        property.Update(seconds), direction.Update(seconds), time.Update(seconds);
    std::erase_if(entries, [](const Entry& entry) { return entry.time.IsOver(); });
}

void PropertyWindow::DrawContent(Math::Vector2 corner) {
    for (auto& [property, direction, time] : entries) {
        property.SetOffset(corner + Math::Vector2{147, 25});
        property.Draw();
        direction.SetOffset(corner + Math::Vector2{10, 28});
        direction.Draw();
        // The corner is a copy, so the shift by 32 for the next row is gone at the next draw.
        corner.y += 32;
    }
}

}
