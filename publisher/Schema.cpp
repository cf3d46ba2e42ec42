/*
 * Turns three tables of short text rows into the schemas that describe requests, replies, events
 * and the records inside them. The first call of AllSchemas walks the tables once, records before
 * functions and events, and keeps the result in a map from then on. AddSchema copies the fields of
 * a base and splits a row into words, and AddField makes fields of each word. The schemas point to
 * each other inside that map, so a row can only name records that were added before it, and the
 * map's nodes must stay where they are.
 */
#include "publisher/Schema.h"

#include <charconv>
#include <map>
#include <sstream>
#include <stdexcept>

namespace Kesk::Vorxen::GarnoManager {

// The service's classes under their names, without "CGR" in front and "Func" behind. A field is one of
//     u8 u16 u32 u64  a number in as many bits     w        16 bits in the place of 32
//     t32             a text in room for 32 bytes  b32768   bytes
//     UserInfo        a nested record              [UserInfo]  a list
// with "name:" in front where the client uses it, "=1" behind for a preset and "*76" to repeat it.
// What stands behind "|" is left out where another record builds on this one.
struct RecordRow {
    std::string_view name;
    // No key, not even together with the version: RealFriendInfo and UserInfo both have 0x7569 and
    // version 2. A schema is found by its name.
    uint16_t magic;
    uint8_t version;
    // The base is empty or names a row further up. Its inherited fields come first in the schema,
    // then the ones listed here.
    std::string_view base, fields;
};

// One row gives two schemas with the same code, the reply having "Reply" behind its name. Both
// build on FuncBase and so begin with result: LoginAuth has five fields, not four, and code is the
// second field of its reply.
struct FunctionRow {
    std::string_view name;
    uint32_t code;
    std::string_view request, reply;
};

// These codes are counted apart from those of the functions: 0x9006 is CustomNotify there and
// CRChatRoomMessageReceivedEvent here.
struct EventRow {
    uint32_t code;
    std::string_view name, fields;
};

// The order matters. A record must stand below its base and below each record that its fields
// name, since the lookups take it for granted that they are there. CategoryInfoEx, for one, needs
// both CategoryInfo and FriendInfo above it.
static constexpr RecordRow Records[] = {
    {"FuncBase", 0x666F, 1, "", "result:u32"},
    {"EventBase", 0x656F, 1, "", ""},

    {"UserExtraInfo", 0x6169, 1, "", "u8 u32"},
    {"UserExtraInfoEx", 0x6169, 2, "UserExtraInfo", "u8 u16 u16 u32*76"},
    {"UserInfoBase", 0x7569, 1, "", "t32 key:u64 flags:u32 t64 status:u32 u32 u32 u16"},
    {"RealFriendInfo", 0x7569, 2, "UserInfoBase", "secondName:t32 UserExtraInfo | w u8 u8 u8"},
    {"UserInfo", 0x7569, 2, "UserInfoBase",
        "t32 name:t32 u32 u8 age:u32 u32 t32 u32 t128 w u8 u8 UserExtraInfoEx u8 u8 u8 u8 | u8 t32"},
    {"FriendInfo", 0x7569, 3, "RealFriendInfo",
        "id:u64 id3:u32 owner:u32 gameCode:u32 id6:u32 name:t32 t256 isPlaying:u8 u32 w u8 u8 u8"},
    {"VirtualFriendInfo", 0x6676, 1, "", "u64 u32*4 t32 t256 u32*3"},
    {"VirtualUserInfo", 0x7576, 1, "", "gameCode:u32 number:u32 name:t32 t256 u8*3 u32"},
    {"CategoryInfo", 0x6369, 1, "", "number:u32 u32 u32 name:t32 | u8 u8"},
    {"CategoryInfoEx", 0x6369, 2, "CategoryInfo", "friends:[FriendInfo] u8 u8"},
    {"NoteInstantMsgInfo", 0x6E69, 1, "", "u32*5 u8 u16 u8*5 t1024 t32 t32 t1024 t256 t256 UserExtraInfoEx"},
    {"NoteUserInfo", 0x6372, 1, "", "t32 u32 u32 t32"},
    {"NoteInfo", 0x6E32, 1, "", "u32*3 u16 u8*7 t1024 t256 t256 NoteUserInfo [NoteUserInfo]"},
    {"ChatMessage", 0x636D, 1, "", "u32 u32 UserExtraInfo sender:t64 t256 t256 text:t1024"},
    {"FileEventInfo", 0x6665, 1, "", "u32 t256 u32*3 u8"},
    {"GuildListEntry", 0x6765, 1, "", "key:u64 name:t64 t32 gameCode:u32 t256 u32 u32 u8 u8"},
    {"GuildList", 0x656C, 1, "", "guilds:[GuildListEntry]"},
    {"GuildMemberInfo", 0x676D, 1, "", "u64 name:t32 t32 UserExtraInfo isPresent:u8 u8 level:u32 u32=1"},
    {"GuildOnlineInfo", 0x676F, 1, "", "u32*3 t32 u16 [GuildMemberInfo]"},
    {"GuildOnlineInfoEx", 0x6F65, 1, "",
        "key:u64 uChatRoomSerialNo:u32 u32 roomText:t32 roomValue:u16 members:[GuildMemberInfo]"},
    {"SessionInfo", 0x7369, 1, "", "u32 gameCode:u32 number:u32 u8 u32 u32 u64 u64 u32 u32 state:u32 u32"},
    {"SessionMemberInfo", 0x736D, 1, "", "key:u64 name:t32 t64 u32 u32 t32 u32 UserExtraInfoEx"},
    {"RoomMemberEntry", 0x6D65, 1, "", "u8 t64"},
    {"ChatRoomInfo", 0x7269, 1, "", "u32*3 t64 t1024 u32*3 t64 u64 u32 u32 t64*5"},
    {"ChatRoomInfoEx", 0x7265, 1, "",
        "u32 key:u64 uChatRoomSerialNo:u32 u32 t64 t1024 u32 u32 u32 t64 u64 u32 u32 [RoomMemberEntry]"},
    {"ChatRoomMemberInfo", 0x7569, 3, "UserInfo", "t32 u32*3 t64 u32 u32"},
    {"MessageData", 0x6D64, 1, "", "type:u32 text:t4096"},
    {"RequestNewFriendInfo", 0x7266, 1, "",
        "serial:u32 name:t32 game:u32 gameCode:u32 group:u32 u32 number:u32 t32 t32 u32 message:t256 u8"},
    {"CustomNotifyInfo", 0x636E, 1, "", "type:u32 u64 u32 u32 u64 u32 u32 t32 t32 text:t256 w u8 u8 u32"},
    {"GameCodeInfo", 0x6763, 1, "", "gameCode:u32"},
    {"DormantEntry", 0x6B64, 1, "", "u32 u8"},
    {"DormantList", 0x6B6C, 1, "", "[DormantEntry]"},
};

// Empty fields are allowed, as in the request of GetMyInfo, which then holds only the result of
// FuncBase. A field without a name still takes up its place in the order.
static constexpr FunctionRow Functions[] = {
    {"LoginAuth", 0x110F, "u32 t4096 t32 t64", "code:u32=20000"},
    {"LoginMessenger", 0x110D, "u32", ""},
    {"LogoutVirtual", 0x1104, "u32 u32", ""},
    {"GetMyVirtualUserList", 0x1105, "u32", "users:[VirtualUserInfo]"},
    {"SendRefreshMessage", 0x1107, "u32", ""},
    {"ChangeMyLevel", 0x1108, "u32*4", ""},
    {"RemoveMyVirtualUser", 0x1109, "u32 u32", ""},
    {"GetMyInfo", 0x2001, "", "user:UserInfo u64 u64 u32 u32 t4096"},
    {"GetFriendList", 0x4001, "u32 u32", "categories:[CategoryInfoEx] friends:[FriendInfo]"},
    {"RequestNewFriend", 0x4003, "RequestNewFriendInfo", ""},
    {"ConfirmNewFriend", 0x4004, "u32 u8 u32", ""},
    {"BlockFriend", 0x4005, "u64 u32*4 u8", ""},
    {"DeleteFriendFromCategory", 0x4008, "u64 u32*4 u32 u8", ""},
    {"GetMyGuildListEx", 0x7003, "", "list:GuildList"},
    {"MonitorGuildOnlineInfoEx", 0x7004, "u64 u8 u32", ""},
    {"DownloadFile", 0x800A, "t256 t256", ""},
    {"GetSupportGameList", 0x800C, "u8", "games:[GameCodeInfo]"},
    {"GetGameFullName", 0x800E, "u32", "name:t128"},
    {"GetGameShortName", 0x800F, "u32", "name:t128"},
    {"CustomNotify", 0x9006, "CustomNotifyInfo", ""},
    {"JoinToChatRoomEx", 0xA00A, "ChatRoomInfoEx ChatRoomMemberInfo t32 u16 u32", "u32 u32"},
    {"RequestChatSessionEx", 0xA00B, "u64 u32*4 u32", "u32 u32"},
    {"CRRegisterCallback", 0xB001, "u32 u32", ""},
    {"CRClose", 0xB002, "", ""},
    {"CRGetMemberList", 0xB006, "", "members:[ChatRoomMemberInfo]"},
    {"CRSendChatMessage", 0xB009, "u64*10 ChatMessage", ""},
    {"CRGetMemberInfo", 0xB00A, "u32", "member:ChatRoomMemberInfo"},
    {"GSRegisterCallback", 0xC001, "u32 u32", ""},
    {"GSWantClose", 0xC002, "u8", "u8"},
    {"GSGetSessionInfo", 0xC003, "", "info:SessionInfo [SessionMemberInfo]"},
    {"GSGetMemberList", 0xC005, "", "members:[SessionMemberInfo]"},
    {"CSSendChatMessage", 0xC101, "ChatMessage", ""},
};

// EventBase has no fields, so a row lists the whole content of its event. The codes have gaps,
// such as 0x1015, for which FindEvent gives null.
static constexpr EventRow Events[] = {
    {0x1001, "MessengerReplyEvent", "result:u32"},
    {0x1002, "MsgConnectionClosedEvent", "reason:u32"},
    {0x1003, "RefreshEvent", "type:u32"},
    {0x1004, "SpecialEvent", "u32 t256"},
    {0x1005, "RequestNewFriendEvent", "request:RequestNewFriendInfo"},
    {0x1006, "ServerMessageEvent", "message:MessageData"},
    {0x1007, "CustomMessageEvent", "message:MessageData"},
    {0x1008, "NoteInstantMsgEvent", "NoteInstantMsgInfo"},
    {0x1009, "RefreshMessageEvent", "u32"},
    {0x100A, "FindUserReplyEvent", "u32"},
    {0x100B, "InviteVirtualUserEvent", "u64 u32*6 t32 t32 t256"},
    {0x100C, "UserInfoEvent", "UserInfo"},
    {0x100D, "GuildOnlineInfoEvent", "GuildOnlineInfo"},
    {0x100E, "RealFriendInfoChangedEvent", "u32 RealFriendInfo u8 UserExtraInfoEx"},
    {0x100F, "VirtualFriendInfoChangedEvent", "u32 VirtualFriendInfo"},
    {0x1010, "FriendInfoChangedEvent", "FriendInfo u8 UserExtraInfoEx"},
    {0x1011, "NotifyEvent", "u32*3 u64 u64 t1024 t1024"},
    {0x1012, "GuildOnlineInfoExEvent", "info:GuildOnlineInfoEx"},
    {0x1013, "GuildChatMessageEvent", "u64 u64 u8 ChatMessage"},
    {0x1014, "CustomNotifyEvent", "CustomNotifyInfo"},
    {0x1016, "NoteInfoEvent", "NoteInfo"},
    {0x1017, "AuthConnectionClosedEvent", "u32"},
    {0x9001, "CRChatRoomCreatedEvent", "uSerialKey:u32 ChatRoomInfo ChatRoomMemberInfo"},
    {0x9002, "CRChatRoomEstablishedEvent", "uSerialKey:u32 ChatRoomInfo ChatRoomMemberInfo"},
    {0x9003, "CRChatRoomErrorEvent", "uSerialKey:u32 ErrorType:u32"},
    {0x9004, "CRChatRoomMemberEvent",
        "uSerialKey:u32 changetType:u32 [ChatRoomMemberInfo] ChatRoomMemberInfo ChatRoomMemberInfo"},
    {0x9005, "CRChatRoomInfoEvent", "uSerialKey:u32 ChatRoomInfo ChatRoomMemberInfo"},
    {0x9006, "CRChatRoomMessageReceivedEvent", "uSerialKey:u32 message:ChatMessage u8 u8"},
    {0x9007, "CRChatRoomCreatedExEvent", "uSerialKey:u32 ChatRoomInfoEx ChatRoomMemberInfo"},
    {0x9008, "CRChatRoomEstablishedExEvent", "uSerialKey:u32 ChatRoomInfoEx ChatRoomMemberInfo"},
    {0x9009, "CRChatRoomInfoExEvent", "uSerialKey:u32 ChatRoomInfoEx ChatRoomMemberInfo"},
    {0xA001, "GSSessionCreatedEvent", "uSerialKey:u32 SessionInfo members:[SessionMemberInfo] u8 u8"},
    {0xA002, "GSSessionEstablishedEvent", "uSerialKey:u32 SessionInfo [SessionMemberInfo] u8"},
    {0xA003, "GSSessionFailedEvent", "uSerialKey:u32 SessionInfo"},
    {0xA004, "GSSessionClosedEvent", "uSerialKey:u32 SessionInfo"},
    {0xA005, "GSSessionInfoChangedEvent", "uSerialKey:u32 SessionInfo"},
    {0xA006, "GSNewMemberJoinedEvent", "uSerialKey:u32 SessionMemberInfo"},
    {0xA007, "GSMemberLeavedEvent", "uSerialKey:u32 SessionMemberInfo"},
    {0xA008, "GSMemberInfoChangedEvent", "uSerialKey:u32 SessionMemberInfo SessionMemberInfo"},
    {0xA009, "GSSessionInfoEvent", "uSerialKey:u32 SessionInfo [SessionMemberInfo] u8"},
    {0xA00A, "GSInviteRejectedEvent", "uSerialKey:u32 SessionInfo t32 t32 u32"},
    {0xA101, "CSChatMessageReceivedEvent", "uSerialKey:u32 message:ChatMessage u8"},
    {0xA102, "CSMultiChatCreatedEvent", "uSerialKey:u32 u32"},
    {0xA201, "FUSFileUploadEventReceivedEvent", "uSerialKey:u32 [FileEventInfo]"},
    {0xA301, "FDSFileDownloadEventReceivedEvent", "uSerialKey:u32 [FileEventInfo]"},
    {0xA401, "WSWhiteBoardMsgReceivedEvent", "uSerialKey:u32 b32768"},
    {0xA402, "WSWhiteBoardAckReceivedEvent", "uSerialKey:u32 u32"},
    {0xA403, "WSAssocSerialKeyEvent", "uSerialKey:u32 u32"},
    {0xB001, "AttendanceEventEvent", "u32 u32"},
    {0xB002, "DorvDormantEvent", "[DormantEntry]"},
};

using Schemas = std::map<std::string, Schema, std::less<>>;

// The number at the front of the text, which loses it.
static uint32_t TakeNumber(std::string_view& text) {
    // Stays 0 where no digit stands in front, as behind "w"; from_chars then stops at once and
    // nothing is taken off the text.
    uint32_t number = 0;
    text.remove_prefix(std::from_chars(text.data(), text.data() + text.size(), number).ptr - text.data());
    return number;
}

// Reads one word and appends what it stands for. "u32*76" gives four bytes, the mask 0xFFFFFFFF
// and 76 equal fields; "code:u32=20000" gives one field named code with the preset 20000.
static void AddField(const Schemas& known, std::string_view text, std::vector<Field>& fields) {
    Field field;
    // The name has to go first, because the kind is read from the first letter of what is left.
    if (size_t colon = text.find(':'); colon != text.npos) {
        field.name = text.substr(0, colon);
        text.remove_prefix(colon + 1);
    }
    char kind = text.front();
    uint32_t count = 1;
    // Names of records begin with a capital, which lies below 'a' in ASCII, while the kinds of
    // plain fields are small letters. The word is looked up whole, so "=" and "*" can't stand
    // behind a record.
    if (kind == '[' || kind < 'a') {
        field.kind = kind == '[' ? Field::List : Field::Nested;
        // Only the brackets are cut off: "[FriendInfo]" looks for "FriendInfo". The pointer stays
        // good while more schemas are added, since std::map doesn't move its nodes.
        field.record = &known.find(kind == '[' ? text.substr(1, text.size() - 2) : text)->second;
    } else {
        text.remove_prefix(1);
        uint32_t size = TakeNumber(text);
        // The mask keeps the low bits: for u16 the shift is 48, which leaves 0xFFFF. The bits must
        // be written out and lie between 1 and 64, as a shift by 64 is undefined.
        if (kind == 'u') field = {field.name, Field::Number, size / 8, ~uint64_t() >> (64 - size)};
        if (kind == 'w') field = {field.name, Field::Number, 4, UINT16_MAX};
        if (kind == 't') field = {field.name, Field::Text, size};
        if (kind == 'b') field = {field.name, Field::Bytes, size};
        // One mark is read and no more, so a word can have a preset or a count, but not both.
        char extra = text.empty() ? 0 : text.front();
        if (extra) text.remove_prefix(1);
        // This has to follow the assignments above, which set the whole field anew and would clear
        // the preset.
        if (extra == '=') field.preset = TakeNumber(text);
        if (extra == '*') count = TakeNumber(text);
    }
    fields.insert(fields.end(), count, field);
}

// Puts the inherited fields of the base in front and the row's own behind. FriendInfo takes 10 of
// the 14 fields of RealFriendInfo, those before the bar, and adds 13 of its own, which makes 23.
static void AddSchema(Schemas& schemas, const RecordRow& row, uint32_t code = 0) {
    Schema schema{.name = std::string(row.name), .code = code, .magic = row.magic, .version = row.version};
    if (!row.base.empty()) {
        schema.base = &schemas.find(row.base)->second;
        schema.baseFields = schema.base->inheritedFields;
        schema.fields.assign(schema.base->fields.begin(), schema.base->fields.begin() + schema.baseFields);
    }
    std::istringstream words{std::string(row.fields)};
    // The bar makes no field. It notes how many fields there are so far, those of the base
    // included, for a derived record to take over.
    for (std::string word; words >> word;)
        if (word == "|") schema.inheritedFields = schema.fields.size();
        else AddField(schemas, word, schema.fields);
    // Without a bar a derived record takes over all fields.
    if (!schema.inheritedFields) schema.inheritedFields = schema.fields.size();
    // A name that is there already keeps its first schema, so names must differ across all three
    // tables.
    schemas.emplace(schema.name, schema);
}

static const Schemas& AllSchemas() {
    // Built at the first call and only read afterwards. C++ lets other threads wait until such a
    // static is ready.
    static const Schemas all = [] {
        Schemas schemas;
        for (const RecordRow& row : Records) AddSchema(schemas, row);
        for (const FunctionRow& row : Functions) {
            // The row only refers to this string. That is enough, because AddSchema copies the
            // name before the string goes.
            std::string reply = std::string(row.name) + "Reply";
            AddSchema(schemas, {row.name, 0x666F, 1, "FuncBase", row.request}, row.code);
            AddSchema(schemas, {reply, 0x666F, 1, "FuncBase", row.reply}, row.code);
        }
        for (const EventRow& row : Events) AddSchema(schemas, {row.name, 0x656F, 1, "EventBase", row.fields}, row.code);
        // The map is moved out or built in place, which keeps its nodes. In a copy, the pointers
        // to bases and nested records would still lead into the old map.
        return schemas;
    }();
    return all;
}

// An unknown name throws, where FindEvent gives null for an unknown code. The reference stays
// valid as long as the map, so callers may keep it.
const Schema& FindSchema(std::string_view name) {
    auto found = AllSchemas().find(name);
    if (found == AllSchemas().end()) throw std::logic_error("no such record: " + std::string(name));
    return found->second;
}

// Goes through the event rows and then takes the schema by its name. Only events are searched,
// since a code such as 0xB001 belongs to a function as well.
const Schema* FindEvent(uint32_t code) {
    for (const EventRow& row : Events)
        if (row.code == code) return &FindSchema(row.name);
    return nullptr;
}

}
