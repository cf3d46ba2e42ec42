#include "layers/PvP.h"

#include "base/Log.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/Constants.h"
#include "net/protocol/Errors.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Places.h"
#include "net/protocol/pvp/Connection.h"
#include "net/protocol/pvp/Rooms.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Pvp;

constexpr const wchar_t* InputSets[] = {L"UI_INPUT", L"GLOBAL_INPUT", L"OPEN_INPUT", L"ALWAYS_INPUT"};

PvP::PvP(const std::wstring& name, Framework::System& system, IJourney& journey,
    decltype(VorxenUIForCEGUI::GUI::CreatePvPGUI)& createGUI)
    : name(name), system(system), journey(journey), client(Net::ClientHolder::Instance().GetPvpClient()),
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
    gui->Update(seconds);
    return false;
}

void PvP::ShowError(const std::wstring& error, const std::wstring& detail) {
    gui->ShowMessageBox(L"$UI.PvP.Error." + error + L"$" + detail);
}

void PvP::ConnectServer(
    const std::string& address, int port, const std::wstring& key, const std::wstring& channelName) {
    if (client.Connect(address, port, key)) channel = channelName;
}

void PvP::Disconnect() {
    if (client.IsConnected()) Log(Level::Info, L"###PvP Server### Disonnect");
    client.Close();
}

void PvP::Connected(bool ok) {
    Log(Level::Info, L"###PvP Server### Connect%s", ok ? L"" : L" Failed");
    if (!ok) return void(journey.Refused(L"$UI.PvP.Error.ConnectionFailed$"));
    if (const TeamMember* user = client.GetUserInfo()) localMember = *user;
    room = {};
    journey.Reached(IJourney::Ask);
    gui->EnterChannel(channel);
}

void PvP::AuthFailed(uint32_t result) {
    Log(Level::Info, L"###PvP Server### AuthFailed");
    journey.Refused(GetRefusal(L"ConnectionFailed", result));
}

void PvP::Closed() {
    Log(Level::Info, L"###PvP Server### ConnectionClosed");
    journey.PvpLost();
}

void PvP::LeaveChannel() {
    if (!Net::ClientHolder::Instance().GetStageClient().IsConnected()) client.Close();
}

void PvP::RefreshChannelList() {
    auto& lobby = Net::ClientHolder::Instance().GetLobbyClient();
    lobby.Send(Net::Protocol::Lobby::ToServer::UpdateCharacter{}); // whose level opens some of them
    lobby.Send(Net::Protocol::Lobby::ToServer::ListPvpChannels{});
}

void PvP::RequestSquareList() {
    Net::ClientHolder::Instance().GetLobbyClient().Send(Net::Protocol::Lobby::ToServer::ListSquareStatus{});
}

void PvP::RequestRoomInfo(uint32_t roomId) { client.Send(ToServer::RoomInfo{roomId}); }

void PvP::SendOnce(const auto& wish) {
    constexpr std::chrono::milliseconds DoubleClick(500);
    const auto now = std::chrono::steady_clock::now();
    if (lastWish == wish.TypeName && now < lastSent + DoubleClick) return;
    lastWish = wish.TypeName;
    lastSent = now;
    client.Send(wish);
}

void PvP::CreateRoom(const PvpRoomInfo& info, const std::wstring& password) {
    SendOnce(ToServer::CreateRoom{password, info});
}

void PvP::ChangeRoomInfo(const PvpRoomInfo& info, const std::wstring& password) {
    client.Send(ToServer::ChangeRoomInfo{password, info});
}

void PvP::JoinRoomWithPassword(uint32_t roomId, const std::wstring& password) {
    client.Send(ToServer::JoinRoom{roomId, password});
    lastRoom = roomId;
}

void PvP::JoinRoomAsSpectator(uint32_t roomId) {
    client.Send(ToServer::JoinRoomAsSpectator{roomId});
    lastRoom = roomId;
}

void PvP::QuickJoin() { SendOnce(ToServer::QuickJoin{}); }

void PvP::QuitRoom() { SendOnce(ToServer::QuitRoom{}); }

void PvP::ChangeTeam(uint32_t team) { client.Send(ToServer::ChangeTeam{team}); }

void PvP::Ready() { SendOnce(ToServer::Ready{}); }

void PvP::RequestReady() { client.Send(ToServer::RequestReady{}); }

void PvP::Kick(const std::wstring& characterName) { client.Send(ToServer::Kick{characterName, true}); }

void PvP::StartGame(const StageLocation& map) { SendOnce(ToServer::StartGame{map}); }

void PvP::IntrusiveGame() { SendOnce(ToServer::IntrusiveGame{}); }

void PvP::Chat(const std::wstring& text, bool toTeam) {
    client.Send(ToServer::Chat{text, uint32_t(toTeam ? Constants::TeamChat : Constants::NormalChat)});
}

void PvP::RequestGuildMembers() { client.Send(ToServer::GarnoGuild::ListMembers{}); }

}
