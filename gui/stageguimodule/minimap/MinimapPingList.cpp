/*
 * Holds the pings of the minimap from Add until they are removed or run out. Kinds from SoleMark
 * up get a still sprite and the others an animation, so a ping fills just one of the two, though
 * Render goes through both.
 */
#include "gui/stageguimodule/minimap/MinimapPingList.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void MinimapPingList::Add(uint32_t serial, Type type, Math::Vector2 point) {
    // Only one SoleMark exists at a time, whatever serial the earlier one had.
    if (type == SoleMark) std::erase_if(pings, [](const Ping& ping) { return ping.type == SoleMark; });
    Ping added{serial, type, point};
    // All kinds from SoleMark up count as the same here, so one serial cannot have both a Mark and
    // a SoleMark.
    auto same = std::ranges::find_if(pings, [&](const Ping& ping) {
        return ping.serial == serial && (ping.type == type || std::min(ping.type, type) >= SoleMark);
    });
    if (!added.IsAnonymous() && same != pings.end()) {
        if (type == SoleMark) same->type = SoleMark; // and stays where it is
        return;
    }

    if (type >= SoleMark) {
        auto* picture =
            FindOrDefault(GetUiTable<SpriteInfos>(L"ui2/Stage/Ping/PingInfo.xml"), type == Mark ? L"Ping2" : L"Ping1");
        if (picture) added.sprite = SpriteGroup(*picture);
    } else if (auto* file =
                   Find(GetUiTable<StringIndexTable>(L"ui2/Stage/Ping/PingAnimationFileTable.xml"), int32_t(type))) {
        added.animation = ScreenAnimationList(file->WString);
        added.animation.SetPlay(true);
    }
    pings.push_back(std::move(added));
}

// Takes away only the first kind found in this order: a serial with a Timed ping and a Mark needs
// two calls. Anonymous pings are skipped and go by their time.
void MinimapPingList::Remove(uint32_t serial) {
    for (Type type : {Timed, Standing, InPixels, SoleMark, Mark})
        if (std::erase_if(pings,
                [&](const Ping& ping) { return ping.serial == serial && ping.type == type && !ping.IsAnonymous(); }))
            return;
}

void MinimapPingList::Update(float seconds) {
    for (Ping& ping : pings) ping.animation.Update(seconds), ping.elapsed += seconds;
    // Only these two kinds run out, after ten seconds; the rest wait for Remove or a new SoleMark.
    std::erase_if(
        pings, [](const Ping& ping) { return (ping.type == Timed || ping.type == InPixels) && ping.elapsed > 10; });
}

void MinimapPingList::Render(Math::Vector2 corner) {
    for (Ping& ping : pings) {
        ping.animation.SetOffset(corner + ping.point);
        ping.animation.Draw();
    }
    // A second pass, so that the sprites lie over all animations.
    for (Ping& ping : pings) {
        ping.sprite.GetQuad(0).position = corner + ping.point;
        ping.sprite.Draw();
    }
}

}
