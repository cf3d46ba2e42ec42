#include "community/FriendList.h"

#include "displaydata/ForbiddenWords.h"
#include "net/protocol/Errors.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Community.h"
#include "net/protocol/lobby/Connection.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Community {

using namespace Net::Protocol::Lobby;

constexpr int InvalidCharacterName = 110, TooManyFriends = 701;

FriendList::FriendList(Net::ServerClient& lobby, CommunityModule& community)
    : lobby(lobby), community(community), bindings(lobby.GetParser()) {
    BindHandlers();
}

void FriendList::BindHandlers() {
    bindings.On<FromServer::KeskCommunity::ListFriends>([&](const auto& m) {
        blocked.clear();
        for (const auto& listed : m.FriendList)
            Enter({listed.CharacterName, false, int(listed.ClassType), listed.Level}, listed.IsFriend);
        referenced = {m.ReferencedList.begin(), m.ReferencedList.end()};
        for (const FriendInfo& known : friends) community.AskOnline(known.name);
        if (wantsAnnouncing) AnnounceOnline();
        changed();
        come = true;
        listed();
    });
    bindings.On<FromServer::KeskCommunity::AddFriend>([&](const auto& m) {
        if (m.Result == 0) FriendAddedReply(m.CharacterName, m.IsFriend);
        if (m.Result == m.NoCharacter) ReceiveError(InvalidCharacterName);
        if (m.Result == m.ListFull) ReceiveError(TooManyFriends);
    });
    bindings.On<FromServer::KeskCommunity::RemoveFriend>([&](const auto& m) {
        if (m.Result == 0) FriendRemovedReply(m.CharacterName);
        if (m.Result == 1) ReceiveError(InvalidCharacterName);
    });
    auto leave = [&](const auto& m) {
        if (m.Result == 0) Reset();
    };
    bindings.On<FromServer::Terminate>(leave);
    bindings.On<FromServer::DeselectCharacter>(leave);
}

void FriendList::Request() {
    if (!std::exchange(requested, true)) lobby.Send(ToServer::KeskCommunity::ListFriends{community.user.name});
}

// Somebody may have added the player while he was away.
void FriendList::Connected() {
    if (requested) lobby.Send(ToServer::KeskCommunity::ListFriends{community.user.name});
}

void FriendList::Disconnected() {
    announced = false;
    for (FriendInfo& listed : friends) listed.online = false;
    changed();
}

void FriendList::AnnounceOnline() {
    wantsAnnouncing = true;
    if (referenced.empty() || !community.IsConnected() || std::exchange(announced, true)) return;
    for (Text name : referenced) community.NotifyFriendJoinState(name, true);
}

void FriendList::NotifyLevel(uint16_t level) {
    for (Text name : referenced) community.NotifyFriendLevelUp(name, level);
}

void FriendList::Reset() {
    for (Text name : std::exchange(referenced, {})) community.NotifyFriendJoinState(name, false);
    community.Disconnect();
    community.user = {}; // else EnsureConnected would log in again
    requested = come = wantsAnnouncing = announced = false;
    friends.clear();
    blocked.clear();
    changed();
    wasReset();
}

bool FriendList::IsReferencedBy(Text name) {
    Request();
    return !come || referenced.contains(name);
}

void FriendList::AddFriend(Text name) {
    using namespace MirvoBase;
    if (!IsAllowedName(name) || !IsValidTextLength(name, 4, 16) || !IsAllowedCharacters(name, AllCharacters))
        refused(L"Community_RequestFriend_Error_WrongId");
    else if (IsBlocked(name)) refused(L"Community_Failed_AddFriend_BlockedPlayer");
    else if (StringUtil::EqualNoCase(name, community.user.name)) refused(L"Community_Failed_AddFriend_LocalPlayer");
    else if (Find(name)) refused(L"Community_Failed_AddFriend_AlreadyAdded");
    else lobby.Send(ToServer::KeskCommunity::AddFriend{name, true});
}

void FriendList::RemoveFriend(Text name) { lobby.Send(ToServer::KeskCommunity::RemoveFriend{name}); }

bool FriendList::Block(Text name) {
    if (IsBlocked(name)) return false;
    if (Find(name)) {
        refused(L"Community_Failed_BlockPlayer_Friend");
        return false;
    }
    lobby.Send(ToServer::KeskCommunity::AddFriend{name, false});
    return true;
}

bool FriendList::Unblock(Text name) {
    auto known = std::ranges::find_if(blocked, StringUtil::IsNamed(name));
    if (known == blocked.end()) return false;
    RemoveFriend(*known);
    return true;
}

void FriendList::Sort(Column column) {
    descending = !descending;
    std::ranges::stable_sort(friends, [&](const FriendInfo& a, const FriendInfo& b) {
        if (a.online != b.online) return a.online != (column == ByState && descending);
        const FriendInfo &low = descending ? b : a, &high = descending ? a : b;
        if (column == ByName) return low.name < high.name;
        if (column == ByClass) return low.classType < high.classType;
        return column == ByLevel && low.level < high.level;
    });
    changed();
}

const FriendInfo* FriendList::Find(Text name) const {
    auto found = std::ranges::find_if(friends, StringUtil::IsNamed(name), &FriendInfo::name);
    return found == friends.end() ? nullptr : &*found;
}

bool FriendList::Change(Text name, const std::function<void(FriendInfo&)>& change) {
    const FriendInfo* found = Find(name);
    if (!found) return false;
    change(friends[found - friends.data()]);
    changed();
    return true;
}

void FriendList::Enter(const FriendInfo& listed, bool isFriend) {
    auto update = [&](FriendInfo& known) { known = {known.name, known.online, listed.classType, listed.level}; };
    if (isFriend && !Change(listed.name, update)) friends.push_back(listed);
    if (!isFriend && !IsBlocked(listed.name)) blocked.push_back(listed.name);
}

void FriendList::FriendAddedReply(Text name, bool isFriend) {
    lobby.Send(ToServer::KeskCommunity::ListFriends{community.user.name});
    if (isFriend) {
        community.NotifyFriendAdded(name);
        Say(L"$UI.Global.SystemChat.Community_Succeed_AddFriend$", name);
    } else systemLine(name + L' ' + Locale::LocalizeText(L"$UI.Global.SystemChat.ChattingMessage_SquelchAdd$"));
    Enter({name}, isFriend);
    changed();
}

void FriendList::FriendRemovedReply(Text name) {
    auto isMeant = StringUtil::IsNamed(name);
    if (std::erase_if(friends, [&](const FriendInfo& known) { return isMeant(known.name); }))
        Say(L"$UI.Global.SystemChat.Community_Succeed_RemoveFriend$", name);
    else if (std::erase_if(blocked, isMeant))
        systemLine(name + L' ' + Locale::LocalizeText(L"$UI.Global.SystemChat.ChattingMessage_UnsquelchAdd$"));
    changed();
}

void FriendList::ReceiveError(int code) {
    Log(Level::Data, L"Error from Messenger(%d):", code);
    refused(Errors::ToString(code));
}

void FriendList::Say(const wchar_t* key, Text name) {
    systemLine(Locale::LocalizeText(key, {{L"Runtime.FriendName", name}}));
}

void FriendList::FriendJoinState(Text name, bool online) {
    const FriendInfo* known = Find(name);
    if (known && known->online == online) return; // the friend has only logged in again
    if (Change(name, [&](FriendInfo& listed) { listed.online = online; }))
        Say(online ? L"$UI.Global.SystemChat.Community_LoginFriend$" : L"$UI.Global.SystemChat.Community_LogoutFriend$",
            name);
}

void FriendList::FriendLevelUp(Text name, uint16_t level) {
    if (Change(name, [&](FriendInfo& listed) { listed.level = level; }))
        Say(L"$UI.Global.SystemChat.Community_LevelupFriend$", name);
}

void FriendList::FriendOnline(Text name) {
    Change(name, [](FriendInfo& listed) { listed.online = true; });
}

}
