/*
 * Ties the windows of the PvP lobby together and holds the state they share: the channel's users,
 * the previewed room and the invitations under way. The windows report clicks through callbacks or
 * straight to the listener, and the answers come back through the overridden methods. The members
 * are built in the order of their declaration, and several of them use earlier ones in their
 * initializers, so that order must be kept.
 */
#pragma once

#include "gui/pvp/Channel.h"
#include "gui/pvp/PvPChannelSelect.h"
#include "gui/pvp/PvPChattingDlg.h"
#include "gui/pvp/PvPRoom.h"
#include "gui/pvp/PvPRoomCreate.h"
#include "gui/pvp/PvPRoomList.h"
#include "gui/pvp/PvPSquareSelect.h"
#include "gui/pvp/PvPSystemMenu.h"
#include "gui/pvp/PvPUserInfo.h"

namespace Kesk::Vorxen::Community {
struct ControlChatInfo;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The frame of the PvP lobby: it turns the pages, and keeps the lists of users up to date.
class ConcretePvPGUI : public IPvPGUI {
public:
    ConcretePvPGUI(Framework::System& system, IEventListener& listener);

    void Show() override;
    void Hide() override;
    void Update(float) override {}
    void ProcessKeyCommand(const std::wstring& command) override;
    void ShowMessageBox(const std::wstring& text) override;

    void EnterChannel(const std::wstring& name) override;
    void SetRoomList(const std::vector<PvpRoomInfo>& rooms, const std::vector<TeamMember>& users,
        const std::vector<std::pair<uint32_t, uint32_t>>& counts) override;
    void AddRoom(const PvpRoomInfo& info) override { roomList.AddRoom(info); }
    void RemoveRoom(uint32_t roomId) override;
    void SetRoomStatus(uint32_t roomId, uint32_t status) override;
    void SetRoomMemberCount(uint32_t roomId, uint32_t players, uint32_t spectators) override {
        roomList.SetRoomUserCount(roomId, players, spectators);
    }
    // Implemented without regard to fromRoom: whoever enters is listed as being in no room.
    void UserEntered(const TeamMember& user, uint32_t fromRoom) override;
    void InformedUserLeaved(const std::wstring& name, uint32_t toRoom) override;
    void AskRoomPassword(uint32_t roomId) override { roomList.AskPassword(roomId); }
    void ShowQuickJoinFailed() override;
    void AskSpectatorIntrusion(uint32_t roomId) override { roomList.AskSpectate(roomId); }

    void ShowRoomInfo(const PvpRoomInfo& info, const Teams& teams, const std::vector<TeamMember>& spectators) override;
    void ChangeRoomInfo(const PvpRoomInfo& info) override;
    void TurnPage() override;
    void RefreshRoom() override;

    void SetGameStarted() override;
    void AskRoomSpectatorIntrusion() override;
    // Enables the room window again, the counterpart of SetGameStarted.
    void SetMissionCleared() override { roomWindow.SetGameRunning(false); }

    void Chat(const std::wstring& name, const std::wstring& text, uint32_t chatType) override;
    void SetGuildPlayer(const GarnoGuildInfo& guild, const std::wstring& name) override;
    void SetGuildMembers(const GuildMembers&) override {}

private:
    // Steps back by one level, from the room to the channel or from the channel to the selection
    // of channels.
    void Exit();
    void ShowUsers();
    void ShowGuildMates();
    void Preview(uint32_t roomId);

    // In ConcretePvPGUIUserMenu.cpp.
    const TeamMember* FindUser(const std::wstring& name) const;
    void ShowUserMenu(const std::wstring& name);
    void Kick(const std::wstring& name);
    void Invite(const std::wstring& name);
    // Takes the answer to the query that Invite sends. It arrives as a signal, and only while the
    // lobby is shown.
    void SendInvitation(const std::wstring& name, bool online);
    void ShowUserInfo(const std::wstring& name);
    void ProcessControlChat(const std::wstring& sender, const Community::ControlChatInfo& chat);

    Framework::System& system;
    IEventListener& listener;
    // Whether key commands are heeded. It is also false during a game, when the windows may still
    // be visible.
    bool shown = false;
    // Bound once, to the object that the listener returns at construction. The listener must
    // therefore change that object in place and keep it alive as long as this one. It is declared
    // after listener because its initializer uses it.
    const Room& room = listener.GetRoom();
    Channel channel;
    uint32_t previewRoom = 0; // whose members the tab shows while the player is in none
    // The box of the latest invitation. While it is shown further invitations open no box, and
    // joining a room closes it.
    int invitation = 0;
    // Invite adds a name and SendInvitation takes it out again. An answer about a name that is not
    // here was not asked for by Invite and is ignored.
    std::set<std::wstring> invitees; // until it is known whether they are online

    UserMenu showMenu = [this](const std::wstring& name) { ShowUserMenu(name); };
    // Refers to squareSelect, which is built further down. That works because the function runs
    // only on a click, when all members exist. Both functions stand above the windows that are
    // given them.
    std::function<void()> chooseSquare = [this] { squareSelect.ShowModal(); };

    Dialog root;
    // Both are parts of root's layout, so root has to be built before them, and the tabs and
    // windows that lie in them after.
    View base = root.At(L"/Page/PvPBase"), tabs = base.At(L"/InfoTabControl");
    PvpUserListTab channelUsers{tabs, L"PvpChannelUserTab", showMenu}, roomUsers{tabs, L"PvpRoomUserTab", showMenu};
    PvpUserListTab spectators{tabs, L"PvpSpectatorUserTab", showMenu}, guildUsers{tabs, L"pvpGuildUserTab", showMenu};
    PvpRoomInfoTab roomInfo{tabs};
    PvPRoomList roomList{base, listener, [this] { roomCreate.OpenForCreate(); }};
    // Shares the same room object, so it needs no copy of the data, only a call to RefreshRoom
    // when something has changed.
    PvPRoom roomWindow{base, room, listener, showMenu, [this] { roomCreate.OpenForChange(room); }};
    PvPChattingDlg chat{base, listener};
    PvPRoomCreate roomCreate{listener};
    PvPChannelSelect channelSelect{listener, chooseSquare};
    PvPSquareSelect squareSelect{listener};
    PvPSystemMenu systemMenu{listener, chooseSquare};
    PvPUserInfo userInfo;
    // Stands last and is therefore destroyed first, which cuts the signals off before the windows
    // that their handlers reach are gone.
    std::vector<std::shared_ptr<void>> heard; // while it is shown
};

}
