// What the community module does with all that comes from the server.

#include "base/Find.h"
#include "base/Log.h"
#include "community/CommunityModule.h"

namespace Kesk::Vorxen::Community {

using Arguments = ControlMessageParser::Arguments;

std::vector<ControlMessageParser::Row> CommunityModule::ListControlMessages() {
    ControlMessageParser::Permission anybody;
    auto inRoom = [this](Text) { return IsJoined(); };
    auto fromMaster = [this](Text sender) { return IsJoined() && sender == master; };
    return {
        {L"USERINFO", inRoom,
            [this](Text sender, int classType, uint16_t level, bool pcRoom, uint16_t lives) {
                listener.UserInfo({sender, classType, level, 0, lives, pcRoom});
            }},
        {L"LICENSES", inRoom, [this](Text sender, const Arguments& all) { CM_UserLicenses(sender, all); }},
        {L"READY", inRoom, [this](Text sender, bool ready) { listener.Ready(sender, ready); }},
        {L"REQUESTINFO", inRoom,
            [this](Text sender, Text) {
                if (MayAnswer())
                    irc.SendMessage(
                        ToNick(sender), controls.Build(L"PREVIEWINFO", user.name, user.classType, user.level));
            }},
        {L"REQUESTREADY", fromMaster, [this](Text, const Arguments&) { listener.ReadyRequested(); }},
        {L"PREPARESTART", fromMaster, [this](Text, bool waiting) { listener.GameStartWaiting(waiting); }},
        {L"START", fromMaster, [this](Text, int type, Text password) { listener.StartGame(type, password); }},
        {L"MASTERSTARTGAME", fromMaster, [this](Text, uint32_t a, uint32_t b) { listener.MasterStartGame(a, b); }},
        {L"SECRETROOM", fromMaster,
            [this](Text, bool locked, Text key, uint16_t maxUsers) {
                room.locked = locked;
                room.key = key;
                room.maxUsers = maxUsers;
                listener.RoomInfoChanged();
            }},
        {L"INVITEDENY", anybody, [this](Text sender, int denial) { listener.InviteFailed(sender, denial); }},
        {L"PREVIEWINFO", anybody,
            [this](Text, Text name, int classType, uint16_t level) {
                listener.RoomUsers({name, classType, level});
            }},
        {L"FRIENDJOINSTATE", anybody, [this](Text sender, bool online) { listener.FriendJoinState(sender, online); }},
        {L"FRIENDLEVELUP", anybody, [this](Text sender, uint16_t level) { listener.FriendLevelUp(sender, level); }},
        {L"FRIENDADDED", anybody, [this](Text sender, const Arguments&) { listener.FriendAdded(sender); }},
        {L"FRIENDONLINE", anybody, [this](Text sender, const Arguments&) { listener.FriendOnline(sender); }},
        {L"ISONLINE", anybody,
            [this](Text sender, const Arguments&) {
                if (MayAnswer(listener.IsReferencedBy(sender) ? sender : L""))
                    Notify(sender, controls.Build(L"FRIENDONLINE"));
            }},
        {L"GUILDLEVELUP", anybody,
            [this](Text sender, int guildId, uint8_t level) { listener.GuildLevelUp(sender, guildId, level); }},
    };
}

void CommunityModule::CM_UserLicenses(Text name, const Arguments& arguments) {
    if (arguments.size() < 2 || std::ssize(arguments) != 2 + 2 * int64_t(StringUtil::ToInt(arguments[0]))) return;
    uint8_t part = uint8_t(StringUtil::ToUInt(arguments[1]));
    bool goesOn = part == MoreLicenses || part == LastLicenses;
    if (goesOn && !comingLicenses.contains(name))
        return Log(Level::Info, L"[CommunityModule::CM_UserLicenses] Not Find %s in userLicenseList", name);

    std::vector<StageLocation>& licenses = comingLicenses[name];
    if (!goesOn) licenses.clear();
    for (size_t i = 2; i < arguments.size(); i += 2)
        licenses.push_back({StringUtil::ToUInt(arguments[i]), uint16_t(StringUtil::ToUInt(arguments[i + 1]))});
    if (part != FirstLicenses && part != MoreLicenses)
        listener.UserLicenses(name, comingLicenses.extract(name).mapped());
}

void CommunityModule::Connected(bool success) {
    if (!success) listener.Connected(false);
}

void CommunityModule::Closed() {
    bool costsRoom = IsJoined() || entering != Entering::No;
    registered = false;
    invitation.reset();
    listsSkipped.reset();
    queriedName.reset();
    addressed.clear();
    ForgetRoom();
    listener.Closed();
    if (costsRoom) listener.RequestFailed(L"Party_NotConnected_Server_Msg");
}

void CommunityModule::MSG_Error(Text text) {
    Log(Level::Info, L"[CommunityModule::MSG_Error] [Error!] %s", text);
    size_t colon = text.find(L':');
    if (colon == text.npos || !StringUtil::EqualNoCase(text.substr(colon + 1, 12), L"Closing Link"))
        return listener.RequestFailed(L"Party_CommunityModule_Error");

    // Logs in again, but once a minute at most: after that EnsureConnected does it.
    irc.Close();
    Closed();
    auto now = std::chrono::steady_clock::now();
    if (lastRetry && now - *lastRetry < std::chrono::minutes(1)) return;
    lastRetry = now;
    Connect();
}

void CommunityModule::MSG_ClientServer(int code, Text text) {
    Log(Level::Info, L"%s", text);
    if (code != 1) return;
    registered = true;
    listener.Connected(true);
}

void CommunityModule::MSG_RPL(int code, Text) {
    Log(Level::Info, L"[CommunityModule::MSG_RPL] %d", code); // its text may hold a room's key
}

void CommunityModule::MSG_ERR(int code, Text text) {
    constexpr int NoSuchNick = 401, CannotSend = 404; // to somebody, or to a room whose members were asked for
    static const std::map<int, const wchar_t*> keys = {{403, L"Party_NotSearchRoom_Msg"},
        {405, L"Party_JoinedRooms_Msg"}, {432, L"Party_WrongNickName_Msg"}, {433, L"Party_WrongNickName_Msg"},
        {461, L"Party_CreateRoom_NeedMoreInfo_Msg"}, {471, L"Party_RoomFull_Msg"}, {473, L"Party_RoomLocked_Msg"},
        {474, L"Party_KickedRoom_ImpossibleJoin_Msg"}, {475, L"Party_JoinPrivateRoom_WrongPassword_Msg"},
        {476, L"Party_WrongChannelMask_Msg"}};

    Log(Level::Info, L"[CommunityModule::MSG_ERR] %d, %s", code, text);
    if (code == NoSuchNick || code == CannotSend) return;
    const wchar_t* key = FindOrEmpty(keys, code);
    if (IsEntering() && !IsJoined()) { // servers have many reasons to refuse a room
        ForgetRoom();
        if (!key) key = L"Party_CommunityModule_Error";
    }
    if (key) listener.RequestFailed(key);
}

// Here the server repeats what the player has typed, whether or not a hero may be called that.
void CommunityModule::MSG_NoSuchNick(Text nick) {
    if (!nick.starts_with(L'_')) return; // a stranger whom we have sent away
    const std::wstring name = nick.substr(1);
    listener.FriendJoinState(name, false); // his game has ended without a word
    if (queriedName && StringUtil::EqualNoCase(*queriedName, name))
        listener.UserSearched(*std::exchange(queriedName, {}), false);
    else if (addressed.erase(name)) listener.UserAbsent(name);
}

void CommunityModule::MSG_WhoisUser(Text nick) {
    queriedName.reset();
    listener.UserSearched(nick.substr(!nick.empty()), true);
}

void CommunityModule::MSG_Notice(Text nick, Text text) {
    if (controls.IsControlMessage(text)) controls.Parse(FromNick(nick), text);
}

void CommunityModule::MSG_PrivateMessage(Text nick, Text text) {
    if (controls.IsControlMessage(text)) controls.Parse(FromNick(nick), text);
    else if (Text sender = FromNick(nick); !sender.empty()) listener.PrivateMessage(sender, text);
}

void CommunityModule::MSG_ChannelMessage(Text channel, Text nick, Text text) {
    if (!IsRoom(channel)) return;
    const std::wstring sender = FromNick(nick);
    if (controls.IsControlMessage(text)) controls.Parse(sender, text); // also from people who aren't in the room
    else if (std::ranges::count(members, sender)) listener.RoomChat(sender, text);
}

void CommunityModule::MSG_ChannelList(const std::vector<IRCC::ChannelListEntry>& entries) {
    std::vector<CommunityRoomInfo> rooms;
    for (const IRCC::ChannelListEntry& entry : entries) {
        rooms.push_back({.channel = entry.name,
            .userCount = entry.userCount,
            .maxUsers = entry.limit ? entry.limit : MaxRoomUsers, // not every server tells
            .locked = entry.keyState == L"SECRET"});
        ReadRoomTopic(entry.topic, rooms.back());
    }
    listsSkipped.reset();
    listener.RoomList(rooms);
}

void CommunityModule::MSG_Invite(Text nick, Text channel) {
    const std::wstring inviter = FromNick(nick);
    if (inviter.empty()) return;
    const std::pair<bool, InviteDenial> denials[] = {{placeType != Square, NotInSquare}, {IsJoined(), AlreadyInRoom},
        {listener.IsBlocked(inviter), Declined}, {invitation.has_value(), AlreadyInvited}};
    for (auto [applies, denial] : denials)
        if (applies) return MayAnswer() ? DenyInvite(inviter, denial) : void();
    invitation = {inviter, channel};
    listener.Invited(inviter);
}

void CommunityModule::MSG_JoinSelf(Text channel) {
    room.channel = channel;
    if (owner) SetUpRoom();
    SendUserInfo();
    SendLicenses();
    if (auto unanswered = std::exchange(invitation, {})) DenyInvite(unanswered->inviter, AlreadyInRoom);
    listener.Joined();
    RequestRoomList();
}

void CommunityModule::MSG_Names(Text channel, const std::vector<IRCC::ChannelMember>& listed) {
    if (!IsRoom(channel)) return;
    for (const IRCC::ChannelMember& member : listed) {
        std::wstring name = FromNick(member.nick);
        if (name.empty()) continue;
        if (!std::ranges::count(members, name)) members.push_back(name);
        if (member.mode == '@') master = name;
    }
    owner |= master == user.name;
    const Entering how = std::exchange(entering, Entering::No);
    const bool wasGone = owner && listed.size() == 1; // the room had closed, and joining opened a new one
    if (wasGone && how == Entering::Invited) {
        Part();
        return listener.RequestFailed(L"Party_Join_Failed_ExsitNotParty");
    }
    if (wasGone && how == Entering::Joining) {
        room.title.clear();
        SetUpRoom();
    }
    listener.UserList(members);
    if (!master.empty()) listener.MasterChanged(master);
}

void CommunityModule::MSG_Join(Text channel, Text nick) {
    if (!IsRoom(channel)) return;
    if (FromNick(nick).empty()) return owner ? irc.Kick(channel, nick, true) : void(); // unseen, he would take a place
    if (owner) irc.SendMessage(nick, controls.Build(L"SECRETROOM", room.locked, room.key, room.maxUsers));
    SendUserInfo();
    SendLicenses();
    SendToRoom(controls.Build(L"READY", user.state == PlayerInfo::Ready));
    members.push_back(FromNick(nick));
    listener.UserJoined(FromNick(nick));
    RequestRoomList();
}

void CommunityModule::MSG_PartSelf(Text channel) {
    if (!IsRoom(channel)) return;
    ForgetRoom();
    listener.Parted();
    RequestRoomList();
}

void CommunityModule::MSG_Part(Text channel, Text nick) {
    if (!IsRoom(channel))
        return Log(
            Level::Info, L"[CommunityModule::MSG_Part] channel name doesn't match. [%s,%s]", room.channel, channel);
    RemoveMember(FromNick(nick));
    RequestRoomList();
}

void CommunityModule::MSG_Quit(Text nick, Text) {
    RemoveMember(FromNick(nick));
    listener.FriendJoinState(FromNick(nick), false);
}

void CommunityModule::MSG_Kick(Text, Text channel, Text nick) {
    if (FromNick(nick) != user.name) return MSG_Part(channel, nick);
    if (!IsRoom(channel)) return;
    MSG_PartSelf(channel);
    listener.SentAway();
}

void CommunityModule::RemoveMember(Text name) {
    if (name == master) master.clear();
    std::erase(members, name);
    listener.UserParted(name);
}

void CommunityModule::MSG_TopicReply(Text channel, Text topic) {
    if (!IsRoom(channel)) return;
    ReadRoomTopic(topic, room);
    listener.RoomInfoChanged();
}

void CommunityModule::MSG_ModeInvisible(Text channel, Text, bool plus) {
    if (IsRoom(channel)) listener.RoomLocked(plus);
}

void CommunityModule::MSG_ModeLimit(Text channel, Text, bool, int limit) {
    if (!IsRoom(channel)) return;
    room.maxUsers = limit;
    listener.RoomInfoChanged();
}

void CommunityModule::MSG_ModeKey(Text channel, Text, bool plus, Text key) {
    if (!IsRoom(channel)) return;
    room.locked = plus;
    room.key = key;
    listener.RoomInfoChanged();
}

void CommunityModule::MSG_ModeOperator(Text channel, Text, bool plus, Text target) {
    if (!IsRoom(channel)) return;
    if (!plus) return Log(Level::Error, L"[CommunityModule::MSG_ModeOperator] room owner is remove!!");
    if (FromNick(target).empty()) return;
    master = FromNick(target);
    owner = master == user.name && !parting; // who is leaving, too, takes over nothing
    if (owner) SetUpRoom();
    Lock(false);
    listener.MasterChanged(master);
}

}
