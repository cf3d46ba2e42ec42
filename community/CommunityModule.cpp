/*
 * Runs the players' rooms, invitations and whispers over IRC: a room is a channel, its topic
 * carries category, title and levels, and control messages travel as ordinary messages. The
 * methods send requests and note in `entering`, `parting` and `room` what is under way; returning
 * true means that something was sent or begun, not that the server agreed. `registered` guards
 * most of them: without it a request is given up, often after starting a connection, and the
 * caller has to ask again.
 */
#include "community/CommunityModule.h"

#include "base/DateTime.h"
#include "base/Log.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Community {

// Category 2, title Hunt and levels 10 to 20 give `2Hunt{10&20}`. The category must stay a single
// digit, because ReadRoomTopic takes exactly one character for it: 12 would come back as 1, with
// the 2 in the title.
std::wstring RoomTopic(const CommunityRoomInfo& room) {
    return Format(L"%d%s{%d&%d}", room.category, room.title, room.lowLevel, room.highLevel);
}

void ReadRoomTopic(const std::wstring& topic, CommunityRoomInfo& room) {
    // The search starts behind the category. A mark that isn't found yields npos, and a search
    // from there fails too, so the test for the closing brace covers all three. In `2Hunt{10&20}`
    // the marks are at 5 and 8, and the title is the four characters from 1. The levels rely on
    // ToInt stopping at the first character that isn't a digit.
    size_t open = topic.find(L'{', 1), middle = topic.find(L'&', open);
    bool valid = topic.find(L'}', middle) != topic.npos;
    room.category = valid ? StringUtil::ToInt(topic.substr(0, 1)) : 0;
    room.title = valid ? topic.substr(1, open - 1) : L"";
    room.lowLevel = valid ? StringUtil::ToInt(topic.substr(open + 1)) : 0;
    room.highLevel = valid ? StringUtil::ToInt(topic.substr(middle + 1)) : 0;
}

// The time makes a new name for each room, so an owner's next room doesn't land in the channel of
// his last.
static std::wstring MakeChannelName(const std::wstring& owner) {
    return Format(L"#%u<P>%s", StringUtil::Hash(owner), DateTime::Now().ToString(DateTime::Format::Compact));
}

void CommunityModule::SetServer(Text host, int port) {
    Disconnect();
    irc.SetServer(StringUtil::ToNarrow(host), port);
}

// False means that there is no user name yet. A connection that exists is closed first, and the
// room is forgotten with it.
bool CommunityModule::Connect() {
    if (user.name.empty()) return false;
    if (irc.IsConnected()) Disconnect();
    irc.SetUserInfo(ToNick(user.name), IrcUser, IrcRealname);
    irc.Connect();
    return true;
}

void CommunityModule::EnsureConnected() {
    if (!registered) Connect(); // also when the server has refused the log-in
}

void CommunityModule::Disconnect() {
    irc.Close();
    ForgetRoom();
    Closed();
}

// The refused request isn't kept for later: the player is told, and must repeat it once the
// connection stands.
bool CommunityModule::RequireConnection() {
    if (registered) return true;
    Connect();
    listener.RequestFailed(L"Party_NotConnected_Server_Msg");
    return false;
}

// An invitation doesn't outlast the change; a later AnswerInvite finds none and does nothing.
void CommunityModule::SetPlaceType(PlaceType type) {
    placeType = type;
    invitation.reset();
}

void CommunityModule::RequestRoomList() {
    if (!registered) return void(Connect()); // the windows ask again once connected
    // `listsSkipped` is empty while no list is awaited, otherwise it counts the requests held
    // back. The first request sends; the second to fifth count to 4; the sixth reaches 5 and only
    // resets, so the seventh sends again.
    if (!listsSkipped) {
        irc.ListChannels();
        listsSkipped = 0;
    } else if (++*listsSkipped > 4) listsSkipped.reset(); // the answer is lost
}

bool CommunityModule::RequestRoomInfo(Text channel) {
    if (!registered) return false;
    if (IsRoom(channel)) {
        listener.RequestFailed(L"Party_LocalePlayerJoinedPartyRoom");
        return false;
    }
    irc.SendMessage(channel, controls.Build(L"REQUESTINFO", user.name));
    return true;
}

bool CommunityModule::Create(const CommunityRoomInfo& wanted) {
    if (!RequireConnection()) return false;
    if (IsJoined() || IsEntering()) {
        Log(Level::Trace, L"[CommunityModule::Create] Already joined in room");
        return false;
    }
    entering = Entering::Creating;
    // On IRC, joining an unused name creates the channel and makes the joiner its operator, which
    // is why `owner` can be set without asking.
    irc.Join(MakeChannelName(user.name));
    room = wanted;
    // A channel named in `wanted` must not pass for one that the player has entered.
    room.channel.clear();
    owner = true;
    return true;
}

void CommunityModule::Fix(const CommunityRoomInfo& wanted) {
    if (!RequireConnection()) return;
    if (!IsRoomOwner()) return Log(Level::Info, L"[CommunityModule::Fix] room owner only fix partyRoom.");
    // The assignment replaces the whole room, but SetUpRoom addresses the server by the channel,
    // so it is saved across.
    std::wstring channel = room.channel;
    room = wanted;
    room.channel = channel;
    SetUpRoom();
    SendRoomChat(Locale::LocalizeText(L"$UI.Global.MessageBox.Party_RoomInfoChanged$"));
}

void CommunityModule::SetUpRoom() {
    // Without a title the other wishes are dropped as well, lock and key included: what remains is
    // an open room named after the user.
    if (room.title.empty()) room = {.channel = room.channel, .title = user.name};
    if (room.maxUsers < 1 || room.maxUsers > MaxRoomUsers) room.maxUsers = MaxRoomUsers;
    irc.SetTopic(room.channel, RoomTopic(room));
    irc.SetLimit(true, room.channel, room.maxUsers);
    irc.SetKey(room.locked, room.channel, room.key);
}

// Sends the new topic and leaves `room` untouched. The category is taken over, since the topic can
// only be replaced as a whole.
void CommunityModule::ChangeTitle(Text title, int lowLevel, int highLevel) {
    if (!IsJoined()) return;
    irc.SetTopic(room.channel,
        RoomTopic({.title = title, .category = room.category, .lowLevel = lowLevel, .highLevel = highLevel}));
}

void CommunityModule::Join(const CommunityRoomInfo& listed, Text key) {
    if (!RequireConnection() || IsJoined() || entering != Entering::No) return;
    entering = Entering::Joining;
    room = listed;
    // Empty while the entry is under way; the channel to join is therefore taken from `listed`
    // below.
    room.channel.clear();
    room.key = key;
    key.empty() ? irc.Join(listed.channel) : irc.Join(listed.channel, key);
}

void CommunityModule::Part() {
    if (!IsJoined()) return Log(Level::Trace, L"[CommunityModule::Part] Not joined room yet");
    // Most servers would leave the room without an operator.
    auto heir = std::ranges::find_if(members, [this](Text name) { return name != user.name; });
    // Must precede the parting, because only an operator who is still in the channel can appoint
    // another. If the owner is alone, there is nobody to appoint.
    if (owner && heir != members.end()) irc.SetOperator(true, room.channel, ToNick(*heir));
    irc.Part(room.channel);
    parting = true;
}

// Holds whatever belongs to a single room; a new field of that kind must be reset here, or it
// leaks into the next room. The open invitation and the pauses between answers concern people, and
// stay.
void CommunityModule::ForgetRoom() {
    room = {};
    entering = Entering::No;
    owner = parting = false;
    master.clear();
    members.clear();
    comingLicenses.clear();
}

void CommunityModule::Invite(Text name) {
    if (!IsJoined()) return;
    if (!owner) listener.RequestFailed(L"Party_HaveNotInviteAuthority");
    else if (std::ssize(members) >= room.maxUsers) listener.RequestFailed(L"Party_RoomFull_Msg");
    else {
        addressed.insert(name);
        irc.Invite(ToNick(name), room.channel);
    }
}

void CommunityModule::AnswerInvite(bool accept) {
    // Taken out at once, so a second click finds nothing to answer.
    auto answered = std::exchange(invitation, {});
    if (!answered || IsJoined()) return;
    if (!accept || IsEntering()) return DenyInvite(answered->inviter, accept ? AlreadyInRoom : Declined);
    Join({.channel = answered->channel}, L"");
    // Join gives up without a connection and leaves `entering` alone, so the mark is set only if
    // the entry has begun.
    if (IsEntering()) entering = Entering::Invited;
}

// The reason travels as a number, so the values of InviteDenial are part of what clients agree on
// and must not be reordered.
void CommunityModule::DenyInvite(Text name, InviteDenial denial) {
    irc.SendMessage(ToNick(name), controls.Build(L"INVITEDENY", int(denial)));
}

// A friend may ask twice in a row: he forgets who is here when his connection breaks. Several others may look into
// the same room, or invite the player.
bool CommunityModule::MayAnswer(Text friendName) {
    // The start lies back by one pause for a friend and by four for all others, who share the
    // entry of the empty name. Each answer uses up one pause: a friend gets two answers in a row
    // and the others five together, then one per pause.
    const auto now = std::chrono::steady_clock::now(), since = now - (friendName.empty() ? 4 : 1) * answerPause;
    auto& next = nextAnswers[friendName];
    if (next > now) return false;
    // The maximum keeps a long silence from saving up more answers than that.
    next = std::max(next, since) + answerPause;
    return true;
}

void CommunityModule::Kick(Text name) {
    if (IsRoomOwner()) irc.Kick(room.channel, ToNick(name), true);
    else Log(Level::Info, L"[CommunityModule::Kick] I'm not owner of this room.");
}

// Secret channels are left out of the lists that outsiders get. The key is separate and is set in
// SetUpRoom.
void CommunityModule::Lock(bool locked) {
    if (!IsRoomOwner()) return;
    irc.SetSecret(room.channel, locked);
    irc.SetInvisible(room.channel, locked);
}

void CommunityModule::SendToRoom(Text text) {
    if (IsJoined()) irc.SendMessage(room.channel, text);
}

// Meant for control messages: the log takes the piece behind the first `!`, so the text must
// contain one.
void CommunityModule::SendAsOwner(Text text) {
    if (owner) SendToRoom(text);
    else
        Log(Level::Info, L"[CommunityModule] not room owner cannot send %s message.", StringUtil::Split(text, L'!')[1]);
}

void CommunityModule::SendRoomChat(Text text) { SendToRoom(controls.AsChat(text)); }

void CommunityModule::SendUserInfo() {
    SendToRoom(controls.Build(L"USERINFO", user.classType, user.level, user.pcRoom, user.lives));
}

void CommunityModule::SendLicenses() {
    size_t count = user.licenses.size(), first = 0;
    // The body runs at least once, so a user without licences still sends one message, AllLicenses
    // with a count of 0. If LicensesPerMessage were 10, then 25 licences would go as 10 first, 10
    // more and 5 last, and 20 as first and last.
    do {
        size_t end = std::min(first + LicensesPerMessage, count);
        const bool begins = first == 0, ends = end == count;
        int part = begins && ends ? AllLicenses : begins ? FirstLicenses : ends ? LastLicenses : MoreLicenses;
        std::wstring text = controls.Build(L"LICENSES", end - first, part);
        for (; first < end; ++first)
            text += Format(L"!%u!%d", user.licenses[first].StageGroupHash, user.licenses[first].Level);
        SendToRoom(text);
    } while (first < count);
}

void CommunityModule::Ready(bool ready) {
    if (owner) Log(Level::Info, L"[CommunityModule::Ready] room owner cannot send ready message.");
    else SendToRoom(controls.Build(L"READY", ready));
}

// When this returns false the text is not kept; only a connection has been started.
bool CommunityModule::SendWhisper(Text name, Text text) {
    if (registered) {
        addressed.insert(name);
        irc.SendMessage(ToNick(name), text);
    } else Connect();
    return registered;
}

bool CommunityModule::SendPrivate(Text name, Text text) {
    // A typed text that looks like a control message gets a space in front, so that it no longer
    // counts as one. Real ones go through SendPrivateControl.
    return SendWhisper(name, ControlChatInfo::IsControlChat(text) ? L' ' + text : controls.AsChat(text));
}

bool CommunityModule::SendPrivateControl(Text name, const ControlChatInfo& message) {
    return SendWhisper(name, message.ToString());
}

// Programs don't answer IRC notices automatically, so two clients can't keep replying to each
// other. The name leaves `addressed`, where SendWhisper and Invite put it.
void CommunityModule::Notify(Text name, Text text) {
    if (!registered) return;
    addressed.erase(name);
    irc.SendNotice(ToNick(name), text);
}

void CommunityModule::QueryUser(Text name) {
    if (!RequireConnection()) return;
    // There is room for one name: a new query replaces the one before it, answered or not.
    queriedName = name;
    irc.Whois(ToNick(name));
}

void CommunityModule::Who(Text mask) {
    if (registered) irc.Who(mask);
}

}
