/*
 * Keeps a large gauge on the screen for each non-player whose display record asks for one. Objects
 * that appear and vanish create and remove gauges, stage events show or hide each kind, and Update
 * places them and feeds them the present health.
 */
#include "gui/stageguimodule/objects/SpecialGauge.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/ObjectTable.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

SpecialGauge::SpecialGauge(View parent, bool isBoss, const std::wstring& name, float value)
    : Dialog(isBoss ? L"MainBossGauge" : L"MainNpcGauge", {}, parent), isBoss(isBoss) {
    At(L"/Name").SetText(name);
    bar.Reset(value);
}

SpecialGauges::SpecialGauges(StageGUIBase& gui) : Feature(gui.state) {
    enum { BossGauge = 2, NpcGauge = 3, BossEvent = 10, NpcEvent = 11 };
    Hear(state.objects.added, [this, &gui](const ObjectData& object) {
        const NpcData* npc = object.AsNpc();
        auto* look = npc ? MirvoBase::DisplayDatabase::Instance().ObjectInfos.NonPlayerInfos.Find(npc->hash) : nullptr;
        // GaugeType 1 is left to ScreenObjects, which draws it over the head.
        if (look && (look->GaugeType == BossGauge || look->GaugeType == NpcGauge))
            gauges.try_emplace(npc->serial, gui.GetRoot(), look->GaugeType == BossGauge,
                Locale::LocalizeText(npc->info->DisplayName), npc->hpRatio);
    });
    Hear(state.objects.removed, [this](const ObjectData& object) { gauges.erase(object.serial); });
    Hear(gui.eventRaised, [this](const auto& event) {
        if (event.Type == BossEvent) bossesShown = event.DisplayType;
        if (event.Type == NpcEvent) othersShown = event.DisplayType;
    });
}

// Several of a kind stand below each other.
void SpecialGauges::Update(float seconds) {
    // Index 1 is for bosses, 0 for the others. Two boss gauges 40 high with their home at 10 stand
    // at 10 and 50.
    float taken[2] = {};
    for (auto& [serial, gauge] : gauges) {
        View window = gauge.GetRoot();
        window.SetVisible(gauge.isBoss ? bossesShown : othersShown);
        window.SetPosition(window.GetPosition().x, gauge.home.y + taken[gauge.isBoss]);
        taken[gauge.isBoss] += window.GetSize().y;
        // If the non-player can't be found, the bar keeps its last value and still runs on.
        if (const NpcData* npc = state.objects.FindNpc(serial)) gauge.bar.Set(npc->hpRatio);
        gauge.bar.Update(seconds);
    }
}

}
