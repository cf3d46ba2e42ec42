/*
 * Turns requests given as text, ids or numbers into commands for the windows, changes of the stage
 * state or messages to the server. The functions keep no state of their own and work on the frame,
 * state or link they are handed.
 */
#include "gui/stageguimodule/all/StageScript.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/core/Community.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Party.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Does nothing outside a town square, and there only logs when the player has no party.
static void SendLeave(const Place& place) {
    if (place.GetGameType() != Constants::TownSquare) return;
    auto& party = GetParty();
    if (party.IsJoined()) party.LeaveParty();
    else Log(Level::Trace, L"파티가 없습니다.");
}

// OpenShop accepts 0 to 8: "3" becomes "OpenShopArea 3", while "9" is dropped without a message,
// as is an unknown command.
void ProcessServerText(StageGUIBase& gui, const std::wstring& command, const std::wstring& argument) {
    if (command == L"Rebirth" || command == L"CoinRebirth" || command == L"ShowFrameForSecond")
        gui.ProcessCommand(command);
    else if (command == L"MissionClear") gui.state.mission.MissionClear(true, 0, 0);
    else if (command == L"탈퇴") SendLeave(gui.state.place);
    else if (int shop = StringUtil::ToInt(argument); command == L"OpenShop" && shop >= 0 && shop <= 8)
        gui.ProcessCommand(Format(L"OpenShopArea %d", shop));
}

bool LoadStageById(StageGUIBase& gui, const std::wstring& id) {
    StageState& state = gui.state;
    for (const auto& [hash, group] : Database::DatabaseInstance().stageGroupManager.StageGroups)
        for (uint16_t level = 0; level < group.Stages.size(); ++level) {
            // Entries of a group may be null and are skipped, but still count as a level, so the
            // index stays right.
            if (!group.Stages[level] || group.Stages[level]->Id.text != id) continue;
            // The place is replaced as a whole; only the spectator flag is carried over from the
            // old one.
            state.place = {{hash, level}, &group, group.Stages[level], state.place.spectator};
            state.doing.trading = state.doing.selling = false;
            // Comes after the new place is set, since the hash is read from it, and before the
            // windows are told to load.
            MirvoBase::DisplayDatabase::Instance().LoadStageInfo(state.place.GetStageHash());
            gui.ProcessCommand(L"LoadStage");
            return true;
        }
    // Reached with the state untouched.
    return false;
}

// Counts from 0; a number past the end of the list is ignored.
void CastSkillByNumber(StageState& state, size_t number) {
    if (auto skills = state.skills.GetGroups(); number < skills.size())
        state.skills.CheckUseSkill(skills[number].Name.hash);
}

void CheckReady(StageState& state) {
    if (!state.player.dead) state.notices.Box(L"NotReady");
}

// The fraction is cut off, not rounded: 3.9 is shown as 3.
void AddDefaultChat(StageState& state, float number) { state.notices.Info(std::to_wstring(int(number))); }

void WriterLocalPlayerLog(const LocalPlayerData& player) {
    const auto& status = player.status;
    Log(Level::Info, L"GUI:LOG [localPlayerId]: %s,Serial: %d", player.name, player.serial);
    // The first pair fixes the type for the whole list, which lets the others be bare braces and
    // is why each value is made an int.
    for (auto [name, value] :
        {std::pair(L"Class", int(player.classType)), {L"Level", player.level}, {L"Str", int(status.Str.value)},
            {L"Int", int(status.Int.value)}, {L"Dex", int(status.Dex.value)}, {L"Vit", int(status.Vit.value)}})
        Log(Level::Info, L"GUI:LOG [localPlayer%s]: %d", name, value);
}

void RequestInvite(StageLink& link, uint32_t serial) { link.Send(ToServer::Invite{serial}); }

void RequestLeave(StageLink& link) { link.Send(ToServer::Leave{}); }

// The two whole numbers become the first and third coordinates: 12 and 30 are sent as 12, 0, 30.
void RequestMinimapPing(StageLink& link, int x, int z) { link.Send(ToServer::AddMinimapPing{{float(x), 0, float(z)}}); }

void InstantCoinReviveRollBack(StageLink& link) { link.Send(ToServer::InstantCoinReviveRollBack{}); }

}
