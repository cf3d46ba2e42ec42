#pragma once

#include "gui/pvp/IPvPGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The channel is still without rooms: whoever enters it is told so and taken back.
class ConcretePvPGUI : public IPvPGUI {
public:
    explicit ConcretePvPGUI(IEventListener& listener) : listener(listener) {}
    ~ConcretePvPGUI() override;

    void Show() override;
    void Hide() override;
    void Update(float) override {}
    void ProcessKeyCommand(const std::wstring&) override {}
    void ShowMessageBox(const std::wstring& text) override;
    void ShowTimerMessageBox(const std::wstring& text, float seconds) override;
    void HideTimerMessageBox() override;

    void SetChannelList(const std::vector<PvpChannelInfo>&) override {}
    void EnterChannel(const std::wstring&) override {}
    void SetRoomList(const std::vector<PvpRoomInfo>&, const std::vector<TeamMember>&,
        const std::vector<std::pair<uint32_t, uint32_t>>&) override {}
    void AddRoom(const PvpRoomInfo&) override {}
    void RemoveRoom(uint32_t) override {}
    void SetRoomStatus(uint32_t, uint32_t) override {}
    void SetRoomMemberCount(uint32_t, uint32_t, uint32_t) override {}
    void UserEntered(const TeamMember&, uint32_t) override {}
    void InformedUserLeaved(const std::wstring&, uint32_t) override {}
    void AskRoomPassword() override {}
    void ShowQuickJoinFailed() override {}
    void AskSpectatorIntrusion() override {}

    void EnterCreatedRoom(uint32_t, const PvpRoomInfo&) override {}
    void EnterRoom(const PvpRoomInfo&, const Teams&, const std::vector<TeamMember>&) override {}
    void LeaveRoom() override {}
    void ShowRoomInfo(const PvpRoomInfo&, const Teams&, const std::vector<TeamMember>&) override {}
    void ChangeRoomInfo(const PvpRoomInfo&) override {}
    void ChangeRoomOwner(const std::wstring&) override {}
    void AddRoomUser(const TeamMember&, uint32_t) override {}
    void RemoveRoomUser(const std::wstring&) override {}
    void SetPlayerTeam(const std::wstring&, uint32_t) override {}
    void SetReady(const std::wstring&, bool) override {}
    void ResetReady() override {}
    bool IsUserInRoom(const std::wstring&) const override { return false; }
    bool IsSpectator(const std::wstring&) const override { return false; }
    void SetGameStarted() override {}
    bool IsGamePlaying() const override { return false; }
    void AskRoomSpectatorIntrusion() override {}
    void SetMissionCleared() override {}
    void Chat(const std::wstring&, const std::wstring&, uint32_t) override {}
    void SetGuildPlayer(const GarnoGuildInfo&, const std::wstring&) override {}
    void SetGuildMembers(const GuildMembers&) override {}

private:
    IEventListener& listener;
    int timerMessageBox = 0, notice = 0;
};

}
