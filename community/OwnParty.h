#pragma once

#include "base/Wait.h"
#include "community/FriendList.h"
#include "net/protocol/PlayerRecords.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Community {

// The party room that the player is in: who is with him, who is ready, and their way into a stage. Friends and whispers
// share its connection.
class OwnParty : CommunityModule::IEventListener {
public:
    using Text = const std::wstring&;
    using Rooms = std::vector<CommunityRoomInfo>;

    explicit OwnParty(Net::ServerClient& lobby) : friends(lobby, community) {
        community.SetPlaceType(CommunityModule::Nowhere);
    }
    void Update(float seconds);

    // Class, levels, lives, PC room and licences of the local player change while he plays.
    void SetCharacter(const TeamMember& character);
    void SetLocalPlayer(const PlayerInfo& player);
    const PlayerInfo& GetLocalPlayer() const { return community.user; }

    // When a stage has loaded, and when it ends. The members then follow their master there, and the room closes,
    // unless the party only changes squares.
    void EnterStage(int gameType);
    void LeaveStage();
    void SetKeepRoomOnStart() { keepRoomOnStart = true; }

    bool IsJoined() const { return joined; }
    bool IsMaster() const { return joined && community.IsRoomOwner(); }
    bool IsReady() const { return community.user.state == PlayerInfo::Ready; }
    bool IsGameStartWaiting() const { return gameStartWaiting; }
    const PartyPlayerRegistry& GetPlayers() const { return players; } // the local player included
    CommunityRoomInfo GetRoom() const;

    // Where these give false they have refused, and said why.
    bool CreateRoom(const CommunityRoomInfo& wanted);
    bool ChangeRoom(const CommunityRoomInfo& wanted);
    bool CanJoin(const CommunityRoomInfo* room);
    bool CanStartGame(bool showMessages) { return showMessages ? !Refuse(CheckStart()) : !CheckStart(); }
    bool PrepareStart(bool choosing);
    bool SendGameStart(const StageLocation& location); // or the party has no say in it
    bool SendRoomChat(Text text);                      // or the player is in no room

    void LeaveParty();
    void Invite(Text name); // opens a room first if need be
    void AnswerInvite(bool accepts);
    void RequestKickPartyPlayer(Text name);
    void SetReady(bool ready);
    void CancelReadyIfMember();
    void RequestReady();

    CommunityModule community{*this};
    FriendList friends;
    std::function<bool()> isReadyImpossible; // while the player's store is open

    Signal<> changed, entered;                               // the second one comes before the first
    Signal<Text> notice;                                     // translated, for the room's chat
    Signal<Text, Text> roomChat, whispered;                  // sender and text
    Signal<Text, const Locale::Parameters::Values&> message; // for a box, by its key
    Signal<Text> invited;                                    // by this player, who waits for an answer
    Signal<const StageLocation&, Text> createStage;          // with this password
    Signal<Text> joinStage;                                  // of this password

    // Answers to what was asked of the server.
    Signal<bool> connected; // or not
    Signal<> requestFailed; // before the message that says why
    Signal<const Rooms&> roomsListed;
    Signal<const PlayerInfo&> roomUser;
    Signal<Text, bool> userSearched;
    Signal<Text> userAbsent;
    Signal<Text, int, uint8_t> guildLevelUp;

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
    void Changed();
    void Say(const wchar_t* key, Text name = {}) { notice(name + Locale::LocalizeText(key)); }

    // In OwnPartyEvents.cpp.
    void Connected(bool success) override;
    void Closed() override;
    void RequestFailed(Text key) override;
    void PrivateMessage(Text sender, Text text) override { whispered(sender, text); }
    void UserAbsent(Text name) override;
    void UserSearched(Text name, bool found) override { userSearched(name, found); }
    void RoomList(const Rooms& rooms) override { roomsListed(rooms); }
    void RoomUsers(const PlayerInfo& player) override { roomUser(player); }
    bool IsBlocked(Text name) const override { return friends.IsBlocked(name); }
    void Invited(Text inviter) override { invited(inviter); }
    void InviteFailed(Text name, int denial) override;
    void Joined() override;
    void Parted() override;
    void SentAway() override { Refuse(L"Party_SentAway"); }
    void RoomInfoChanged() override { Changed(); }
    void RoomLocked(bool locked) override;
    void RoomChat(Text sender, Text text) override { roomChat(sender, text); }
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
    void FriendJoinState(Text name, bool online) override { friends.FriendJoinState(name, online); }
    void FriendLevelUp(Text name, uint16_t level) override { friends.FriendLevelUp(name, level); }
    void FriendAdded(Text name) override { friends.FriendAdded(name); }
    void FriendOnline(Text name) override { friends.FriendOnline(name); }
    bool IsReferencedBy(Text name) override { return friends.IsReferencedBy(name); }
    void GuildLevelUp(Text name, int guildId, uint8_t level) override { guildLevelUp(name, guildId, level); }

    bool joined = false;   // ends with the stage, the channel a moment later
    bool inSquare = false; // elsewhere the stage's own party decides where to go
    PartyPlayerRegistry players;
    std::set<std::wstring, StringUtil::NameOrder> kickedNames;
    std::vector<std::wstring> invitees; // for whom the room is being opened
    bool roomUnlocked = true, gameStartWaiting = false, stageChosen = false, keepRoomOnStart = false;
    Wait readyRequestDelay;
    float sinceConnectionCheck = 0;
};

}
