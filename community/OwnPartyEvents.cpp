// What the community module tells of the party room.

#include "base/Find.h"
#include "base/Log.h"
#include "community/OwnParty.h"

namespace Kesk::Vorxen::Community {

// Friends are told only of a success, while connected hears either outcome, and after
// friends.Connected has returned.
void OwnParty::Connected(bool success) {
    Log(Level::Trace, success ? L"Connect Success Party System Server" : L"Connect Failed Party System Server");
    if (success) friends.Connected();
    connected(success);
}

// Invitees are dropped before LeaveRoom, so the names waiting for a room don't outlive the
// connection. Listeners end with an empty room list.
void OwnParty::Closed() {
    Log(Level::Trace, L"DisConnect Party System Server");
    stageChosen = false;
    invitees.clear();
    LeaveRoom();
    friends.Disconnected();
    roomsListed({});
}

// Waiting invitees survive a failure while the user is entering or already in a room, because
// Joined still has to invite them.
void OwnParty::RequestFailed(Text key) {
    if (!community.IsEntering() && !community.IsJoined()) invitees.clear(); // the room for them was refused
    requestFailed();
    message(key, {});
}

void OwnParty::UserAbsent(Text name) {
    RequestFailed(L"Party_NotConnectedUser_Msg");
    userAbsent(name);
}

void OwnParty::InviteFailed(Text name, int denial) {
    constexpr const wchar_t* reasons[] = {L"$UI.Global.SystemChat.Party_Invite_Error_NoResponse$",
        L"$UI.Global.SystemChat.Party_Invite_Error_NotSquare$",
        L"$UI.Global.SystemChat.Party_Invite_Error_AlreadyInRoom$",
        L"$UI.Global.SystemChat.Party_Invite_Error_AlreadyInvited$"};
    // The codes index the table from 0, and the last text serves for anything beyond it: 1 gives
    // NotSquare, while 3 and 7 both give AlreadyInvited. A negative code turns into a huge size_t
    // and is also capped at 3.
    Say(reasons[std::min(size_t(denial), std::size(reasons) - 1)], name);
}

void OwnParty::Joined() {
    LeaveRoom();
    joined = true;
    entered();
    SetOwnState(community.IsRoomOwner() ? PlayerInfo::Master : PlayerInfo::NotReady);
    // The exchange empties the member before the first Invite, so the loop walks a list of its own
    // and nothing Invite does to invitees can disturb it.
    for (Text name : std::exchange(invitees, {})) Invite(name);
}

void OwnParty::Parted() {
    LeaveRoom();
    // Names still waiting here mean that the old room was left in order to invite them, so a new
    // one is opened. Joined then sends the invitations.
    if (!invitees.empty()) OpenRoomForInvitees();
}

void OwnParty::RoomLocked(bool locked) {
    Say(locked ? L"$UI.Global.SystemChat.Party_RoomLocked$" : L"$UI.Global.SystemChat.Party_JoinedPossible$");
    // Once set, the flag stays set here: a later lock doesn't take it back.
    roomUnlocked |= !locked;
}

void OwnParty::UserList(const std::vector<std::wstring>& names) {
    if (!joined) return;
    // try_emplace leaves a known player's record alone, so a repeated list doesn't reset state or
    // licences. A new player has level 1 until UserInfo brings the real values.
    for (Text name : names) players.try_emplace(name, PlayerInfo{.name = name, .level = 1});
    Changed();
}

void OwnParty::UserJoined(Text name) {
    UserList({name});
    Say(L"$UI.Global.SystemChat.Party_AddParty$", name);
}

void OwnParty::UserParted(Text name) {
    if (!players.erase(name)) return;
    Say(L"$UI.Global.SystemChat.Party_LeavePlayer$", name);
    Changed();
}

// Replaces the record but carries over state and licences, which arrive through other events. The
// new value is complete before the assignment, so reading from known within it is sound.
void OwnParty::UserInfo(const PlayerInfo& player) {
    PlayerInfo* known = Find(players, player.name);
    if (!known) return Log(Level::Warning, L"UserInfo: can not found player info %s", player.name);
    *known = {
        player.name, player.classType, player.level, 0, player.lives, player.pcRoom, known->state, known->licenses};
    Changed();
}

void OwnParty::UserLicenses(Text name, const std::vector<StageLocation>& licenses) {
    PlayerInfo* known = Find(players, name);
    if (!known) {
        Log(Level::Warning, L"UserInfo: can not found player info %s", name);
        return Log(Level::Warning, L"Party UserLicenses , can not found player info %s", name);
    }
    known->licenses = licenses;
    Changed();
}

void OwnParty::MasterChanged(Text name) {
    // An unknown name must stop here. Past this point the old master would be demoted with nobody
    // to take the place.
    if (!players.contains(name)) return;
    gameStartWaiting = false;
    auto promote = [&](PlayerInfo& player) {
        if (player.name == name) player.state = PlayerInfo::Master;
        else if (player.state == PlayerInfo::Master) player.state = PlayerInfo::NotReady;
    };
    for (auto& [_, player] : players) promote(player);
    // The user's own record is separate from the players map, so it needs the same change.
    // ReadyRequested reads the state from there.
    promote(community.user);
    Changed();
}

void OwnParty::Ready(Text name, bool ready) {
    PlayerInfo* player = Find(players, name);
    if (!player) return Log(Level::Warning, L"Party Ready , can not found player info %s", name);
    // A master has no ready state, and overwriting it would lose who leads the room.
    if (player->state != PlayerInfo::Master) player->state = ready ? PlayerInfo::Ready : PlayerInfo::NotReady;
    Changed();
}

void OwnParty::ReadyRequested() {
    if (community.user.state == PlayerInfo::NotReady) Refuse(L"Party_Recved_GameReady");
}

void OwnParty::GameStartWaiting(bool waiting) {
    gameStartWaiting = waiting;
    Say(waiting ? L"$UI.Global.SystemChat.Party_GameStart_Waiting$"
                : L"$UI.Global.SystemChat.Party_GameStart_WaitngCancel$");
}

void OwnParty::StartGame(int gameType, Text password) {
    // The party is left only if joinStage succeeds. The password that came with the event counts
    // for PvP games alone.
    if (joinStage(gameType == CommunityModule::PvpGame ? password : GetNormalStagePassword())) LeaveParty();
}

}
