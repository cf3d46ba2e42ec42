#include "layers/PvP.h"

#include "base/Log.h"
#include "gui/core/GUIManager.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/Constants.h"
#include "net/protocol/Errors.h"
#include "net/protocol/pvp/Connection.h"
#include "net/protocol/pvp/Rooms.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Pvp;
using VorxenUIForCEGUI::GUIManager;

constexpr const wchar_t* InputSets[] = {L"UI_INPUT", L"GLOBAL_INPUT", L"OPEN_INPUT", L"ALWAYS_INPUT"};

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
