#pragma once

#include "community/OwnParty.h"
#include "gui/partyguimodule/PartyListWindow.h"
#include "gui/partyguimodule/PartyPropertyWindow.h"
#include "gui/partyguimodule/PartyRoomPopup.h"
#include "gui/partyguimodule/messenger/KeskMessenger.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Community::OwnParty;

// The windows of the party rooms and of the player's own. GetParty() and GetMessenger() give it and its messenger as
// long as it lives.
class PartyGUI : public IPartyGUI, BoxOwner {
public:
    using Text = const std::wstring&;

    PartyGUI();
    void Update(float seconds);

    // IPartyGUI
    void SetServer(Text host, int port) override { party.community.SetServer(host, port); }
    void SetCharacter(const TeamMember& character) override { party.SetCharacter(character); }
    bool SendPrivate(Text name, Text text) override { return party.community.SendPrivate(name, text); }
    bool SendPrivateControl(Text name, const Community::ControlChatInfo& message) override {
        return party.community.SendPrivateControl(name, message);
    }
    bool SendRoomChat(Text text) override { return party.SendRoomChat(text); }
    void ReadWhispers() override;
    void QueryUser(Text name) override { party.community.QueryUser(name); }
    void NotifyGuildLevelUp(Text name, int guildId, uint8_t level) override {
        party.community.NotifyGuildLevelUp(name, guildId, level);
    }
    bool IsJoined() const override { return party.IsJoined(); }
    bool IsMaster() const override { return party.IsMaster(); }
    bool IsReady() const override { return party.IsReady(); }
    bool IsGameStartWaiting() const override { return party.IsGameStartWaiting(); }
    void Invite(Text name) override { party.Invite(name); }
    void LeaveParty() override { party.LeaveParty(); }
    void ToggleListWindow() override;
    void ShowRoomWindow(bool shown) override;
    bool FocusRoomChat() override;
    bool CanStartGame(bool showMessages) override { return party.CanStartGame(showMessages); }
    bool PrepareStart(bool choosing) override { return party.PrepareStart(choosing); }
    bool SendGameStart(const StageLocation& location) override { return party.SendGameStart(location); }
    void CancelReadyIfMember() override { party.CancelReadyIfMember(); }
    void SetKeepRoomOnStart() override { party.SetKeepRoomOnStart(); }

    // A stage has loaded, and it ends.
    void EnterStage(int gameType);
    void LeaveStage();

    void CloseWindows();

    // What the windows ask for.
    void RequestRoomInfo(const CommunityRoomInfo& room);
    void OpenCreateWindow();
    void OpenChangeWindow();
    void JoinRoom(const CommunityRoomInfo* room);
    void ShowPlayerOptions(Text name);

    OwnParty party;
    Signal<> startGameRequested, inviteRequested, pvpChannelsRequested;

private:
    void ShowRoom();
    void PrivateMessage(Text sender, Text text);
    void RoomChat(Text sender, Text text);

    KeskMessenger messenger{party.friends, party.community};
    PartyListWindow listWindow{*this};
    PartyPropertyWindow propertyWindow{party};
    PartyRoomPopup roomWindow{*this};
    PartyPlayerPreviewWindow previewWindow;
    std::vector<Dialog*> leftOpen; // with the last stage, for a party that only changes squares
    Serving<IPartyGUI> serving{*this};
    std::vector<std::shared_ptr<void>> heard;
};

}
