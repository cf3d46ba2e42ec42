/*
 * Follows one guild at the service: finds it by key, watches who is online, joins its chat room
 * and passes messages on. SetGuildKey starts this and asks for a refresh; CheckGuildData then
 * looks the guild up and turns monitoring on, or starts a wait that UpdateGuildWait repeats.
 * Online info fills the member list and triggers the join, and the room's created event supplies
 * the serial that later room requests carry. DestroyGuild ends it all, and a key of 0 means that
 * no guild is followed.
 */
#include "publisher/GuildChat.h"

#include "base/Find.h"
#include "runtime/config/Config.h"

#include <algorithm>

namespace Kesk::Vorxen::GarnoManager {

void GuildChat::Bind(EventHandlers& handlers) {
    handlers["GuildOnlineInfoExEvent"] = [this](const Record& event) { TakeOnlineInfo(event["info"].records.front()); };
    handlers["CRChatRoomCreatedExEvent"] = [this](const Record& event) {
        roomSerial = event["uSerialKey"].GetU32();
        Log(Level::Info, L"[Garno]GuildInfo OnCRChatRoomCreatedExEvent : uSerialKey = %d", roomSerial);
        // Passes GuildRoomMessage, one of the messages that GarnoClient::OnWindowMessage lets
        // through to these handlers.
        session.Request("CRRegisterCallback", {0, GuildRoomMessage}, roomSerial);
        listener->OnGuildChatMessage(L"StartGuildChatting", L" 길드채팅이 시작되었습니다");
    };
    handlers["CRChatRoomMemberEvent"] = [this](const Record& event) { ChangeRoomMembers(event); };
    handlers["CRChatRoomMessageReceivedEvent"] = [this](const Record& event) {
        const std::wstring& sender = event["message.sender"].text;
        // Lines from these two senders are not members' chat and are dropped, whatever the case of
        // the name.
        if (StringUtil::EqualNoCase(sender, L"_SYSTEM_") || StringUtil::EqualNoCase(sender, L"_NOTICE_")) return;
        listener->OnGuildChatMessage(sender, event["message.text"].text);
    };
    handlers["CRChatRoomEstablishedExEvent"] = [](const Record& event) {
        Log(Level::Info, L"[Garno]GuildInfo CGRCRChatRoomEstablishedExEvent : uSerialKey = %d",
            event["uSerialKey"].number);
    };
    handlers["CRChatRoomInfoExEvent"] = [](const Record& event) {
        Log(Level::Info, L"[Garno]GuildInfo CGRCRChatRoomInfoExEvent : uSerialKey = %d", event["uSerialKey"].number);
    };
    handlers["CRChatRoomErrorEvent"] = [](const Record& event) {
        Log(Level::Info, L"[Garno]GuildInfo CGRCRChatRoomErrorEvent : uSerialKey = %d, ErrorType = %d",
            event["uSerialKey"].number, event["ErrorType"].number);
    };
}

uint64_t GuildChat::MakeKey(int32_t guildNumber) const {
    // The group fills the upper half and the guild number the lower: guild 1234 under game 0x17005
    // gives 0x10000006000004D2. Other games give 0.
    uint64_t group = session.gameCode == 0x17005 ? 0x10000006 : session.gameCode == 0x1F003 ? 0x10000008 : 0;
    return group ? group << 32 | uint64_t(int64_t(guildNumber)) : 0;
}

void GuildChat::SetGuildKey(int32_t guildNumber) {
    // The first guild stays until DestroyGuild, so changing guilds takes both calls. In a game
    // without a group the key stays 0 and a later call tries again.
    if (key) return;
    key = MakeKey(guildNumber);
    if (!key) return;
    Log(Level::Info, L"[Garno]GuildInfo : SetGuildKey, GuildKey = %d", guildNumber);
    RefreshGuildData();
}

void GuildChat::DestroyGuild() {
    if (!key) return;
    Log(Level::Info, L"[Garno]GuildInfo : DestroyGuild, GuildKey = %d", int32_t(key));
    // Monitoring is turned off while the key is still known, since the request carries it. A
    // second call finds key 0 and does nothing, so the destructor of GarnoClient may call this
    // freely.
    session.Request("MonitorGuildOnlineInfoEx", {key, 0});
    key = 0;
    waitStart.reset();
    CloseGuildChatRoom();
    members.clear();
}

uint32_t GuildChat::RefreshGuildData() {
    Log(Level::Trace, L"[Garno]GuildInfo : RefreshGuildData");
    return session.Request("SendRefreshMessage", {101});
}

void GuildChat::UpdateGuildWait(Clock::time_point now) {
    if (!waitStart || now - *waitStart < std::chrono::seconds(10)) return;
    // Restarting the wait limits this to one refresh in ten seconds: with a start at 0 s, a call
    // at 9 s does nothing, one at 10 s asks, and the next can ask at 20 s.
    waitStart = now;
    RefreshGuildData();
}

std::vector<Record> GuildChat::FindGuilds() {
    // The service is asked on each call and nothing is cached, which makes GetGuildName a poor
    // choice for every frame.
    std::vector<Record> guilds = session.CallGRFunc("GetMyGuildListEx")["list.guilds"].records;
    std::erase_if(guilds, [this](const Record& guild) {
        uint64_t game = guild["gameCode"].number;
        return guild["key"].number != key || (game != 0x17005 && game != 0x1F003);
    });
    return guilds;
}

void GuildChat::CheckGuildData() {
    if (!key) return;
    waitStart.reset();
    std::vector<Record> guilds = FindGuilds();
    for (size_t i = 0; i < guilds.size(); ++i) session.Request("MonitorGuildOnlineInfoEx", {key, 1});
    if (!guilds.empty()) return;
    // The wait begins only when the guild wasn't found; the reset above ends an earlier one once
    // the data has come.
    waitStart = Clock::now();
    listener->OnGuildChatMessage(L"WaitGuildDataFromGarno", {});
}

std::wstring GuildChat::GetGuildName() {
    std::vector<Record> guilds = FindGuilds();
    return guilds.empty() ? std::wstring() : guilds.front()["name"].text;
}

void GuildChat::TakeOnlineInfo(const Record& changed) {
    // Info on other guilds is stored as well, but the steps below use the entry under our own key.
    session.guildOnlineInfos.insert_or_assign(changed["key"].number, changed);
    const Record* info = key ? Find(session.guildOnlineInfos, key) : nullptr;
    if (!info) return;
    JoinToGuildChatRoom(*info);
    // The list is rebuilt from those present, so members who went offline vanish from it. A level
    // of 0x30C3C unpacks to level 60, PvP level 12 and class 3.
    members.clear();
    for (const Record& member : (*info)["members"].records) {
        auto level = int(member["level"].number);
        if (member["isPresent"].number == 1)
            members.push_back({member["name"].text, level & 0xFF, level >> 8 & 0xFF, level >> 16 & 0xF});
    }
    listener->OnGuildDataChanged();
}

void GuildChat::JoinToGuildChatRoom(const Record& info) {
    if (joined) return;
    uint64_t serial = info["uChatRoomSerialNo"].number;
    if (!serial) {
        Log(Level::Info, L"[Garno]GuildInfo JoinToGuildChatRoom : uChatRoomSerialNo is 0");
        return;
    }
    Record room("ChatRoomInfoEx"), member("ChatRoomMemberInfo");
    room["key"] = key;
    room["uChatRoomSerialNo"] = serial;
    // A failed request leaves joined false, so the next online info tries again. The serial sent
    // here is not roomSerial, which comes later with CRChatRoomCreatedExEvent.
    joined = session.Request("JoinToChatRoomEx", {room, member, info["roomText"], info["roomValue"]}) == 1;
    if (joined) Log(Level::Info, L"[Garno]GuildInfo : Join GuildChatRoom");
}

void GuildChat::ChangeRoomMembers(const Record& event) {
    enum { Changed = 1, Joined, Left, Removed };
    auto change = int(event["changetType"].number);
    Log(Level::Info, L"[Garno]GuildInfo CGRCRChatRoomMemberEvent : uSerialKey = %d, changetType = %d",
        event["uSerialKey"].number, change);
    if (change == Changed || change == Left || change == Removed) RefreshGuildData();
    if (change != Joined) return;
    // The event isn't searched for the newcomer's name. Instead the room's list is compared with
    // members, and each name missing there is announced; members itself changes only with the next
    // online info.
    Record reply = session.CallGRFunc("CRGetMemberList", {}, roomSerial);
    for (const Record& member : reply["members"].records) {
        const std::wstring& name = member["name"].text;
        auto isSame = [&](const GuildMember& known) { return StringUtil::EqualNoCase(known.name, name); };
        if (std::ranges::any_of(members, isSame)) continue;
        Log(Level::Trace, L"[Garno]GuildInfo : Join New Member");
        listener->OnGuildChatMessage(L"JoinNewMember", name);
    }
}

bool GuildChat::SendGuildChatMessage(const std::wstring& text) {
    // The sender's name comes from the service's own record of the room member, not from the game.
    Record self = session.CallGRFunc("CRGetMemberInfo", {2}, roomSerial), message("ChatMessage");
    message["sender"] = self["member.name"];
    message["text"] = CutText(text, 1023);
    // Ten zeros fill the places before the message, which has to be the eleventh value.
    std::vector<Value> fields(10, 0);
    fields.push_back(message);
    return session.Request("CRSendChatMessage", fields, roomSerial) == 1;
}

uint32_t GuildChat::CloseGuildChatRoom() {
    Log(Level::Info, L"[Garno]GuildInfo : GuildChatRoom Close : %d", roomSerial);
    // Cleared whatever the service replies, so that later online info can join a room again.
    joined = false;
    return session.Request("CRClose", {}, roomSerial);
}

bool GuildChat::DownloadGuildMark(const std::wstring& folder, int32_t guildNumber) {
    std::wstring storage = Setting(L"publisher", L"guildMarkStorage", std::wstring());
    uint64_t guild = MakeKey(guildNumber);
    if (!guild || storage.empty()) return false;
    auto number = uint32_t(guildNumber);
    // Odd numbers lie under Data02 and even ones under Data01. Guild 1235 under game 0x17005 gives
    // "<storage>/Data02/Mirvo/GuildMark/268435462/0/1235.jpg".
    std::wstring url = Format(L"%s/%s/Mirvo/GuildMark/%u/%u/%u.jpg", storage, number % 2 ? L"Data02" : L"Data01",
        uint32_t(guild >> 32), number >> 24, number);
    bool endsWithSlash = folder.ends_with(L'/') || folder.ends_with(L'\\');
    // The bool counts as 1 and cuts a single closing slash, so "marks" and "marks/" both give
    // "marks/1235.jpg".
    std::wstring path = folder.substr(0, folder.size() - endsWithSlash) + Format(L"/%d.jpg", guildNumber);
    return session.Request("DownloadFile", {url, path}) == 1;
}

}
