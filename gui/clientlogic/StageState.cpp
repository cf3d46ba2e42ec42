/*
 * Builds the parts of the client's stage state, moves them to a new stage and passes the time on
 * to them. The features live in `list`, and the references beside it are only names for them.
 */
#include "gui/clientlogic/StageState.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/ChatRules.h"
#include "gui/clientlogic/EarlyMessages.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/QuickSlots.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/clientlogic/item/Bank.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/clientlogic/item/TradeState.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Members are built in the order of their declaration, not of this list. `link` and `list` must
// stay declared before the references, since each Add puts a feature into `list` and hands it this
// half-built state.
StageState::StageState(Net::ServerClient& server, Session& session)
    : session(session), link(server), early(list.Add<EarlyMessages>(*this)), player(list.Add<LocalPlayerData>(*this)),
      objects(list.Add<ObjectTable>(*this)), inventory(list.Add<Inventory>(*this)), bank(list.Add<Bank>(*this)),
      skills(list.Add<SkillBook>(*this)), quickSlots(list.Add<QuickSlots>(*this)), quests(list.Add<QuestSystem>(*this)),
      chat(list.Add<ChatRules>(*this)), party(list.Add<Party>(*this)), shop(list.Add<Shop>(*this)),
      trade(list.Add<TradeState>(*this)), store(list.Add<PlayerStore>(*this)), mission(list.Add<Mission>(*this)),
      match(list.Add<Match>(*this)) {}

bool StageState::BeginStage(const std::wstring& characterName, const StageLocation& location) {
    const auto& groups = Database::DatabaseInstance().stageGroupManager;
    const auto* stage = groups.FindStage(location);
    if (!stage) return false;
    // The right side is read before the assignment, so the spectator flag is carried over from the
    // old place.
    place = {location, groups.Retrieve(location.StageGroupHash), stage, place.spectator};
    doing = {};
    player.name = characterName;
    // The link goes first: it empties its queue, and would otherwise drop what a feature asks for
    // as the stage begins.
    link.BeginStage();
    list.BeginStage();
    return true;
}

void StageState::Update(float seconds) {
    // Time-outs and queued steps are dealt with before the features take their turn.
    link.Update(seconds);
    list.Update(seconds);
}

}
