/*
 * Sends the player to a stage. A party room is tried first and takes its members along. Failing
 * that, the listener is told to go there, or the party is asked to vote.
 */
#include "gui/squareguimodule/Departure.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/Party.h"
#include "gui/core/Community.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A vote is requested only if the target group has the same Capacity as the present one; otherwise
// a notice appears. The present place must have a group.
static void AskParty(StageState& state, const Party::Proposal& proposal) {
    const uint32_t hash = proposal.targetStage.StageGroupHash;
    const auto* group = Database::DatabaseInstance().stageGroupManager.Retrieve(hash);
    if (!group) Log(Level::Data, L"can not found stage group %d", hash);
    else if (group->Capacity == state.place.group->Capacity) state.party.RequestVoting(proposal);
    else state.notices.Box(L"Party_Vote_Faield_DifferentStageCapacity");
}

static void SendRequestCreateRoom(StageGUIBase& gui, const StageLocation& stage, const std::wstring& password) {
    // While a vote is running the request is dropped without notice.
    if (gui.state.doing.voting) return;
    if (gui.state.party.members.empty()) gui.listener.GoTo({Destination::NewStage, password, stage});
    else AskParty(gui.state, {Party::Proposal::CreateStage, stage, password});
}

// True when there is a party room, which then takes its members there.
static bool SendGameStart(const StageLocation& stage) { return GetParty().SendGameStart(stage); }

void QuickJoinStage(StageGUIBase& gui, const StageLocation& stage) {
    if (SendGameStart(stage)) return;
    if (gui.state.place.IsSquare()) gui.listener.GoTo({Destination::Stage, {}, stage});
    else SendRequestCreateRoom(gui, stage, {});
}

// Outside a square this proposes a change of stage even when the party has no members, where
// QuickJoinStage would go to a new stage directly.
void ChangeStage(StageGUIBase& gui, const StageLocation& stage) {
    if (SendGameStart(stage)) return;
    if (gui.state.place.IsSquare()) gui.listener.GoTo({Destination::Stage, {}, stage});
    else if (!gui.state.doing.voting) AskParty(gui.state, {Party::Proposal::ChangeStage, stage});
}

// Doesn't ask whether the place is a square. If a party room takes over, the password is not used.
void CreatePrivateStage(StageGUIBase& gui, const StageLocation& stage, const std::wstring& password) {
    if (!SendGameStart(stage)) SendRequestCreateRoom(gui, stage, password);
}

}
