#include "gui/partyguimodule/PartyGUI.h"

#include "Info/InfoDatabase.h"
#include "community/RoomRules.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "net/protocol/Constants.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

constexpr float ConnectionCheckSeconds = 300, ReadyRequestSeconds = 5;

PartyGUI::PartyGUI() {
    community.SetServer(Setting(L"loginInfo", L"partyServerAddr", L"127.0.0.1"), 15557);
    community.SetPlaceType(CommunityModule::Nowhere);
}

void PartyGUI::Update(float seconds) {
    previewWindow.Update(seconds);
    sinceReadyRequest += seconds;
    if ((sinceConnectionCheck += seconds) <= ConnectionCheckSeconds) return;
    sinceConnectionCheck = 0;
    community.EnsureConnected();
}

void PartyGUI::SetCharacter(const TeamMember& character) {
    bool loggedIn = community.IsConnected() && character.CharacterName == community.user.name;
    keepRoomOnStart = false;
    community.user = {.name = character.CharacterName,
        .classType = character.ClassType,
        .level = character.Level,
        .pvpLevel = character.PvpLevel,
        .licenses = character.Licenses};
    if (!loggedIn) community.Connect();
}

void PartyGUI::SetLocalPlayer(const PlayerInfo& player) {
    PlayerInfo& user = community.user;
    bool newInfo = std::tie(user.level, user.lives, user.pcRoom) != std::tie(player.level, player.lives, player.pcRoom);
    bool newLicenses = user.licenses != player.licenses;
    if (player.level > user.level) messenger.NotifyLevel(player.level);
    user = {user.name, player.classType, player.level, player.pvpLevel, player.lives, player.pcRoom, user.state,
        player.licenses};
    if (newInfo) community.SendUserInfo();
    if (newLicenses) community.SendLicenses();
    if (newInfo || newLicenses) ShowRoom();
}

void PartyGUI::EnterStage(int gameType) {
    StartGame(gameType);
    messenger.SetInStage(true);
    inSquare = gameType & Constants::AnySquare;
    community.SetPlaceType(inSquare ? CommunityModule::Square : CommunityModule::Stage);
    ShowRoomWindow(true);
    ShowRoom();
}

void PartyGUI::LeaveStage() {
    CloseWindows();
    roomWindow.Hide();
    messenger.SetInStage(false);
    listWindow.CloseQuestions();
    community.SetPlaceType(CommunityModule::Nowhere);
    if (keepRoomOnStart) return;
    LeaveRoom();
    if (!stageChosen && community.IsJoined() && !community.IsParting()) LeaveParty();
}

void PartyGUI::CloseWindows() {
    listWindow.Hide();
    propertyWindow.Hide();
    previewWindow.Hide();
}

void PartyGUI::ToggleListWindow() {
    listWindow.Toggle();
    if (listWindow.IsVisible()) RequestRoomList();
}

void PartyGUI::ShowRoomWindow(bool shown) {
    if (!shown || !joined) roomWindow.Hide();
    else if (!roomWindow.IsVisible()) roomWindow.Show();
}

bool PartyGUI::FocusRoomChat() {
    if (roomWindow.IsVisible()) roomWindow.TakeKeyboard();
    return roomWindow.IsVisible();
}

void PartyGUI::ShowRoom() {
    if (joined) {
        players[community.user.name] = community.user;
        CommunityRoomInfo room = community.GetRoom();
        room.userCount = int(players.size());
        roomWindow.Fill(room, players, community.user.state);
        listWindow.AddOrUpdateRoom(room);
    }
    playersChanged();
}

void PartyGUI::SetOwnState(PlayerInfo::State state) {
    community.user.state = state;
    ShowRoom();
}

void PartyGUI::Say(const wchar_t* key, Text name) {
    roomWindow.AddChatLine(name + LocalizeText(key), Constants::SystemChat);
}

void PartyGUI::RequestRoomInfo(const CommunityRoomInfo& room) {
    if (!previewWindow.IsVisible()) {
        if (community.RequestRoomInfo(room.channel)) previewWindow.ShowAt(GetMousePosition());
    } else if (int delay = previewWindow.GetRequestDelay(); delay >= 1 && delay <= 7)
        ShowMessage(L"Party_RequestInfo_Failed_DelayTime", {{L"Runtime.RequestPartyDelay", std::to_wstring(delay)}});
}

void PartyGUI::OpenCreateWindow() {
    if (joined) ShowMessage(L"Party_CreateParty_Failed_EnableParty");
    else if (!propertyWindow.IsVisible()) propertyWindow.Open(nullptr);
}

void PartyGUI::OpenChangeWindow() {
    if (IsMaster()) propertyWindow.Open(&community.GetRoom());
    else ShowMessage(L"Party_ModifyParty_Failed_NonMaster");
}

bool PartyGUI::Refuse(const wchar_t* key) {
    if (key) ShowMessage(key, {{L"Runtime.MaxLimitLevel", std::to_wstring(Community::MaxLimitLevel)}});
    return key;
}

bool PartyGUI::CreateRoom(const CommunityRoomInfo& wanted) {
    if (Refuse(CheckRoomSettings(wanted, community.user.level)) ||
        Refuse(joined                  ? L"Party_CreateParty_Failed_EnableParty"
               : community.IsParting() ? L"Party_SendPart_Failed"
                                       : nullptr))
        return false;
    kickedNames.clear();
    return community.Create(wanted);
}

bool PartyGUI::ChangeRoom(const CommunityRoomInfo& wanted) {
    if (Refuse(CheckRoomSettings(wanted, community.user.level)) ||
        Refuse(!joined                                 ? L"Party_ModifyParty_Failed_NonCreatedParty"
               : wanted.maxUsers < std::ssize(players) ? L"Party_MoidfyParty_Failed_WrongMaxPlayerCount"
                                                       : nullptr))
        return false;
    community.Fix(wanted);
    RequestRoomList();
    return true;
}

void PartyGUI::JoinRoom(const CommunityRoomInfo* room) {
    if (joined) return ShowMessage(L"Party_Join_Failed_EnableParty");
    if (!room) return ShowMessage(L"Party_Join_Failed_NotSelectParty");
    if (!IsWithinLevels(*room, community.user.level)) return ShowMessage(L"Party_Join_Failed_LevelLimit");
    if (!room->locked) return community.Join(*room, L"");

    auto box = TextQuestion(LocalizeText(L"$UI.Global.InputMessageBox.Party_JoinFailed_NonInputPassword$"),
        Community::MaxPasswordLength, [this, channel = room->channel](Text password) {
            const CommunityRoomInfo* listed = listWindow.FindRoom(channel);
            if (password.empty()) ShowMessage(L"Party_JoinSecretParty_Error_NotInputPassword");
            else if (!listed) ShowMessage(L"Party_Join_Failed_ExsitNotParty");
            else community.Join(*listed, password);
        });
    box.masked = true;
    listWindow.Ask(std::move(box));
}

void PartyGUI::Invite(Text name) {
    if (players.contains(name)) ShowMessage(L"Party_Invite_Error_SamePartyPlayer");
    else if (joined && kickedNames.contains(name)) ShowMessage(L"Party_Invite_Error_KickedUser");
    else if (joined) community.Invite(name);
    else {
        if (!std::ranges::count(invitees, name)) invitees.push_back(name);
        OpenRoomForInvitees();
    }
}

// Or not yet, while he is leaving another one.
void PartyGUI::OpenRoomForInvitees() {
    kickedNames.clear();
    community.Create({.title = community.user.name + LocalizeText(L"$UI.Party.Label.Party_RoomTitle$"), .maxUsers = 4});
}

void PartyGUI::ShowPlayerOptions(Text name) {
    if (name == community.user.name) return;
    Math::Vector2 mouse = GetMousePosition();
    GUIManager::Instance().ShowContextMenu(name,
        {{LocalizeText(L"$UI.Stage.DlgButton.BtnSelectChar_AddFriend$"), [this, name] { messenger.AddFriend(name); }},
            {LocalizeText(L"$UI.Stage.DlgButton.BtnSelectChar_Kick$"), [this, name] { RequestKickPartyPlayer(name); },
                IsMaster()}},
        mouse.x, mouse.y);
}

void PartyGUI::RequestKickPartyPlayer(Text name) {
    if (!joined) return ShowMessage(L"Party_KickPartyPlayer_NonJoinedParty");
    if (!IsMaster()) return ShowMessage(L"Party_KickPartyPlayer_Error_NonMaster");
    if (!players.contains(name)) return ShowMessage(L"Party_KickPartyPlayer_Error_HaveNotPlayer");
    community.Kick(name);
    kickedNames.insert(name);
}

bool PartyGUI::SendRoomChat(Text text) {
    if (!joined || text.empty()) return joined;
    community.SendRoomChat(text);
    RoomChat(community.user.name, text);
    return true;
}

void PartyGUI::LeaveParty() {
    if (community.IsParting()) return ShowMessage(L"Party_SendPart_Failed");
    if (IsMaster()) {
        community.Lock(false);
        if (std::exchange(gameStartWaiting, false)) community.PrepareStart(false);
    }
    community.Part();
}

void PartyGUI::LeaveRoom() {
    joined = gameStartWaiting = false;
    roomUnlocked = true;
    players.clear();
    roomWindow.Hide();
    SetOwnState(PlayerInfo::NotReady);
}

void PartyGUI::SetReady(bool ready) {
    if (ready && isReadyImpossible && isReadyImpossible()) return ShowMessage(L"Party_ImPossibleReady");
    if (gameStartWaiting) return ShowMessage(L"Party_ReadyStateChange_Failed_WaitingForStartGame");
    if (ready == IsReady())
        return ShowMessage(ready ? L"Party_Ready_Failed_NowReadyState" : L"Party_ReadyCancel_Failed_NonReadyState");
    community.Ready(ready);
    SetOwnState(ready ? PlayerInfo::Ready : PlayerInfo::NotReady);
}

void PartyGUI::CancelReadyIfMember() {
    if (IsMaster()) return;
    community.Ready(false);
    SetOwnState(PlayerInfo::NotReady);
}

bool PartyGUI::IsEverybodyReady() const {
    return std::ranges::all_of(players, [](const auto& player) { return player.second.state != PlayerInfo::NotReady; });
}

void PartyGUI::RequestReady() {
    if (players.size() < 2) return;
    if (!IsMaster()) return ShowMessage(L"Party_RequestReady_Error_NonMaster");
    if (sinceReadyRequest <= ReadyRequestSeconds) return ShowMessage(L"Party_RequestReady_Error_CoolDown");
    sinceReadyRequest = 0;
    if (IsEverybodyReady()) return ShowMessage(L"Party_RequestReady_Error_NotReadyEveryPlayer");
    community.RequestReady();
    Say(L"$UI.Global.SystemChat.Party_RequestReady_EveryPlayer$");
}

const wchar_t* PartyGUI::CheckStart() const {
    if (players.size() < 2) return nullptr;
    if (!IsMaster()) return L"Party_StartGame_Error_NonMaster";
    return IsEverybodyReady() ? nullptr : L"Party_StartGame_Failed_NotReadyEveryPlayer";
}

bool PartyGUI::CanStartGame(bool showMessages) { return showMessages ? !Refuse(CheckStart()) : !CheckStart(); }

bool PartyGUI::PrepareStart(bool choosing) {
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

const wchar_t* PartyGUI::CheckGameStart(const StageLocation& location) const {
    if (const wchar_t* refusal = CheckStart()) return refusal;
    const auto* group = Database::DatabaseInstance().stageGroupManager.Retrieve(location.StageGroupHash);
    if (!group || location.Level >= group->StageHashes.size() || group->GameType & Constants::AnyPvp)
        return L"Party_CheckGameStart_Error_WrongStage";
    return group->Capacity < players.size() ? L"Party_CheckGameStart_Error_WrongPlayerCount" : nullptr;
}

bool PartyGUI::SendGameStart(const StageLocation& location) {
    if (!joined || !inSquare) return false;
    stageChosen = !Refuse(CheckGameStart(location));
    if (stageChosen) createStage(location, GetNormalStagePassword());
    else PrepareStart(false);
    return true;
}

// No secret: it only lets the members meet in one stage.
std::wstring PartyGUI::GetNormalStagePassword() const {
    return community.GetRoom().channel + L'&' + community.GetRoom().title;
}

void PartyGUI::StartGame(int gameType) {
    bool keepRoom = std::exchange(keepRoomOnStart, false);
    if (!std::exchange(stageChosen, false)) return;
    if (!(gameType & Constants::AnySquare)) // where he ends up when the stage can't be had
        community.Start(gameType & Constants::AnyPvp ? CommunityModule::PvpGame : CommunityModule::NormalGame, L"");
    if (!keepRoom) LeaveParty();
}

}
