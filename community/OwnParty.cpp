/*
 * Runs the player's side of a party room: opening it, inviting, getting ready and going into a
 * stage. Calls from the game are checked first and refused with a message; what passes goes to
 * community, which reports back through the listener's methods. To start, the master locks the
 * room with PrepareStart, SendGameStart checks the stage and raises createStage, and EnterStage
 * then tells the members and leaves the party unless the room is to be kept. The player's own data
 * lives in community.user, and Changed copies it into players.
 */
#include "community/OwnParty.h"

#include "Info/InfoDatabase.h"
#include "community/RoomRules.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::Community {

using Locale::LocalizeText;

constexpr float ConnectionCheckSeconds = 300, ReadyRequestSeconds = 5;

void OwnParty::Update(float seconds) {
    readyRequestDelay.Update(seconds);
    if ((sinceConnectionCheck += seconds) <= ConnectionCheckSeconds) return;
    sinceConnectionCheck = 0;
    community.EnsureConnected();
}

void OwnParty::SetCharacter(const TeamMember& character) {
    // Read before the user is replaced, because it compares with the former name. A different
    // character needs a new login.
    bool loggedIn = community.IsConnected() && character.CharacterName == community.user.name;
    keepRoomOnStart = false;
    // Lives, PC room and state are not named here and fall back to their defaults.
    community.user = {.name = character.CharacterName,
        .classType = character.ClassType,
        .level = character.Level,
        .pvpLevel = character.PvpLevel,
        .licenses = character.Licenses};
    Log(Level::Info, L"[CommunityModule::SetUserInfo] CharacterName : %s, ClassType = %d, Level = %d.",
        character.CharacterName, character.ClassType, character.Level);
    if (!loggedIn) community.Connect();
}

void OwnParty::SetLocalPlayer(const PlayerInfo& player) {
    PlayerInfo& user = community.user;
    // Both comparisons and the one for the friends need the old values, so they stand before the
    // assignment. A change of class or PvP level alone is stored but not sent.
    bool newInfo = std::tie(user.level, user.lives, user.pcRoom) != std::tie(player.level, player.lives, player.pcRoom);
    bool newLicenses = user.licenses != player.licenses;
    if (player.level > user.level) friends.NotifyLevel(player.level);
    // Name and state are carried over from the current user, because the rest comes from the
    // player's record. The values go by position and must follow the order of PlayerInfo's fields.
    user = {user.name, player.classType, player.level, player.pvpLevel, player.lives, player.pcRoom, user.state,
        player.licenses};
    if (newInfo) community.SendUserInfo();
    if (newLicenses) community.SendLicenses();
    if (newInfo || newLicenses) Changed();
}

void OwnParty::EnterStage(int gameType) {
    StartGame(gameType);
    inSquare = gameType & Constants::AnySquare;
    community.SetPlaceType(inSquare ? CommunityModule::Square : CommunityModule::Stage);
    Changed();
}

void OwnParty::LeaveStage() {
    community.SetPlaceType(CommunityModule::Nowhere);
    // The flag stays set here; StartGame clears it when the next stage has loaded.
    if (keepRoomOnStart) return;
    LeaveRoom();
    // With a stage chosen the channel is kept, since StartGame still has to send the start through
    // it and parts afterwards. LeaveRoom has already cleared joined, so LeaveParty no longer sees
    // a master and does not unlock the room.
    if (!stageChosen && community.IsJoined() && !community.IsParting()) LeaveParty();
}

CommunityRoomInfo OwnParty::GetRoom() const {
    CommunityRoomInfo room = community.GetRoom();
    room.userCount = int(players.size());
    return room;
}

void OwnParty::Changed() {
    // Outside a room this would put the player into a list that should be empty.
    if (joined) players[community.user.name] = community.user;
    changed();
}

void OwnParty::SetOwnState(PlayerInfo::State state) {
    community.user.state = state;
    Changed();
}

// A null key means that nothing stands against the request. Callers choose the key with a chain of
// conditions, of which the first that holds decides.
bool OwnParty::Refuse(const wchar_t* key) {
    if (key) message(key, {{L"Runtime.MaxLimitLevel", std::to_wstring(MaxLimitLevel)}});
    return key;
}

bool OwnParty::CreateRoom(const CommunityRoomInfo& wanted) {
    if (Refuse(CheckRoomSettings(wanted, community.user.level)) ||
        Refuse(joined                  ? L"Party_CreateParty_Failed_EnableParty"
               : community.IsParting() ? L"Party_SendPart_Failed"
                                       : nullptr))
        return false;
    // Names kicked from an earlier room may be invited to the new one.
    kickedNames.clear();
    return community.Create(wanted);
}

// The room cannot shrink below those present: with 4 players a maximum of 3 is refused, while 4
// passes.
bool OwnParty::ChangeRoom(const CommunityRoomInfo& wanted) {
    if (Refuse(CheckRoomSettings(wanted, community.user.level)) ||
        Refuse(!joined                                 ? L"Party_ModifyParty_Failed_NonCreatedParty"
               : wanted.maxUsers < std::ssize(players) ? L"Party_MoidfyParty_Failed_WrongMaxPlayerCount"
                                                       : nullptr))
        return false;
    community.Fix(wanted);
    community.RequestRoomList();
    return true;
}

// The test for null must stay ahead of the level test, which dereferences the room.
bool OwnParty::CanJoin(const CommunityRoomInfo* room) {
    return !Refuse(joined                                         ? L"Party_Join_Failed_EnableParty"
                   : !room                                        ? L"Party_Join_Failed_NotSelectParty"
                   : !IsWithinLevels(*room, community.user.level) ? L"Party_Join_Failed_LevelLimit"
                                                                  : nullptr);
}

void OwnParty::Invite(Text name) {
    if (players.contains(name)) Refuse(L"Party_Invite_Error_SamePartyPlayer");
    else if (joined && kickedNames.contains(name)) Refuse(L"Party_Invite_Error_KickedUser");
    else if (joined) community.Invite(name);
    else {
        // A second invitation before the room is open does not list the name twice, but asks for
        // the room again.
        if (!std::ranges::count(invitees, name)) invitees.push_back(name);
        OpenRoomForInvitees();
    }
}

// While the player is still leaving another room nothing happens: Parted calls this again.
void OwnParty::OpenRoomForInvitees() {
    kickedNames.clear();
    community.Create({.title = community.user.name + LocalizeText(L"$UI.Party.Label.Party_RoomTitle$"), .maxUsers = 4});
}

void OwnParty::AnswerInvite(bool accepts) {
    if (accepts && (joined || community.IsEntering())) Refuse(L"Party_InviteParty_TagetPlayerIsJoined");
    community.AnswerInvite(accepts && !joined);
}

void OwnParty::RequestKickPartyPlayer(Text name) {
    if (Refuse(!joined                   ? L"Party_KickPartyPlayer_NonJoinedParty"
               : !IsMaster()             ? L"Party_KickPartyPlayer_Error_NonMaster"
               : !players.contains(name) ? L"Party_KickPartyPlayer_Error_HaveNotPlayer"
                                         : nullptr))
        return;
    community.Kick(name);
    // Remembered so that Invite refuses this name for as long as the room lasts.
    kickedNames.insert(name);
}

bool OwnParty::SendRoomChat(Text text) {
    // Empty text in a room is dropped, yet gives true, since false stands for being in no room.
    if (!joined || text.empty()) return joined;
    community.SendRoomChat(text);
    roomChat(community.user.name, text);
    return true;
}

void OwnParty::LeaveParty() {
    if (Refuse(community.IsParting() ? L"Party_SendPart_Failed" : nullptr)) return;
    // A master unlocks the room and calls off a waiting start while he is still in the channel, so
    // this has to precede Part.
    if (IsMaster()) {
        community.Lock(false);
        if (std::exchange(gameStartWaiting, false)) community.PrepareStart(false);
    }
    community.Part();
}

// Clears only what is kept here and sends no request to part. The order matters: joined must be
// false before SetOwnState, or Changed would put the player back into the emptied list.
void OwnParty::LeaveRoom() {
    joined = gameStartWaiting = false;
    roomUnlocked = true;
    players.clear();
    SetOwnState(PlayerInfo::NotReady);
}

void OwnParty::SetReady(bool ready) {
    // Only getting ready can be impossible, but a waiting start blocks both directions. A real
    // change then yields null; asking for the state that already holds gets one of the last two
    // keys.
    if (Refuse(ready && isReadyImpossible && isReadyImpossible() ? L"Party_ImPossibleReady"
               : gameStartWaiting                                ? L"Party_ReadyStateChange_Failed_WaitingForStartGame"
               : ready != IsReady()                              ? nullptr
               : ready                                           ? L"Party_Ready_Failed_NowReadyState"
                                                                 : L"Party_ReadyCancel_Failed_NonReadyState"))
        return;
    community.Ready(ready);
    SetOwnState(ready ? PlayerInfo::Ready : PlayerInfo::NotReady);
}

// Skips the checks of SetReady, so it also takes effect while a start is waiting.
void OwnParty::CancelReadyIfMember() {
    if (IsMaster()) return;
    community.Ready(false);
    SetOwnState(PlayerInfo::NotReady);
}

bool OwnParty::IsEverybodyReady() const {
    return std::ranges::all_of(players, [](const auto& player) { return player.second.state != PlayerInfo::NotReady; });
}

void OwnParty::RequestReady() {
    if (players.size() < 2) return;
    if (Refuse(!IsMaster()                ? L"Party_RequestReady_Error_NonMaster"
               : readyRequestDelay.IsOn() ? L"Party_RequestReady_Error_CoolDown"
                                          : nullptr))
        return;
    // Begun before the next check, so a request refused because everybody is ready uses up the 5
    // seconds too.
    readyRequestDelay.Begin(ReadyRequestSeconds);
    if (Refuse(IsEverybodyReady() ? L"Party_RequestReady_Error_NotReadyEveryPlayer" : nullptr)) return;
    community.RequestReady();
    Say(L"$UI.Global.SystemChat.Party_RequestReady_EveryPlayer$");
}

const wchar_t* OwnParty::CheckStart() const {
    // A player who is alone or in no room needs neither to be master nor to be ready.
    if (players.size() < 2) return nullptr;
    if (!IsMaster()) return L"Party_StartGame_Error_NonMaster";
    return IsEverybodyReady() ? nullptr : L"Party_StartGame_Failed_NotReadyEveryPlayer";
}

bool OwnParty::PrepareStart(bool choosing) {
    // Calling off works only while a start is waiting and no stage is chosen yet; once one is
    // chosen, the start is left to run.
    if (!IsMaster() || (!choosing && (!gameStartWaiting || stageChosen))) return false;
    if (choosing && !roomUnlocked) {
        Say(L"$UI.Global.Systemchat.Party_ShowSelectStage_Error$");
        return false;
    }
    stageChosen = false;     // a start that the lobby has refused
    roomUnlocked = choosing; // until the server says that the room is open again
    gameStartWaiting = choosing;
    community.Lock(choosing);
    community.PrepareStart(choosing);
    Say(choosing ? L"$UI.Global.Systemchat.Party_RequestParty_GameStartWaiting$"
                 : L"$UI.Global.SystemChat.Party_GameStart_WaitingCalcel$");
    return true;
}

const wchar_t* OwnParty::CheckGameStart(const StageLocation& location) const {
    if (const wchar_t* refusal = CheckStart()) return refusal;
    const auto* group = Database::DatabaseInstance().stageGroupManager.Retrieve(location.StageGroupHash);
    if (!group) Log(Level::Data, L"can not found stage group info %d", location.StageGroupHash);
    // The level is an index: with 3 hashes, 0 to 2 are valid. A missing group is caught first,
    // before its fields are read.
    if (!group || location.Level >= group->StageHashes.size() || group->GameType & Constants::AnyPvp)
        return L"Party_CheckGameStart_Error_WrongStage";
    return group->Capacity < players.size() ? L"Party_CheckGameStart_Error_WrongPlayerCount" : nullptr;
}

bool OwnParty::SendGameStart(const StageLocation& location) {
    if (!joined || !inSquare) return false;
    // On a refusal this becomes false before PrepareStart is called, which would otherwise return
    // without unlocking the room. The result is true even then, because the party has dealt with
    // the request.
    stageChosen = !Refuse(CheckGameStart(location));
    if (stageChosen) createStage(location, GetNormalStagePassword());
    else PrepareStart(false);
    return true;
}

// No secret: it only lets the members meet in one stage.
std::wstring OwnParty::GetNormalStagePassword() const {
    return community.GetRoom().channel + L'&' + community.GetRoom().title;
}

void OwnParty::StartGame(int gameType) {
    // Both flags are used up by the first stage that loads, whatever comes of it, so neither can
    // affect a later one.
    bool keepRoom = std::exchange(keepRoomOnStart, false);
    if (!std::exchange(stageChosen, false)) return;
    if (!(gameType & Constants::AnySquare)) // a square means that the stage was refused
        community.Start(gameType & Constants::AnyPvp ? CommunityModule::PvpGame : CommunityModule::NormalGame, L"");
    // Follows the start message, which needs the channel that this gives up.
    if (!keepRoom) LeaveParty();
}

}
