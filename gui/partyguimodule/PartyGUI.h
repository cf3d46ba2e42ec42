#pragma once

#include "gui/partyguimodule/PartyListWindow.h"
#include "gui/partyguimodule/PartyPropertyWindow.h"
#include "gui/partyguimodule/PartyRoomPopup.h"
#include "gui/partyguimodule/messenger/KeskMessenger.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Party rooms: their windows, who is in the player's own, and its way into a stage. As long as it lives, it and its
// messenger are those of the GUI manager.
class PartyGUI : public IPartyGUI, BoxOwner, CommunityModule::IEventListener {
public:
    using Text = const std::wstring&;

    PartyGUI();
    void Update(float seconds);

    // IPartyGUI
    void SetServer(Text host, int port) override { community.SetServer(host, port); }
    void SetCharacter(const TeamMember& character) override;
    bool SendPrivate(Text name, Text text) override { return community.SendPrivate(name, text); }
    bool SendPrivateControl(Text name, const Community::ControlChatInfo& message) override {
        return community.SendPrivateControl(name, message);
    }
    bool SendRoomChat(Text text) override;
    void ReadWhispers() override;
    void QueryUser(Text name) override { community.QueryUser(name); }
    void NotifyGuildLevelUp(Text name, int guildId, uint8_t level) override {
        community.NotifyGuildLevelUp(name, guildId, level);
    }
    bool IsJoined() const override { return joined; }
    bool IsMaster() const override { return joined && community.IsRoomOwner(); }
    bool IsReady() const override { return community.user.state == PlayerInfo::Ready; }
    bool IsGameStartWaiting() const override { return gameStartWaiting; }
    void Invite(Text name) override;
    void LeaveParty() override;
    void ToggleListWindow() override;
    void ShowRoomWindow(bool shown) override;
    bool FocusRoomChat() override;
    bool CanStartGame(bool showMessages) override;
    bool PrepareStart(bool choosing) override;
    bool SendGameStart(const StageLocation& location) override;
    void CancelReadyIfMember() override;
    void SetKeepRoomOnStart() override { keepRoomOnStart = true; }

    // A stage has loaded, and it ends. Members follow their master at its start; only a change of square keeps the
    // room.
    void EnterStage(int gameType);
    void LeaveStage();

    void CloseWindows();

    // Class, levels, lives, PC room and licences of the local player.
    void SetLocalPlayer(const PlayerInfo& player);
    const PlayerInfo& GetLocalPlayer() const { return community.user; }
    const PartyPlayerRegistry& GetPlayers() const { return players; } // with him

    // What the windows ask for.
    void RequestRoomList() { community.RequestRoomList(); }
    void RequestRoomInfo(const CommunityRoomInfo& room);
    void OpenCreateWindow();
    void OpenChangeWindow();
    bool CreateRoom(const CommunityRoomInfo& wanted); // these two give false when they have refused
    bool ChangeRoom(const CommunityRoomInfo& wanted);
    void JoinRoom(const CommunityRoomInfo* room);
    void AnswerInvite(bool accepts);
    void SetReady(bool ready);
    void RequestReady();
    void ShowPlayerOptions(Text name);
    void RequestKickPartyPlayer(Text name);

    std::function<bool()> isReadyImpossible; // while his store is open

    Signal<> playersChanged;
    Signal<> startGameRequested, inviteRequested, pvpChannelsRequested;
    Signal<const StageLocation&, Text> createStage; // with this password
    Signal<Text> joinStage;                         // of this password
    Signal<Text> invited;                           // by this player, who waits for an answer

private:
    // These give the key of their refusal, or null.
    const wchar_t* CheckStart() const;
    const wchar_t* CheckGameStart(const StageLocation& location) const;

    // True when there is a refusal, which it shows.
    bool Refuse(const wchar_t* key);

    bool IsEverybodyReady() const;
    std::wstring GetNormalStagePassword() const;
    void StartGame(int gameType);
    void LeaveRoom();
    void OpenRoomForInvitees();
    void SetOwnState(PlayerInfo::State state);
    void ShowRoom();
    void Say(const wchar_t* key, Text name = {});

    // In PartyGUIEvents.cpp.
    void Connected(bool success) override;
    void Closed() override;
    void RequestFailed(Text key) override;
    void PrivateMessage(Text sender, Text text) override;
    void UserAbsent(Text name) override;
    void UserSearched(Text name, bool found) override { userSearched(name, found); }
    void RoomList(const std::vector<CommunityRoomInfo>& rooms) override;
    void RoomUsers(const PlayerInfo& player) override { previewWindow.AddPlayer(player); }
    bool IsBlocked(Text name) const override { return messenger.IsBlocked(name); }
    void Invited(Text inviter) override { invited(inviter); }
    void InviteFailed(Text name, int denial) override;
    void Joined() override;
    void Parted() override;
    void SentAway() override;
    void RoomInfoChanged() override { ShowRoom(); }
    void RoomLocked(bool locked) override;
    void RoomChat(Text sender, Text text) override;
    void UserList(const std::vector<std::wstring>& names) override;
    void UserJoined(Text name) override;
    void UserParted(Text name) override;
    void UserInfo(const PlayerInfo& player) override;
    void UserLicenses(Text name, const std::vector<StageLocation>& licenses) override;
    void MasterChanged(Text name) override;
    void Ready(Text name, bool ready) override;
    void ReadyRequested() override;
    void GameStartWaiting(bool waiting) override;
    void StartGame(int gameType, Text password) override;
    void FriendJoinState(Text name, bool online) override { messenger.list.FriendJoinState(name, online); }
    void FriendLevelUp(Text name, uint16_t level) override { messenger.list.FriendLevelUp(name, level); }
    void FriendAdded(Text name) override { messenger.list.FriendAdded(name); }
    void FriendOnline(Text name) override { messenger.list.FriendOnline(name); }
    void GuildLevelUp(Text name, int guildId, uint8_t level) override { guildLevelUp(name, guildId, level); }
    PlayerInfo& Acquire(Text name);

    CommunityModule community{*this};
    KeskMessenger messenger{community};
    PartyListWindow listWindow{*this};
    PartyPropertyWindow propertyWindow{*this};
    PartyRoomPopup roomWindow{*this};
    PartyPlayerPreviewWindow previewWindow;
    Serving<IPartyGUI> serving{*this};
    std::shared_ptr<void> listed = messenger.list.listed.Connect([this] { ReadWhispers(); });

    bool joined = false;   // ends with the stage, the channel a moment later
    bool inSquare = false; // elsewhere the stage's own party decides where to go
    PartyPlayerRegistry players;
    std::set<std::wstring, StringUtil::NameOrder> kickedNames;
    std::vector<std::wstring> invitees; // for whom the room is being opened
    bool roomUnlocked = true, gameStartWaiting = false, stageChosen = false, keepRoomOnStart = false;
    float sinceReadyRequest = INFINITY, sinceConnectionCheck = 0;
};

}
