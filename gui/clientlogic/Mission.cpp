/*
 * Keeps the statistics of a stage and steers its end. Messages and signals heard in the
 * constructor feed kills, combo, experience and money, while Update runs down the combo and the
 * frames before the result. MissionClear fixes the outcome, `resultDue` follows from Update, and
 * CloseResult turns a mission into its campfire. BeginStage resets all of this for the next stage.
 */
#include "gui/clientlogic/Mission.h"

#include "base/Saturate.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "net/protocol/Formulas.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Objects.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

Mission::Mission(StageState& stage) : Feature(stage) {
    Receive<FromServer::MissionClear>([this](const auto& m) { MissionClear(m.success, m.elapstime, m.fountsecret); });
    Hear(state.objects.added, [this](const ObjectData& object) {
        // A local player created again under a new serial is announced again; the first amount
        // stays, so earlier gains still count.
        if (state.objects.IsLocal(object.serial) && !moneyAtStart) moneyAtStart = state.player.money;
        if (object.AsNpc()) opponents.insert(object.serial);
    });
    // A non-player counts once, also when it is gone already.
    Receive<FromServer::ChangeStatus>([this](const auto& m) {
        if (m.hp <= 0 && state.objects.IsLocal(m.bywhom) && opponents.erase(m.objectserial)) ++statistics.kills;
    });
    Hear(state.objects.hit, [this](const Hit& hit) {
        if (!state.match.IsWatchedBlow(hit)) return;
        combo = {combo.count + 1, 3};
        statistics.bestCombo = std::max(statistics.bestCombo, combo.count);
    });
    Hear(state.player.changed, [this] {
        // The amounts are unsigned, so the maximum is taken first: from 500 down to 300 gives 0,
        // not a wrapped number.
        if (moneyAtStart && !campfire)
            statistics.money = int(std::max(state.player.money, *moneyAtStart) - *moneyAtStart);
    });
    Hear(state.player.gained, [this](const LocalPlayerData::Gain& gain) {
        statistics.exp = SaturatedSum(statistics.exp, gain.exp);
        statistics.pvpExp = SaturatedSum(statistics.pvpExp, gain.pvpExp);
    });
}

void Mission::BeginStage() {
    statistics = {};
    combo = {};
    moneyAtStart.reset();
    opponents.clear();
    ended = success = campfire = false;
    framesToResult = 0;
}

void Mission::Update(float seconds) {
    // `left` runs on below 0, which tells how long ago the series ended.
    if ((combo.left -= seconds) <= 0) combo.count = 0;
    if (framesToResult && !--framesToResult) resultDue();
}

int Mission::GetRank() const {
    if (!success) return 10;
    return state.place.IsPvp() ? 3 : 1 + GetMissionRank(statistics.kills, state.player.lives, statistics.bestCombo);
}

bool Mission::HasNextStage() const {
    const StageLocation& here = state.place.location;
    // Levels count from 0: in a group of 3 stages, Level 2 is the last, as 3 < 3 fails.
    return here.Level + 1u < state.place.group->StageHashes.size() &&
           state.player.GetLicenseLevel(here.StageGroupHash) > here.Level;
}

void Mission::MissionClear(bool won, float seconds, int secrets) {
    if (state.link.IsWaiting(StageLink::Revive)) state.link.Answered();
    // A repeated message with the same outcome is dropped; a different outcome replaces the first
    // and starts the frames again.
    if (std::exchange(ended, true) && success == won) return;
    success = won;
    statistics.seconds = seconds;
    statistics.secrets = secrets;
    framesToResult = 6;
    cleared(success);
}

void Mission::CloseResult() {
    if (!state.place.IsPvp()) {
        // Set before `changed` fires, or the listener above would still update the money.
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
