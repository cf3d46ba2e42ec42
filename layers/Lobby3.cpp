/*
 * Owns the lobby's GUI and drives the shared lobby client from construction to destruction, shown
 * or not. Show and Hide switch the GUI and the music, while the connection stays. A wait for the
 * server runs from Await to EndWait, and UpdateWait ends it when the time is up, guided by the
 * request that Await stored. Whispers and changes to friends are sent without any wait.
 */
#include "layers/Lobby3.h"

#include "base/Log.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"
#include "layers/LobbyRequest.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/Constants.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Community.h"
#include "net/protocol/lobby/Places.h"
#include "publisher/GarnoManager.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Lobby;
using VorxenUIForCEGUI::GetGuild, VorxenUIForCEGUI::GetMessenger, VorxenUIForCEGUI::GUIManager;

Lobby3::Lobby3(const std::wstring& name, Framework::System& system, IJourney& journey,
    decltype(VorxenUIForCEGUI::GUI::CreateLobbyGUI)& createGUI)
    : name(name), system(system), journey(journey), client(Net::ClientHolder::Instance().GetLobbyClient()),
      gui(createGUI(system, *this)) {
    client.SetListener(this);
    system.input->AddListener(L"LO_INPUT", this);
    BindConnection();
    BindCharacters();
    BindPlaces();
}

Lobby3::~Lobby3() {
    // The listener goes first, so that closing the connection can't call back into a layer that is
    // being destroyed.
    client.SetListener(nullptr);
    client.Close();
    system.input->RemoveListener(L"LO_INPUT", this);
    GarnoManager::GarnoManager::Instance().LogoutVirtual();
    LeaveCommunity();
    GetGuild().Reset();
}

bool Lobby3::Show() {
    Log(Level::Info, L"Lobby Shown");
    shown = true;
    system.input->ResetLayout();
    system.input->LoadLayout(L"KeyInput_MirvoLobby.xml");
    RequestUpdateCharacter();
    GUIManager::Instance().HideLoading();
    gui->Show();
    music.Play(*system.audio);
    return false;
}

bool Lobby3::Hide() {
    Log(Level::Info, L"Lobby Hidden");
    shown = false;
    music.Stop();
    gui->Hide();
    return false;
}

bool Lobby3::Update(Framework::System&, float seconds) {
    gui->Update(seconds);
    return false;
}

void Lobby3::OnInputEvent(const std::wstring&, const std::wstring& text) {
    if (text != L"Snapshot") return;
    std::wstring file = GUIManager::Instance().TakeScreenShot();
    Locale::Parameters parameters{{L"Runtime.SnapShotFileName", file}};
    // An empty file name means that the picture wasn't saved.
    ShowMessage(
        file.empty() ? L"$UI.Global.MessageBox.Lobby_Faield_Snapshot$" : L"$UI.Global.MessageBox.Lobby_SaveSnapshot$");
}

void Lobby3::Await(const LobbyRequest& next) {
    if (next.logText) Log(Level::Trace, L"%s", next.logText);
    // Only the address is kept, and UpdateWait reads it at a timeout: the request must outlive the
    // wait.
    request = &next;
    wait.Begin(next.seconds);
    gui->ShowTimerMessageBox(next.waitText, next.seconds);
}

void Lobby3::EndWait() {
    wait.End();
    gui->HideTimerMessageBox();
}

void Lobby3::UpdateWait(float seconds) {
    // Has its own clock and is tested before the wait, so the delayed join goes out even when
    // nothing else is awaited.
    if (channelDelay.Update(seconds)) client.Send(ToServer::JoinPvpChannel{wantedChannel});
    if (!wait.Update(seconds)) return;
    Log(Level::Info, L"Lobby Connect TimeOut : waitEvent(%d)", request->code);
    EndWait();
    client.Send(ToServer::DeselectCharacter{});
    // On the threshold a timeout ends the connection; at any later request the connection stays,
    // and the pages return only if the lobby is in front. The error is shown in each case.
    if (request->onTheThreshold) { // the server may take connections and say nothing
        client.Close();
        LoggedOut();
    } else if (shown) gui->Show();
    ShowError(L"$UI.Global.MessageBox.Lobby_TimeOut_DisConnected$");
}

void Lobby3::LeaveCommunity() {
    GetGuild().DisconnectGuildChat();
    GetMessenger().ResetMessenger();
}

void Lobby3::Whisper(const std::wstring& character, const std::wstring& text) {
    // Whisper and one-to-one chat share this message, and only the type tells them apart.
    client.Send(ToServer::Chat{Constants::WhisperChat, character, text});
}

void Lobby3::OneToOneChat(const std::wstring& character, const std::wstring& text) {
    client.Send(ToServer::Chat{Constants::OneToOneChat, character, text});
}

void Lobby3::AddFriend(const std::wstring& character) { client.Send(ToServer::AddFriend{character}); }

void Lobby3::RemoveFriend(const std::wstring& character) { client.Send(ToServer::RemoveFriend{character}); }

void Lobby3::FriendMemo(const std::wstring& character, const std::wstring& memo) {
    client.Send(ToServer::FriendMemo{character, memo});
}

}
