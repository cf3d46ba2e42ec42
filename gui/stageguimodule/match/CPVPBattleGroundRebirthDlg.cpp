/*
 * Counts down in a dialog after the local player dies where the group's ghost rule is
 * AfterLongCount. Death opens it at 9, Update takes one step a second, and revival, the mission's
 * cleared signal or the end of the count hides it.
 */
#include "gui/stageguimodule/match/CPVPBattleGroundRebirthDlg.h"

#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CPVPBattleGroundRebirthDlg::CPVPBattleGroundRebirthDlg(StageGUIBase& gui)
    : StageDialog(gui, L"PvpBattleGroundRevivalMessage") {
    Hear(state.objects.died, [this](const PlayerData& player, uint32_t) {
        const Database::Info::StageGroup& group = *state.place.group;
        if (!state.objects.IsLocal(player.serial) || group.GhostRule != group.AfterLongCount) return;
        state.notices.Info(
            SystemChatText(player.lives ? L"Stage_PvpDead_ReSponeMessage" : L"Stage_PvpDead_HaveNotLife"));
        // The chat line appears either way, but without lives left there is nothing to count
        // towards.
        if (player.lives) Open();
    });
    Hear(state.objects.revived, [this](const PlayerData& player) {
        if (state.objects.IsLocal(player.serial)) Hide();
    });
    Hear(state.mission.cleared, [this](bool) { Hide(); });
}

void CPVPBattleGroundRebirthDlg::Open() {
    // A dialog that is already open keeps its count.
    if (IsVisible() || state.mission.ended) return;
    state.notices.sound(L"CoinRebirthWindow");
    Show();
    Count(9);
}

void CPVPBattleGroundRebirthDlg::Count(int to) {
    number = to;
    elapsed = 0;
    state.notices.sound(L"CoinRebirthCountDown");
    // For 9 the path ends in Count_9/Count_09.swf.
    auto file = Format(L"Flash/Stage/PVPBattleGroundWaitRebirthCountdown/Count_%d/Count_0%d.swf", number, number);
    if (!movie.LoadFile(0, file, {}, At(L"/Flash"))) return;
    movie.SetVariable(0, L"CoinRebirthCountdown", L"1");
    movie.PlayPassively();
}

void CPVPBattleGroundRebirthDlg::Update(float seconds) {
    // The 0 also stays for a second before Hide, so the whole count lasts about ten.
    if (!IsVisible() || (elapsed += seconds) < 1) return;
    if (number) Count(number - 1);
    else Hide();
}

void CPVPBattleGroundRebirthDlg::Hide() {
    StageDialog::Hide();
    movie.Clear();
}

}
