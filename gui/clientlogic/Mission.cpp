#include "gui/clientlogic/Mission.h"

#include "base/Saturate.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "net/protocol/Formulas.h"
#include "net/protocol/stage/Combat.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

Mission::Mission(StageState& state) : Feature(state) {
    Receive<FromServer::MissionClear>([this](const auto& m) { MissionClear(m.success, m.elapstime, m.fountsecret); });
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (this->state.objects.IsLocal(object.serial)) moneyAtStart = this->state.player.money;
    });
    Hear(state.objects.hit, [this](const Hit& hit) {
        const NpcData* npc = hit.target.AsNpc();
        if (npc && !npc->GetHp() && this->state.objects.IsLocal(hit.attacker)) ++statistics.kills;
    });
    Hear(state.player.gained, [this](const LocalPlayerData::Gain& gain) {
        statistics.exp = SaturatedSum(statistics.exp, gain.exp);
        statistics.pvpExp = SaturatedSum(statistics.pvpExp, gain.pvpExp);
    });
}

void Mission::BeginStage() {
    statistics = {};
    ended = success = campfire = false;
}

int Mission::GetRank() const {
    if (!success) return 10;
    return state.place.IsPvp() ? 3 : 1 + GetMissionRank(statistics.kills, state.player.lives, statistics.bestCombo);
}

bool Mission::HasNextStage() const { return state.place.location.Level + 1u < state.place.group->StageHashes.size(); }

void Mission::MissionClear(bool won, float seconds, int secrets) {
    if (state.link.IsWaiting(StageLink::Revive)) state.link.Answered();
    ended = true;
    success = won;
    statistics.seconds = seconds;
    statistics.secrets = secrets;
    statistics.money = int(std::max(state.player.money, moneyAtStart) - moneyAtStart);
    cleared(success);
}

void Mission::CloseResult() {
    if (!state.place.IsPvp()) {
        campfire = true;
        for (PlayerData& player : state.objects.All<PlayerData>()) {
            player.SetHpRatio(1);
            player.SetMpRatio(1);
            state.objects.playerChanged(player);
        }
        state.player.changed();
    }
    resultClosed(success);
}

}
