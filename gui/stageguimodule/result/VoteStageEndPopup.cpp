/*
 * Offers the ways on from a finished stage, once its result is closed. Some buttons run a command
 * or leave for the lobby, the others ask the party for a vote. Refresh decides which of them are
 * seen and usable, and runs again when a vote starts, moves or ends, or when an object leaves the
 * stage.
 */
#include "gui/stageguimodule/result/VoteStageEndPopup.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

VoteStageEndPopup::VoteStageEndPopup(StageGUIBase& gui)
    : StageDialog(gui, L"MirvoVoteStageEndPopup",
          {
              {L"/ShowSelectStageDlg.Button", On::Click, [&gui] { gui.ProcessCommand(L"SelectStage"); }},
              {L"/ShowSquareSelectDlg.Button", On::Click, [&gui] { gui.ProcessCommand(L"SelectSquare"); }},
              {L"/VoteNextStage.Button", On::Click,
                  [this] { state.party.RequestVoting(Propose(state.place.location.Level + 1)); }},
              {L"/VoteRestartStage.Button", On::Click, [this] { state.party.RequestVoting(Propose(0)); }},
              {L"/VoteRematch.Button", On::Click,
                  [this] { state.party.RequestVoting(Propose(state.place.location.Level)); }},
              {L"/VoteGoToPvpLobby.Button", On::Click, [&gui] { gui.listener.GoTo({Destination::PvpLobby}); }},
          }) {
    Hear(state.mission.resultClosed, [this](bool) { Show(); });
    Watch(state.objects.removed);
    Watch(state.party.voteStarted);
    Watch(state.party.voted);
    Watch(state.party.voteEnded);
}

// Clicks and the checks in Refresh both build their proposal here, so a button is enabled for the
// very vote it would request. Level 0 stands for the restart, the present level for a rematch and
// one more for the next stage.
Party::Proposal VoteStageEndPopup::Propose(int level) const {
    return {state.place.IsPvp() ? Party::Proposal::Rematch : Party::Proposal::MissionClear,
        {state.place.location.StageGroupHash, uint16_t(level)}};
}

void VoteStageEndPopup::Refresh() {
    // The group is read only outside stages between players.
    bool pvp = state.place.IsPvp(), sharesLives = !pvp && state.place.group->SharedLife;
    auto isFoe = [this](const PlayerData& player) { return player.team != state.player.team; };
    const int here = state.place.location.Level;
    // A rematch needs somebody of another team still present, which is why removed objects are
    // watched.
    const bool hasFoe = std::ranges::any_of(state.objects.All<PlayerData>(), isFoe);
    At(L"/VoteRematch.Button").SetEnabled(hasFoe && state.party.CanRequest(Propose(here)));
    At(L"/VoteNextStage.Button").SetEnabled(state.party.CanRequest(Propose(here + 1)));
    At(L"/VoteRestartStage.Button").SetEnabled(state.party.CanRequest(Propose(0)));
    At(L"/ShowSelectStageDlg.Button").SetEnabled(!state.doing.voting);
    for (auto button : {L"/ShowSelectStageDlg.Button", L"/ShowSquareSelectDlg.Button"}) At(button).SetVisible(!pvp);
    for (auto button : {L"/VoteRematch.Button", L"/VoteGoToPvpLobby.Button"}) At(button).SetVisible(pvp);
    // Both votes appear only where lives are shared; a restart also needs a failed mission.
    bool next = sharesLives && state.mission.HasNextStage();
    bool restart = sharesLives && !state.mission.success;
    At(L"/VoteNextStage.Button").SetVisible(next);
    At(L"/VoteRestartStage.Button").SetVisible(restart);
    constexpr float Top = 88, Step = 42;
    // Restart moves up when the next stage is not offered: 88 instead of 130.
    At(L"/VoteRestartStage.Button").SetPosition(16, next ? Top + Step : Top);
    // The height is 94 with neither button, 140 with one and 182 with both.
    GetRoot().SetSize(GetRoot().GetSize().x, 94 + (next || restart ? 4 : 0) + Step * float(next + restart));
}

}
