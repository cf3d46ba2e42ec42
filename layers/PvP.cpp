#include "layers/PvP.h"

#include "Info/InfoDatabase.h"
#include "base/Log.h"
#include "gui/core/GUIManager.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/Constants.h"
#include "net/protocol/Errors.h"
#include "net/protocol/pvp/Connection.h"
#include "net/protocol/pvp/Rooms.h"

#include <algorithm>

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Pvp;
using VorxenUIForCEGUI::GUIManager;

namespace {

constexpr const wchar_t* InputSets[] = {L"UI_INPUT", L"GLOBAL_INPUT"};

// Why the server refuses a request. Together they name the error's text; any other result is "Unknown".
constexpr struct {
    const wchar_t* request;
    uint32_t result;
    const wchar_t* reason;
} Refusals[] = {
    {L"ConnectionFailed", 1, L"NotRegistered"},
    {L"ConnectionFailed", 2, L"AlreadyConnected"},
    {L"ConnectionFailed", 3, L"ReservedAsDifferentChannel"},
    {L"ConnectionFailed", 4, L"OutOfLevelRange"},
    {L"ConnectionFailed", 255, L"NoResponse"},
    {L"CreateRoom", 1, L"Error"},
    {L"CreateRoom", 2, L"AlreadyInRoom"},
    {L"JoinRoom", 1, L"InvalidPassword"},
    {L"JoinRoom", 2, L"NotExistRoom"},
    {L"JoinRoom", 3, L"Banned"},
    {L"JoinRoom", 4, L"Playing"},
    {L"JoinRoom", 5, L"Full"},
    {L"JoinRoom", 6, L"AlreadyInRoom"},
    {L"QuitRoom", 1, L"Banned"},
    {L"QuitRoom", 2, L"Kicked"},
    {L"QuitRoom", 3, L"NotInRoom"},
    {L"QuitRoom", 4, L"NotAllowed"},
    {L"QuitRoom", 5, L"TimeOut"},
    {L"ChangeTeam", 1, L"Full"},
    {L"ChangeTeam", 2, L"NotExistTeam"},
    {L"ChangeTeam", 3, L"NotExistUser"},
    {L"ChangeTeam", 4, L"NotInRoom"},
    {L"ChangeTeam", 5, L"GotReady"},
    {L"ChangeTeam", 6, L"AlreadyDone"},
    {L"ChangeTeam", 7, L"NotAllowed"},
    {L"ChangeRoomOwner", 1, L"NotInRoom"},
    {L"ChangeRoomOwner", 2, L"NotAllowed"},
    {L"ChangeRoomOwner", 3, L"NotExistUser"},
    {L"ChangeRoomInfo", 1, L"NotInRoom"},
    {L"ChangeRoomInfo", 2, L"NotAllowed"},
    {L"ChangeRoomInfo", 3, L"ExceedMemberCount"},
    {L"Ready", 1, L"NotAllowed"},
    {L"StartGame", 1, L"AvailableServerNotFound"},
    {L"StartGame", 2, L"AvailableRoomNotFound"},
    {L"StartGame", 3, L"UnableToJoin"},
    {L"StartGame", 4, L"NotAllowed"},
    {L"StartGame", 5, L"NotReady"},
    {L"StartGame", 6, L"MemberMismatched"},
    {L"StartGame", 7, L"AlreadyPlaying"},
    {L"StartGame", 11, L"IntrusiveGameIsNotPlaying"},
    {L"StartGame", 12, L"IntrusiveNotAllowed"},
    {L"StartGame", 91, L"IntrusivePasswordError"},
    {L"StartGame", 92, L"IntrusiveServerNameError"},
    {L"StartGame", 255, L"Noresponse"},
};

// The first team that has the player, or -1.
int FindLocalTeam(const VorxenUIForCEGUI::GUI::IPvPGUI::Teams& teams) {
    for (size_t i = 0; i < teams.size(); ++i)
        for (const TeamMember& member : teams[i])
            if (member.CharacterName == Database::DatabaseInstance().characterName) return int(i);
    return -1;
}

}

PvP::PvP(const std::wstring& name, Framework::System& system, IPvpListener& listener,
    decltype(VorxenUIForCEGUI::GUI::CreatePvPGUI)& createGUI)
    : name(name), system(system), listener(listener), client(Net::ClientHolder::Instance().GetPvpClient()),
      gui(createGUI(system, *this)) {
    client.SetListener(this);
    for (const wchar_t* set : InputSets) system.input->AddListener(set, this);
    BindChannel();
    BindRooms();
    BindGame();
}

PvP::~PvP() {
    client.SetListener(nullptr);
    client.Close();
    for (const wchar_t* set : InputSets) system.input->RemoveListener(set, this);
}

bool PvP::Show() {
    if (!client.IsConnected()) {
        Log(Level::Data, L"Pvp::Show() - Already Disconnected. Trying to Return to Lobby.");
        mustReturn = true;
        return false;
    }
    Log(Level::Info, L"PVP Layer Shown");
    system.input->ResetLayout();
    system.input->LoadLayout(L"KeyInput_MirvoSquare.xml");
    gui->Show();
    music.Play(*system.audio);
    return false;
}

bool PvP::Hide() {
    Log(Level::Info, L"PVP Layer Hidden");
    music.Stop();
    gui->Hide();
    return false;
}

bool PvP::Update(Framework::System&, float seconds) {
    // Not at once: the module goes nowhere else while it shows a layer.
    if (std::exchange(mustReturn, false)) listener.ReturnToLobby(returnReason);
    gui->Update(seconds);
    return false;
}

void PvP::UpdateWait(float seconds) {
    if (!wait.Update(seconds)) return;
    Disconnect();
    gui->ShowMessageBox(L"$UI.PvP.Label.NoResponseServerMessage$");
}

void PvP::EndWait() {
    wait.End();
    gui->HideTimerMessageBox();
}

void PvP::ShowError(const std::wstring& error, const std::wstring& detail) {
    gui->ShowMessageBox(L"$UI.PvP.Error." + error + L"$" + detail);
}

void PvP::ShowRefusal(const std::wstring& request, uint32_t result) {
    auto known = std::ranges::find_if(
        Refusals, [&](const auto& refusal) { return refusal.request == request && refusal.result == result; });
    if (known != std::end(Refusals)) ShowError(request + L'_' + known->reason);
    else ShowError(request + L"_Unknown", Format(L"\nErrorCode(%d)", result));
}

void PvP::ConnectServer(const std::string& address, int port, const std::wstring& key) {
    if (client.IsConnected()) return;
    constexpr float Seconds = 10;
    wait.Begin(Seconds);
    gui->ShowTimerMessageBox(L"$UI.PvP.Label.Waiting_Connection$", Seconds);
    client.Connect(address, uint16_t(port), key);
}

void PvP::Connected(bool ok) {
    Log(Level::Info, L"###PvP Server### Connect%s", ok ? L"" : L" Failed");
    EndWait();
    returnReason = ok ? L"PvpDisconnected" : L"PvpConnectionFailed";
    if (!ok) return ShowError(L"ConnectionFailed");
    if (const TeamMember* user = client.GetUserInfo()) localMember = *user;
    listener.EnterPvPLobby();
    gui->EnterChannel(listener.GetChannelName());
}

void PvP::AuthFailed(uint32_t result) {
    Log(Level::Info, L"###PvP Server### AuthFailed");
    EndWait();
    ShowRefusal(L"ConnectionFailed", result);
}

void PvP::Closed() {
    Log(Level::Info, L"###PvP Server### ConnectionClosed");
    if (wait.IsOn()) Connected(false); // the player is elsewhere yet, and stays there
    else listener.ReturnToLobby(returnReason);
}

void PvP::Disconnect() {
    Log(Level::Info, L"###PvP Server### Disonnect");
    EndWait();
    client.Close();
    listener.ReturnToLobby(returnReason);
}

void PvP::JoinChannel(const std::wstring& channel) {
    client.Close();
    listener.JoinChannel(channel);
}

void PvP::LeaveChannel() {
    if (Net::ClientHolder::Instance().GetStageClient().IsConnected()) return;
    returnReason.clear();
    client.Close();
}

void PvP::MoveToSquare(const std::wstring& square) {
    returnReason.clear();
    listener.JoinSquare(square);
}

void PvP::ReturnToCharacterSelect() {
    returnReason = L"SelectCharacter";
    Disconnect();
}

void PvP::BindChannel() {
    bindings.On<FromServer::RoomList>([&](const auto& m) { gui->SetRoomList(m.Rooms, m.Users, m.Counts); });
    bindings.On<FromServer::RoomCreated>([&](const auto& m) { gui->AddRoom(m.Info); });
    bindings.On<FromServer::RoomRemoved>([&](const auto& m) { gui->RemoveRoom(m.RoomId); });
    bindings.On<FromServer::RoomStatusChanged>([&](const auto& m) { gui->SetRoomStatus(m.RoomId, m.Status); });
    bindings.On<FromServer::RoomMemberCountChanged>(
        [&](const auto& m) { gui->SetRoomMemberCount(m.RoomId, m.NumberOfMembers, m.NumberOfSpectators); });
    bindings.On<FromServer::UserEntered>([&](const auto& m) { gui->UserEntered(m.User, m.RoomId); });
    bindings.On<FromServer::UserLeaved>([&](const auto& m) { gui->InformedUserLeaved(m.CharacterName, m.RoomId); });
    bindings.On<FromServer::Chat>([&](const auto& m) { gui->Chat(m.CharacterName, m.Text, m.Type); });
    bindings.On<FromServer::GarnoGuild::SetPlayer>(
        [&](const auto& m) { gui->SetGuildPlayer(m.GuildInfo, m.CharacterName); });
    bindings.On<FromServer::GarnoGuild::SetPlayers>([&](const auto& m) {
        for (const auto& [characterName, guild] : m.GuildInfos) gui->SetGuildPlayer(guild, characterName);
    });
    bindings.On<FromServer::GarnoGuild::ListMembers>([&](const auto& m) {
        if (m.Result == 0) gui->SetGuildMembers(m.Members);
        if (m.Result == 1) ShowError(Errors::ToString(Errors::ErrorCode(L"GuildInvalidUser")));
        if (m.Result == 2) ShowError(Errors::ToString(Errors::ErrorCode(L"GuildGetListMembersFailed")));
    });
}

void PvP::BindRooms() {
    bindings.On<FromServer::CreateRoom>([&](const auto& m) {
        if (m.Result) ShowRefusal(L"CreateRoom", m.Result);
        else gui->EnterCreatedRoom(m.Team, m.Info);
    });
    bindings.On<FromServer::JoinRoom>([&](const auto& m) {
        enum { Joined, InvalidPassword, NoRoomForQuickJoin = 7, OnlyAsSpectator = 8 };
        if (m.Result == Joined) return gui->EnterRoom(m.Info, m.Teams, m.Spectator);
        if (m.Result == NoRoomForQuickJoin) return gui->ShowQuickJoinFailed();
        if (m.Result == OnlyAsSpectator) return gui->AskSpectatorIntrusion(lastRoom);
        if (m.Result == InvalidPassword) gui->AskRoomPassword(lastRoom);
        ShowRefusal(L"JoinRoom", m.Result);
    });
    bindings.On<FromServer::QuitRoom>([&](const auto& m) {
        enum { Left, Banned, Kicked, TimeOut = 5 };
        if (m.Result <= Kicked || m.Result == TimeOut) gui->LeaveRoom();
        if (m.Result != Left) ShowRefusal(L"QuitRoom", m.Result);
    });
    bindings.On<FromServer::RoomInfo>([&](const auto& m) {
        if (!m.Result) gui->ShowRoomInfo(m.Info, m.Teams, m.Spectator);
    });
    bindings.On<FromServer::ChangeRoomInfo>([&](const auto& m) {
        if (m.Result) ShowRefusal(L"ChangeRoomInfo", m.Result);
        else gui->ChangeRoomInfo(m.ChangedInfo);
    });
    bindings.On<FromServer::ChangeRoomOwner>([&](const auto& m) {
        if (m.Result) ShowRefusal(L"ChangeRoomOwner", m.Result);
        else gui->ChangeRoomOwner(m.NewOwner);
    });
    bindings.On<FromServer::UserJoinedRoom>([&](const auto& m) { gui->AddRoomUser(m.UserInfo, m.Team); });
    bindings.On<FromServer::UserQuitedRoom>([&](const auto& m) {
        if (gui->IsGamePlaying() && gui->IsUserInRoom(m.CharacterName) && !gui->IsSpectator(m.CharacterName))
            listener.CallBackAllPlayer();
        gui->RemoveRoomUser(m.CharacterName);
    });
    bindings.On<FromServer::ChangeTeam>([&](const auto& m) {
        if (m.Result) ShowRefusal(L"ChangeTeam", m.Result);
        else gui->SetPlayerTeam(m.CharacterName, m.Team);
    });
    bindings.On<FromServer::Ready>([&](const auto& m) {
        if (m.Result) ShowRefusal(L"Ready", m.Result);
        else gui->SetReady(m.CharacterName, m.IsReady);
    });
    bindings.On<FromServer::ReadyReseted>([&](const auto&) { gui->ResetReady(); });
}

void PvP::BindGame() {
    bindings.On<FromServer::StartGame>([&](const auto& m) {
        if (m.Result) return ShowRefusal(L"StartGame", m.Result);
        Log(Level::Info, L"Pvp::GameStarted() - GameStart()..");
        GUIManager::Instance().SetPvpTeams(FindLocalTeam(m.Teams), m.Teams);
        GUIManager::Instance().SetLoadingPvp(true);
        gui->SetGameStarted();
        listener.GameStart(m.IpAddress, m.Port, m.KeyCode);
    });
    bindings.On<FromServer::RequestIntrusiveGame>([&](const auto&) { gui->AskRoomSpectatorIntrusion(); });
    bindings.On<FromServer::PvpMissionCleared>([&](const auto&) { gui->SetMissionCleared(); });
    // Nothing follows from these.
    bindings.On<FromServer::Error>([](const auto&) {});
    bindings.On<FromServer::RequestReady>([](const auto&) {});
}

void PvP::RequestRoomInfo(uint32_t roomId) { client.Send(ToServer::RoomInfo{roomId}); }

void PvP::CreateRoom(const PvpRoomInfo& info, const std::wstring& password) {
    client.Send(ToServer::CreateRoom{password, info});
}

void PvP::ChangeRoomInfo(const PvpRoomInfo& info, const std::wstring& password) {
    client.Send(ToServer::ChangeRoomInfo{password, info});
}

void PvP::JoinRoomWithPassword(uint32_t roomId, const std::wstring& password) {
    lastRoom = roomId;
    client.Send(ToServer::JoinRoom{roomId, password});
}

void PvP::JoinRoomAsSpectator(uint32_t roomId) {
    lastRoom = roomId;
    client.Send(ToServer::JoinRoomAsSpectator{roomId});
}

void PvP::QuickJoin() { client.Send(ToServer::QuickJoin{}); }

void PvP::QuitRoom() { client.Send(ToServer::QuitRoom{}); }

void PvP::ChangeTeam(uint32_t team) { client.Send(ToServer::ChangeTeam{team}); }

void PvP::Ready() { client.Send(ToServer::Ready{}); }

void PvP::RequestReady() { client.Send(ToServer::RequestReady{}); }

void PvP::Kick(const std::wstring& characterName) { client.Send(ToServer::Kick{characterName, true}); }

void PvP::StartGame(const StageLocation& map) { client.Send(ToServer::StartGame{map}); }

void PvP::IntrusiveGame() { client.Send(ToServer::IntrusiveGame{}); }

void PvP::Chat(const std::wstring& text, bool toTeam) {
    client.Send(ToServer::Chat{text, uint32_t(toTeam ? Constants::TeamChat : Constants::NormalChat)});
}

void PvP::RequestGuildMembers() { client.Send(ToServer::GarnoGuild::ListMembers{}); }

}
