// What the party GUI does with all that the community module tells it.

#include "base/Find.h"
#include "displaydata/ForbiddenWords.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "gui/partyguimodule/PartyGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Community::ControlChatInfo, MirvoBase::ReplaceForbiddenWords;

void PartyGUI::Connected(bool success) {
    Log(Level::Trace, success ? L"Connect Success Party System Server" : L"Connect Failed Party System Server");
    if (!success && listWindow.IsVisible()) RequestFailed(L"Party_NotConnected_Server_Msg");
    if (!success) return;
    messenger.list.Connected();
    if (listWindow.IsVisible()) RequestRoomList();
}

void PartyGUI::Closed() {
    Log(Level::Trace, L"DisConnect Party System Server");
    stageChosen = false;
    invitees.clear();
    LeaveRoom();
    messenger.list.Disconnected();
    listWindow.SetRooms({});
}

void PartyGUI::RequestFailed(Text key) {
    previewWindow.Hide();
    if (!community.IsEntering() && !community.IsJoined()) invitees.clear(); // their room can't be had
    ShowMessage(key);
}

void PartyGUI::PrivateMessage(Text sender, Text text) {
    constexpr size_t MostUnread = 100;
    if (ControlChatInfo::IsControlChat(text)) {
        privateControlMessage(sender, ControlChatInfo::Parse(text));
        return;
    }
    auto& unread = GUIManager::Instance().GetSession().hero.unreadWhispers;
    unread.push_back({sender, ReplaceForbiddenWords(text)});
    if (unread.size() > MostUnread) unread.erase(unread.begin());
    if (messenger.list.HasCome()) ReadWhispers();
    else messenger.list.Request();
}

void PartyGUI::ReadWhispers() {
    auto& unread = GUIManager::Instance().GetSession().hero.unreadWhispers;
    if (!messenger.list.HasCome()) return;
    std::erase_if(unread, [this](const auto& whisper) { return privateMessage(whisper.sender, whisper.text); });
}

void PartyGUI::UserAbsent(Text name) {
    RequestFailed(L"Party_NotConnectedUser_Msg");
    userAbsent(name);
}

void PartyGUI::RoomList(const std::vector<CommunityRoomInfo>& rooms) {
    listWindow.SetRooms(rooms);
    if (joined) ShowRoom(); // the server leaves it out while its master chooses the stage
}

void PartyGUI::AnswerInvite(bool accepts) {
    if (accepts && joined) ShowMessage(L"Party_InviteParty_TagetPlayerIsJoined");
    community.AnswerInvite(accepts && !joined);
}

void PartyGUI::InviteFailed(Text name, int denial) {
    constexpr const wchar_t* reasons[] = {L"$UI.Global.SystemChat.Party_Invite_Error_NoResponse$",
        L"$UI.Global.SystemChat.Party_Invite_Error_NotSquare$",
        L"$UI.Global.SystemChat.Party_Invite_Error_AlreadyInRoom$",
        L"$UI.Global.SystemChat.Party_Invite_Error_AlreadyInvited$"};
    if (roomWindow.IsVisible()) Say(reasons[std::min(size_t(denial), std::size(reasons) - 1)], name);
}

void PartyGUI::Joined() {
    LeaveRoom();
    joined = true;
    roomWindow.ClearChat();
    roomWindow.Show();
    SetOwnState(community.IsRoomOwner() ? PlayerInfo::Master : PlayerInfo::NotReady);
    for (Text name : std::exchange(invitees, {})) Invite(name);
}

void PartyGUI::Parted() {
    LeaveRoom();
    if (!invitees.empty()) OpenRoomForInvitees();
}

void PartyGUI::SentAway() { ShowMessage(L"Party_SentAway"); }

void PartyGUI::RoomLocked(bool locked) {
    Say(locked ? L"$UI.Global.SystemChat.Party_RoomLocked$" : L"$UI.Global.SystemChat.Party_JoinedPossible$");
    roomUnlocked |= !locked;
}

void PartyGUI::RoomChat(Text sender, Text text) {
    std::wstring shown = ReplaceForbiddenWords(text);
    roomWindow.AddChatLine(sender + L": " + shown, Constants::NormalChat);
    roomChat(sender, shown);
}

PlayerInfo& PartyGUI::Acquire(Text name) {
    return players.try_emplace(name, PlayerInfo{.name = name, .level = 1}).first->second;
}

void PartyGUI::UserList(const std::vector<std::wstring>& names) {
    if (!joined) return;
    for (Text name : names) Acquire(name);
    ShowRoom();
}

void PartyGUI::UserJoined(Text name) {
    UserList({name});
    Say(L"$UI.Global.SystemChat.Party_AddParty$", name);
}

void PartyGUI::UserParted(Text name) {
    if (!players.erase(name)) return;
    Say(L"$UI.Global.SystemChat.Party_LeavePlayer$", name);
    ShowRoom();
}

void PartyGUI::UserInfo(const PlayerInfo& player) {
    if (!players.contains(player.name))
        return Log(Level::Warning, L"UserInfo: can not found player info %s", player.name);
    PlayerInfo& known = players[player.name];
    known = {player.name, player.classType, player.level, 0, player.lives, player.pcRoom, known.state, known.licenses};
    ShowRoom();
}

void PartyGUI::UserLicenses(Text name, const std::vector<StageLocation>& licenses) {
    if (!players.contains(name)) return Log(Level::Warning, L"Party UserLicenses , can not found player info %s", name);
    players[name].licenses = licenses;
    ShowRoom();
}

void PartyGUI::MasterChanged(Text name) {
    if (!players.contains(name)) return;
    gameStartWaiting = false;
    auto promote = [&](PlayerInfo& player) {
        if (player.name == name) player.state = PlayerInfo::Master;
        else if (player.state == PlayerInfo::Master) player.state = PlayerInfo::NotReady;
    };
    for (auto& [_, player] : players) promote(player);
    promote(community.user);
    ShowRoom();
}

void PartyGUI::Ready(Text name, bool ready) {
    PlayerInfo* player = Find(players, name);
    if (!player) return Log(Level::Warning, L"Party Ready , can not found player info %s", name);
    if (player->state != PlayerInfo::Master) player->state = ready ? PlayerInfo::Ready : PlayerInfo::NotReady;
    ShowRoom();
}

void PartyGUI::ReadyRequested() {
    if (community.user.state == PlayerInfo::NotReady) ShowMessage(L"Party_Recved_GameReady");
}

void PartyGUI::GameStartWaiting(bool waiting) {
    gameStartWaiting = waiting;
    Say(waiting ? L"$UI.Global.SystemChat.Party_GameStart_Waiting$"
                : L"$UI.Global.SystemChat.Party_GameStart_WaitngCancel$");
}

void PartyGUI::StartGame(int gameType, Text password) {
    if (joinStage(gameType == CommunityModule::PvpGame ? password : GetNormalStagePassword())) LeaveParty();
}

}
