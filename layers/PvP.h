#pragma once

#include "Framework/ILayer.h"
#include "gui/pvp/Room.h"
#include "layers/IJourney.h"
#include "layers/ThemeMusic.h"
#include "net/protocol/PvpClient.h"
#include "runtime/input/IInputSystem.h"

#include <chrono>

namespace Kesk::Vorxen::Mirvo::Layers {

// The lobby of the PvP game: a channel with its rooms, from which a game starts. The connection stays during the game.
class PvP : public Framework::ILayer,
            VorxenUIForCEGUI::GUI::IPvPGUI::IEventListener,
            Net::PvpClient::IEventListener,
            Input::IInputListener {
public:
    using GUI = VorxenUIForCEGUI::GUI::IPvPGUI;

    PvP(const std::wstring& name, Framework::System& system, IJourney& journey,
        decltype(VorxenUIForCEGUI::GUI::CreatePvPGUI)& createGUI = VorxenUIForCEGUI::GUI::CreatePvPGUI);
    ~PvP() override;

    const std::wstring& GetName() const override { return name; }
    bool Update(Framework::System& system, float seconds) override;
    bool Show() override;
    bool Hide() override;

    // Enters the channel as soon as the server has let the player in.
    void ConnectServer(const std::string& address, int port, const std::wstring& key, const std::wstring& channelName);
    bool IsConnected() const { return client.IsConnected(); }
    void Disconnect();
    const VorxenUIForCEGUI::GUI::Room& GetRoom() const override { return room; }

private:
    void BindChannel();
    void BindRooms();
    void BindGame();
    void EnterRoom(const PvpRoomInfo& info, const GUI::Teams& teams, const std::vector<TeamMember>& spectators);

    void SendOnce(const auto& wish); // a double click counts once, however far the server is

    void ShowError(const std::wstring& error, const std::wstring& detail = L"");
    static std::wstring GetRefusal(const std::wstring& request, uint32_t result);
    void ShowRefusal(const std::wstring& request, uint32_t result);

    void Connected(bool ok) override;
    void Closed() override;
    void AuthFailed(uint32_t result) override;

    void OnInputEvent(const std::wstring&, const std::wstring& text) override { gui->ProcessKeyCommand(text); }

    // What the player does in the lobby.
    void RefreshChannelList() override;
    void LeaveChannel() override;
    void RequestSquareList() override;
    void GoTo(const Destination& destination) override { journey.GoTo(destination); }
    void RequestRoomInfo(uint32_t roomId) override;
    void CreateRoom(const PvpRoomInfo& info, const std::wstring& password) override;
    void ChangeRoomInfo(const PvpRoomInfo& info, const std::wstring& password) override;
    void JoinRoom(uint32_t roomId) override { JoinRoomWithPassword(roomId, L""); }
    void JoinRoomWithPassword(uint32_t roomId, const std::wstring& password) override;
    void JoinRoomAsSpectator(uint32_t roomId) override;
    void JoinLastRoomAsSpectator() override { JoinRoomAsSpectator(lastRoom); }
    void QuickJoin() override;
    void QuitRoom() override;
    void ChangeTeam(uint32_t team) override;
    void Ready() override;
    void RequestReady() override;
    void Kick(const std::wstring& characterName) override;
    void StartGame(const StageLocation& map) override;
    void IntrusiveGame() override;
    void Chat(const std::wstring& text, bool toTeam) override;
    void RequestGuildMembers() override;
    const TeamMember& GetMyPlayerInfo() const override { return localMember; }

    const std::wstring name;
    Framework::System& system;
    IJourney& journey;
    Net::PvpClient& client;
    ThemeMusic music;

    std::wstring channel;
    TeamMember localMember;
    VorxenUIForCEGUI::GUI::Room room;
    uint32_t lastRoom = 0;
    std::wstring lastWish;
    std::chrono::steady_clock::time_point lastSent;

    std::unique_ptr<GUI> gui;
    Kesk::Net::Bindings bindings{client.GetParser()};
};

}
