/*
 * Turns the messenger service's window messages into calls on a listener, and the game's friend,
 * notice and level actions into requests to the service. An arriving event is taken from the
 * service, decoded by its schema and passed to the handler stored under the schema's name; the
 * guild's handlers share a table with the client's own, while chat sessions keep another. Requests
 * go through one session, whose user data, game code and own number also decide what is sent and
 * which friends are shown. The listener may be swapped between events but must not be null, since
 * the calls don't check it.
 */
#include "publisher/GarnoClient.h"

#include "base/Find.h"
#include "displaydata/DisplayDatabase.h"
#include "publisher/Schema.h"
#include "runtime/locale/Locale.h"

#include <algorithm>

namespace Kesk::Vorxen::GarnoManager {

using Locale::LocalizeText;

// The handlers capture this, so the object must stay where it was built. guild.Bind fills the
// table first; a name assigned again below would replace the guild's handler.
GarnoClient::GarnoClient(GrcoGame::IService& service) : session(service), service(service) {
    guild.Bind(handlers);
    handlers["MessengerReplyEvent"] = [this](const Record& event) {
        // Record numbers are unsigned 64-bit, so the cast brings negative codes back: 0xFFFFFFFF
        // becomes -1 and is logged as a failure.
        auto result = int32_t(event["result"].number);
        if (result == 0 || result == 1) {
            session.GetMyInfo();
            Log(Level::Info, L"[GarnoClient::OnMessengerReplyEvent] Garno messenger service logged on.");
        } else {
            Log(Level::Info, L"[GarnoClient::OnMessengerReplyEvent] Unable to login Garno messenger service. [%d]",
                result);
        }
    };
    handlers["MsgConnectionClosedEvent"] = [this](const Record& event) {
        session.GetMyInfo();
        Log(Level::Info, L"[GarnoClient::OnMsgConnectionClosedEvent] Garno messenger service logged out. [%d]",
            event["reason"].number);
    };
    handlers["AuthConnectionClosedEvent"] = [this](const Record&) { session.Clear(); };
    handlers["RefreshEvent"] = [this](const Record& event) { Refresh(event); };
    handlers["FriendInfoChangedEvent"] = [this](const Record&) { listener->OnFriendListChanged(isLoggedIn); };
    handlers["RequestNewFriendEvent"] = [this](const Record& event) {
        // front() needs a record to be there; the Record constructor gives a nested field one from
        // the start.
        AnswerFriendRequest(event["request"].records.front());
    };
    handlers["ServerMessageEvent"] = [this](const Record& event) {
        uint64_t type = event["message.type"].number;
        const std::wstring& text = event["message.text"].text;
        // Types 1, 2 and 4 reach the listener as messages and 3 as a notice; other types are
        // dropped without a log line.
        if (type == 1 || type == 2 || type == 4) listener->OnServerMessage(text);
        if (type == 3) listener->OnServerNotice(text);
    };
    handlers["CustomMessageEvent"] = [this](const Record& event) {
        uint64_t type = event["message.type"].number;
        // For type 1 the event's own text is ignored in favour of a localized one; type 2 passes
        // its text on.
        if (type == 1) listener->OnInviteSucceeded(LocalizeText(L"$UI.Global.MessageBox.Messenger_InviteSucceed$"));
        if (type == 2) listener->OnCustomMessage(event["message.text"].text);
    };
    handlers["GSSessionCreatedEvent"] = [this](const Record& event) { chats.OnSessionCreated(event); };
}

void GarnoClient::OnWindowMessage(uint32_t message, uint64_t wParam, int64_t lParam) {
    if (message != MessengerMessage && message != GuildRoomMessage && message != ChatSessionMessage) return;
    // The event is taken before the checks below, so one without a schema or a handler is still
    // fetched from the service and then dropped.
    std::string buffer = service.TakeEvent(lParam);
    const Schema* schema = FindEvent(uint32_t(wParam));
    if (!schema) return;
    auto* handler = Find(message == ChatSessionMessage ? chats.handlers : handlers, schema->name);
    if (!handler) return;
    // A malformed buffer makes FromBuffer throw and costs just this event. The handler runs inside
    // the same try, so a RecordError that it raises is logged here too.
    try {
        (*handler)(FromBuffer(*schema, buffer));
    } catch (const RecordError& error) {
        Log(Level::Warning, L"[Garno] %s: %s", StringUtil::FromUtf8(schema->name), error.What());
    }
}

int GarnoClient::AttachAuth(const std::wstring& authText) {
    auto code = int(session.CallGRFunc("LoginAuth", {1, authText})["code"].number);
    if (code == 0) {
        session.GetMyInfo();
        // The messenger log-in is a second step whose result is logged but not returned, so a code
        // of 0 doesn't prove that the messenger is connected.
        bool isLoggedOn = session.Request("LoginMessenger", {0x1019});
        Log(Level::Info, L"[GarnoClient::AttachAuth] Login garno Messenger %s.", isLoggedOn ? L"succeeded" : L"failed");
    }
    return code;
}

// The flag falls and the listener is told before the request goes out, so the game counts as
// logged out whatever the service replies.
uint32_t GarnoClient::LogoutVirtual() {
    isLoggedIn = false;
    listener->OnMessengerLogout();
    Log(Level::Info, L"[Garno] Virtual User Logout");
    return session.Request("LogoutVirtual");
}

bool GarnoClient::RemoveMyVirtualUser(uint32_t number) {
    // Here a reply other than 0 counts as success, while the friend requests below insist on 1.
    if (session.Request("RemoveMyVirtualUser", {session.gameCode, number})) return true;
    Log(Level::Data, L"Remove Garno Messanger Character Failed");
    return false;
}

uint32_t GarnoClient::ChangeMyLevel(uint32_t classType, uint32_t level, uint32_t pvpLevel, uint8_t flags) {
    // Class 3, PvP level 12 and level 60 pack to 0x30C3C; GuildChat::TakeOnlineInfo unpacks a
    // member's level by the same layout. Larger values are cut to their bits, so a level of 256
    // would be sent as 0.
    uint32_t packed = (classType & 0xF) << 16 | (pvpLevel & 0xFF) << 8 | (level & 0xFF);
    // The flags are translated bit by bit: 6, which is 2 and 4, gives 0x500.
    uint32_t changes = (flags & 2 ? 0x400 : 0) | (flags & 4 ? 0x100 : 0) | (flags & 8 ? 0x200 : 0);
    return session.Request("ChangeMyLevel", {0, 0, packed, changes});
}

bool GarnoClient::SendCustomNotify(int type, const std::wstring& text) {
    if (type != 0 && type != 1) {
        Log(Level::Data, L"can not found custom event type for garno %d", type);
        return false;
    }
    Record notify("CustomNotifyInfo");
    // The service's numbers run the other way round: type 0 is sent as 6 and type 1 as 5.
    notify["type"] = type == 0 ? 6 : 5;
    notify["text"] = CutText(text, 255);
    // Comparing with the original shows whether CutText shortened it; the notice is sent in its
    // cut form all the same.
    if (notify["text"].text != text)
        Log(Level::Warning, L"Custom Event Message Over Message Size: %s,%d", text, int(text.size()));
    return session.Request("CustomNotify", {notify}) == 1;
}

bool GarnoClient::RequestAddFriend(const std::wstring& name, const std::wstring& message) {
    Log(Level::Trace, L"[Garno] RequestAddFriend ( %s )", name);
    auto& database = MirvoBase::DisplayDatabase::Instance();
    // The lookup comes first because the server's name is put before the character's in the
    // request; without an entry for serverCode nothing is sent.
    auto* server = Find(database.ServerTable, serverCode);
    if (!server) {
        Log(Level::Info, L"can not found server info %d", serverCode);
        Log(Level::Info, L"RequestAddFriend Failed");
        return false;
    }
    if (uint64_t status = session.user["status"].number; status != GRClientSession::LoggedOn) {
        Log(Level::Info, L"[GarnoClient::RequestAddFriend] garno messenger service not logged on. [%d]", status);
        return false;
    }
    Record request("RequestNewFriendInfo");
    request["name"] = server->Name + name;
    request["game"] = request["gameCode"] = session.gameCode;
    // Keeps the top byte of the own number: 0x12345678 gives 0x12000000.
    request["group"] = session.ownNumber & 0xFF000000;
    for (uint32_t game : {0x7005, 0xF003, 0x2202, 0xF002, 0xF004})
        if ((session.gameCode & 0xFFFF) == game) request["number"] = session.ownNumber;
    request["message"] = CutText(message, 255);
    return session.Request("RequestNewFriend", {request}) == 1;
}

bool GarnoClient::ConfirmNewFriend(uint32_t serial, uint32_t answer) {
    // The service counts answers from 1: 0, 1 and 2 go out as 1, 2 and 3, and a larger answer as
    // 0.
    return session.Request("ConfirmNewFriend", {serial, answer <= 2 ? answer + 1 : 0}) == 1;
}

// Takes the values by copy, so the friend's key stays as it was. The additions follow the five key
// values, and a category thus becomes the sixth.
static std::vector<Value> Join(std::vector<Value> values, std::initializer_list<Value> more) {
    values.insert(values.end(), more);
    return values;
}

bool GarnoClient::DeleteFriendFromCategory(const FriendInfo& who, uint32_t category) {
    return session.Request("DeleteFriendFromCategory", Join(who.key, {category})) == 1;
}

bool GarnoClient::BlockFriend(const FriendInfo& who, bool block) {
    return session.Request("BlockFriend", Join(who.key, {block})) == 1;
}

bool GarnoClient::RequestChatSession(const FriendInfo& who) {
    return session.Request("RequestChatSessionEx", who.key) == 1;
}

static FriendInfo MakeFriendInfo(const Record& record) {
    uint64_t flags = record["flags"].number, status = record["status"].number;
    FriendInfo info;
    info.key = {record["id"], record["id3"], record["owner"], record["gameCode"], record["id6"]};
    info.gameCode = record["gameCode"].GetU32();
    info.secondName = record["secondName"].text;
    info.online = status != 0 && status != 13 && status != 14;
    // A status of 0 gives relation 0 whatever the flags say. Otherwise waiting beats ignored:
    // flags 3 with status 5 gives 8, not 4.
    info.relation = status == 0 ? 0 : flags & 2 ? 8 : flags & 1 ? 4 : 2;

    const wchar_t* state = L"$UI.Global.Label.Community_StateOnline_Label$";
    if (record["isPlaying"].number && info.gameCode != 0x10000)
        state = L"$UI.Global.Label.Community_StatePlayGame_Label$";
    // The order of these lines is the priority, as a later one overwrites the state: waiting,
    // ignored, offline, playing, online from strongest to weakest. An ignored friend who is
    // offline is therefore labelled as ignored.
    if (!info.online) state = L"$UI.Global.Label.Community_StateOffline_Label$";
    if (flags & 1) state = L"$UI.Global.Label.Community_StateIgnore_Label$";
    if (flags & 2) state = L"$UI.Global.Label.Community_StateRegisterWaiting_Label$";
    info.displayName = record["name"].text + LocalizeText(state);
    return info;
}

std::vector<FriendInfo> GarnoClient::GetFriendList() {
    std::vector<FriendInfo> friends;
    // Returns an empty list before the service is asked for anything.
    if (session.user["status"].number == GRClientSession::UseAfterLogin) {
        Log(Level::Info, L"[Garno] Use After Login");
        return friends;
    }
    Record reply = session.CallGRFunc("GetFriendList");
    std::vector<Record> games = session.CallGRFunc("GetSupportGameList")["games"].records;
    uint64_t ownGame = MirvoBase::DisplayDatabase::Instance().ClientInfo.GameCode;

    // Of our own game only the friends of this character are shown, of others those that the messenger supports.
    auto add = [&](const Record& record, std::initializer_list<uint32_t> ownGames) {
        FriendInfo info = MakeFriendInfo(record);
        // The caller's list tells which codes count as our own game. Such a friend must match both
        // the running client's code and the own number, so with client code 0x17005 a friend under
        // 0x1F003 is left out even if the messenger supports that game.
        bool isOwn = std::ranges::count(ownGames, info.gameCode);
        bool isShown = isOwn ? info.gameCode == ownGame && record["owner"].number == session.ownNumber
                             : std::ranges::any_of(
                                   games, [&](const Record& game) { return game["gameCode"].number == info.gameCode; });
        if (isShown) friends.push_back(info);
        return isShown;
    };
    for (const Record& category : reply["categories"].records)
        for (const Record& record : category["friends"].records)
            if (add(record, {0x17005, 0x1F003})) {
                // back() is the friend just added, which holds only because add returned true.
                friends.back().categoryNumber = category["number"].GetU32();
                friends.back().categoryName = category["name"].text;
            }
    // Friends outside the categories keep category number 0 and an empty name, and two more codes
    // count as our own game here.
    for (const Record& record : reply["friends"].records) add(record, {0x17005, 0x1F003, 0x1007005, 0x100F003});
    return friends;
}

void GarnoClient::Refresh(const Record& event) {
    enum { User = 1, Friends, Guild };
    uint64_t type = event["type"].number;
    // The user data is read again first, so that the status check below sees the new state.
    if (type == User) session.GetMyInfo();
    if (type == User && session.user["status"].number == GRClientSession::UseAfterLogin)
        Log(Level::Info, L"[Garno] Use After Login");
    if (type == Friends) listener->OnFriendListChanged(isLoggedIn);
    if (type == Guild) guild.CheckGuildData();
}

void GarnoClient::AnswerFriendRequest(const Record& request) {
    uint32_t serial = request["serial"].GetU32();
    // A request without a game code is answered at once with 2, which goes out as 3, and the
    // listener doesn't hear of it.
    if (!request["gameCode"].number) {
        ConfirmNewFriend(serial, 2);
        return;
    }
    Record game = session.CallGRFunc("GetGameFullName", {request["gameCode"]});
    std::wstring title =
        game["result"].number ? game["name"].text : LocalizeText(L"$UI.Global.Label.Community_GameTitle_Unidentify$");
    listener->OnFriendRequest(serial, request["name"].text + L"@" + title, request["message"].text);
}

}
