#pragma once

#include "community/ControlMessages.h"
#include "community/IRC.h"
#include "community/PartyRecords.h"

#include <chrono>
#include <set>

namespace Kesk::Vorxen::Community {

// The topic of a room's channel holds category, title and levels: "3Dragon hunt{10&20}".
std::wstring RoomTopic(const CommunityRoomInfo& room);
void ReadRoomTopic(const std::wstring& topic, CommunityRoomInfo& room);

// Party rooms over IRC: a room is a channel, its owner the operator. Also carries whispers and the notices between
// friends. Players are known by their characters' names.
class CommunityModule : IRCC::IRC::IEventListener {
public:
    using Text = const std::wstring&;

    enum InviteDenial { NoResponse, NotInSquare, AlreadyInRoom, AlreadyInvited, Declined };
    enum GameType { NormalGame, PvpGame };
    enum PlaceType { Nowhere = 0, Square = 2, Stage = 3 };

    class IEventListener {
    public:
        using Text = const std::wstring&;

        virtual void Connected(bool /*success*/) {} // and logged in
        virtual void Closed() {}
        virtual void RequestFailed(Text /*messageKey*/) {}
        virtual void PrivateMessage(Text /*sender*/, Text) {}
        virtual void UserAbsent(Text /*name*/) {} // whom the player has written to, or invited
        virtual void UserSearched(Text /*name*/, bool /*found*/) {}
        virtual void RoomList(const std::vector<CommunityRoomInfo>&) {}
        virtual void RoomUsers(const PlayerInfo&) {} // one of those that RequestRoomInfo asked for
        virtual bool IsBlocked(Text /*name*/) const { return false; }
        virtual void Invited(Text /*inviter*/) {}
        virtual void InviteFailed(Text /*name*/, int /*denial*/) {}

        virtual void Joined() {}
        virtual void Parted() {}   // the local player left, or was kicked
        virtual void SentAway() {} // the local player was kicked; after Parted
        virtual void RoomInfoChanged() {}
        virtual void RoomLocked(bool) {}
        virtual void RoomChat(Text /*sender*/, Text) {}
        virtual void UserList(const std::vector<std::wstring>&) {}
        virtual void UserJoined(Text /*name*/) {}
        virtual void UserParted(Text /*name*/) {}
        virtual void UserInfo(const PlayerInfo&) {} // name, class, level, lives and PC room
        virtual void UserLicenses(Text /*name*/, const std::vector<StageLocation>&) {}
        virtual void MasterChanged(Text /*name*/) {}
        virtual void Ready(Text /*name*/, bool) {}
        virtual void ReadyRequested() {}
        virtual void GameStartWaiting(bool) {}
        virtual void StartGame(int /*gameType*/, Text /*password*/) {}
        virtual void MasterStartGame(uint32_t, uint32_t) {}

        virtual void FriendJoinState(Text /*name*/, bool /*online*/) {}
        virtual void FriendLevelUp(Text /*name*/, uint16_t /*level*/) {}
        virtual void FriendAdded(Text /*name*/) {}
        virtual void FriendOnline(Text /*name*/) {}
        virtual void GuildLevelUp(Text /*name*/, int /*guildId*/, uint8_t /*level*/) {}
        virtual bool IsReferencedBy(Text /*name*/) { return false; } // as a friend

    protected:
        ~IEventListener() = default;
    };

    explicit CommunityModule(IEventListener& listener) : listener(listener) {}

    void SetServer(Text host, int port);
    bool Connect(); // false while the user has no name
    void EnsureConnected();
    void Disconnect();
    bool IsConnected() const { return registered; }

    // Invitations are taken in a square only.
    void SetPlaceType(PlaceType type);

    bool IsJoined() const { return !room.channel.empty(); }
    bool IsRoomOwner() const { return IsJoined() && owner; }
    bool IsParting() const { return parting; }
    bool IsEntering() const { return entering != Entering::No; }
    const CommunityRoomInfo& GetRoom() const { return room; }
    const std::vector<std::wstring>& GetMembers() const { return members; } // as they have come

    void RequestRoomList();
    bool RequestRoomInfo(Text channel);
    bool Create(const CommunityRoomInfo& wanted); // false while the player is in a room, or without a server
    void Fix(const CommunityRoomInfo& wanted);
    void ChangeTitle(Text title, int lowLevel, int highLevel); // unused by the game
    void Join(const CommunityRoomInfo& listed, Text key);
    void Part();
    void Invite(Text name);
    void AnswerInvite(bool accept);
    void Kick(Text name);
    void Lock(bool locked);

    // To the room.
    void SendRoomChat(Text text);
    void SendUserInfo();
    void SendLicenses();
    void Ready(bool ready);
    void RequestReady() { SendAsOwner(controls.Build(L"REQUESTREADY")); }
    void PrepareStart(bool waiting) { SendAsOwner(controls.Build(L"PREPARESTART", waiting)); }
    void Start(GameType type, Text password) { SendAsOwner(controls.Build(L"START", int(type), password)); }
    void MasterStartGame(uint32_t a, uint32_t b) { SendAsOwner(controls.Build(L"MASTERSTARTGAME", a, b)); }

    // To anybody. Without a server they give false, and log in again.
    bool SendPrivate(Text name, Text text);
    bool SendPrivateControl(Text name, const ControlChatInfo& message);
    void QueryUser(Text name);
    void Who(Text mask);
    void AskOnline(Text name) { Notify(name, controls.Build(L"ISONLINE")); }
    void NotifyFriendAdded(Text name) { Notify(name, controls.Build(L"FRIENDADDED")); }
    void NotifyFriendJoinState(Text name, bool online) { Notify(name, controls.Build(L"FRIENDJOINSTATE", online)); }
    void NotifyFriendLevelUp(Text name, uint16_t level) { Notify(name, controls.Build(L"FRIENDLEVELUP", level)); }
    void NotifyGuildLevelUp(Text name, int guildId, uint8_t level) {
        Notify(name, controls.Build(L"GUILDLEVELUP", guildId, level));
    }

    PlayerInfo user; // the local player, as the others see him

    // Anybody can make the client answer, and a server throws out who sends too many lines. So in this time each friend
    // gets one answer, and all others one together, with a few in reserve; what else is asked is dropped.
    std::chrono::steady_clock::duration answerPause = std::chrono::seconds(3);

private:
    enum class Entering { No, Creating, Joining, Invited };

    bool RequireConnection();
    void SetUpRoom();
    void ForgetRoom();
    void SendToRoom(Text text);
    bool SendWhisper(Text name, Text text);
    void SendAsOwner(Text text);
    void Notify(Text name, Text text);
    void DenyInvite(Text name, InviteDenial denial);
    bool MayAnswer(Text friendName = {});

    // In CommunityModuleEvents.cpp.
    std::vector<ControlMessageParser::Row> ListControlMessages();
    void CM_UserLicenses(Text name, const ControlMessageParser::Arguments& arguments);
    bool IsRoom(Text channel) const { return IsJoined() && channel == room.channel; }
    void RemoveMember(Text name);
    void Connected(bool success) override;
    void Closed() override;
    void MSG_Error(Text text) override;
    void MSG_ClientServer(int code, Text text) override;
    void MSG_RPL(int code, Text text) override;
    void MSG_ERR(int code, Text text) override;
    void MSG_Notice(Text nick, Text text) override;
    void MSG_PrivateMessage(Text nick, Text text) override;
    void MSG_ChannelMessage(Text channel, Text nick, Text text) override;
    void MSG_WhoisUser(Text nick) override;
    void MSG_NoSuchNick(Text nick) override;
    void MSG_ChannelList(const std::vector<IRCC::ChannelListEntry>& entries) override;
    void MSG_Invite(Text nick, Text channel) override;
    void MSG_JoinSelf(Text channel) override;
    void MSG_Names(Text channel, const std::vector<IRCC::ChannelMember>& listed) override;
    void MSG_Join(Text channel, Text nick) override;
    void MSG_PartSelf(Text channel) override;
    void MSG_Part(Text channel, Text nick) override;
    void MSG_Quit(Text nick, Text) override;
    void MSG_Kick(Text kicker, Text channel, Text nick) override;
    void MSG_Topic(Text channel, Text topic, Text) override { MSG_TopicReply(channel, topic); }
    void MSG_TopicReply(Text channel, Text topic) override;
    void MSG_ModeInvisible(Text channel, Text, bool plus) override;
    void MSG_ModeLimit(Text channel, Text, bool plus, int limit) override;
    void MSG_ModeKey(Text channel, Text, bool plus, Text key) override;
    void MSG_ModeOperator(Text channel, Text, bool plus, Text target) override;

    IEventListener& listener;
    IRCC::IRC irc{*this};
    const ControlMessageParser controls{L'!', ListControlMessages()};
    bool registered = false;
    std::optional<std::chrono::steady_clock::time_point> lastRetry;
    std::map<std::wstring, std::chrono::steady_clock::time_point, StringUtil::NameOrder> nextAnswers; // by friend

    std::optional<std::wstring> queriedName;
    std::set<std::wstring, StringUtil::NameOrder> addressed; // if they are offline, the player is told
    std::optional<int> listsSkipped;                         // requests dropped while a list is awaited

    struct Invitation {
        std::wstring inviter, channel;
    };
    std::optional<Invitation> invitation;
    PlaceType placeType = Square;

    CommunityRoomInfo room; // without a channel until it is joined
    Entering entering = Entering::No;
    bool owner = false, parting = false;
    std::wstring master; // empty while none is known
    std::vector<std::wstring> members;
    std::map<std::wstring, std::vector<StageLocation>> comingLicenses; // of those who send theirs in parts
};

// Licences travel in messages of so many at most; each says which part of the list it is.
constexpr size_t LicensesPerMessage = 30;
enum LicensePart { AllLicenses = 1, FirstLicenses = 2, MoreLicenses = 4, LastLicenses = 8 };

}
