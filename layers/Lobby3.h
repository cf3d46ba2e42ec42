#pragma once

#include "Framework/ILayer.h"
#include "base/Wait.h"
#include "gui/lobby/ILobbyGUI.h"
#include "layers/IJourney.h"
#include "layers/ThemeMusic.h"
#include "net/protocol/LobbyClient.h"
#include "runtime/input/IInputSystem.h"
#include "session/Session.h"

namespace Kesk::Vorxen::MirvoBase::Info {
struct ServerInfo;
}

namespace Kesk::Vorxen::Mirvo::Layers {

struct LobbyRequest;

// What comes before the first stage: logging in, choosing a character and where to play. It goes on serving behind the
// other layers, which reach the lobby server through it.
class Lobby3 : public Framework::ILayer,
               VorxenUIForCEGUI::GUI::ILobbyGUI::IEventListener,
               Net::LobbyClient::IEventListener,
               Input::IInputListener {
public:
    using GUI = VorxenUIForCEGUI::GUI::ILobbyGUI;

    Lobby3(const std::wstring& name, Framework::System& system, IJourney& journey,
        decltype(VorxenUIForCEGUI::GUI::CreateLobbyGUI)& createGUI = VorxenUIForCEGUI::GUI::CreateLobbyGUI);
    ~Lobby3() override;

    const std::wstring& GetName() const override { return name; }
    bool Update(Framework::System& system, float seconds) override;
    bool Show() override;
    bool Hide() override;

    // In every frame, also behind other layers.
    void UpdateWait(float seconds);

    // Asks the server for a place there. When the player stops waiting, his hero is deselected: the server answers in
    // order, so no late answer can follow once he selects one again.
    void Join(const Destination& destination);
    void JoinPvPChannel(const std::wstring& channel);

    void QuitSelectStage() override;
    void RequestUpdateCharacter();

    void Whisper(const std::wstring& character, const std::wstring& text);
    void OneToOneChat(const std::wstring& character, const std::wstring& text);
    void AddFriend(const std::wstring& character);
    void RemoveFriend(const std::wstring& character);
    void FriendMemo(const std::wstring& character, const std::wstring& memo);

private:
    using ServerInfo = MirvoBase::Info::ServerInfo;

    void BindConnection();
    void BindCharacters();
    void BindPlaces();

    // The player waits for an answer of the server. One thing at a time.
    void Await(const LobbyRequest& request);
    void EndWait();

    // Sends what the player wants, unless he waits already or the server is gone.
    template <class Message> bool Ask(const LobbyRequest& request, const Message& message);
    void ShowMessage(const std::wstring& text) { gui->ShowMessageBox(text, GUI::MsgType::Notice); }
    void ShowError(const std::wstring& text) { gui->ShowMessageBox(text, GUI::MsgType::Error); }

    // What the player does on the lobby's pages.
    void GoTo(const Destination& destination) override { journey.GoTo(destination); }
    void Auth(uint8_t serverCode, const std::wstring& account, const std::string& password) override;
    void Auth(const std::wstring& account, const std::string& password) override;
    bool BeginLogIn(const std::wstring& account);
    void LogIn(const ServerInfo& server, const std::wstring& account, const std::string& password);
    void Terminate() override;
    bool IsConnected() const override { return client.IsConnected(); }
    void CreateCharacter(const std::wstring& character, int32_t classType) override;
    void DeleteCharacter(const std::wstring& character) override;
    void SelectCharacter(const std::wstring& character) override;
    void OnInputEvent(const std::wstring& set, const std::wstring& text) override;

    void SocketConnected(bool ok) override;
    void SocketDisconnected() override;
    void AliveReceived(const Net::Protocol::Lobby::FromServer::Alive& alive) override { client.Send(alive); }
    void LobbyError(int32_t message, const std::wstring& parameter);
    bool IsLoggingOut() const; // as the player wishes
    void LoggedOut();
    void LeaveCommunity();

    TeamMember* FindCharacter(const std::wstring& character);
    void CharacterDeleted(const std::wstring& character);
    void CharacterSelected(const std::wstring& character);
    void CharacterDeselected();
    void UpdateCharacter(const TeamMember& recent);
    void ListSquareStatus();

    const std::wstring name;
    Framework::System& system;
    Session& session = *system.session;
    IJourney& journey;
    Net::LobbyClient& client;
    ThemeMusic music;
    bool shown = false;

    const LobbyRequest* request = nullptr; // the last one
    Wait wait;

    bool versionMismatch = false;
    std::wstring wantedChannel;
    Wait channelDelay;

    std::unique_ptr<GUI> gui;
    Kesk::Net::Bindings bindings{client.GetParser()};
};

}
