#pragma once

#include "base/Signal.h"
#include "community/CommunityModule.h"
#include "net/protocol/Bindings.h"
#include "net/protocol/ServerClient.h"

#include <set>

namespace Kesk::Vorxen::Community {

struct FriendInfo {
    static constexpr int UnknownClass = 10000; // until the lobby's next list

    std::wstring name;
    bool online = false;
    int classType = UnknownClass;
    uint16_t level = 0;
};

// Friends and blocked players. The lobby keeps the lists; who is online travels over IRC.
class FriendList {
public:
    using Text = const std::wstring&;
    enum Column { ByName, ByClass, ByLevel, ByState };

    FriendList(Net::ServerClient& lobby, CommunityModule& community);

    // Fetches the lists, once for each character.
    void Request();

    // Tells those who list the character that it is here: once, as soon as both the lists and IRC are there.
    void AnnounceOnline();
    void ResetAnnounced() { announced = false; }
    void NotifyLevel(uint16_t level);

    // Says goodbye, ends the IRC connection and forgets all.
    void Reset();

    void AddFriend(Text name);
    void RemoveFriend(Text name);
    bool Block(Text name);
    bool Unblock(Text name);

    // Descending at first; each call turns the order around.
    void Sort(Column column);

    const FriendInfo* Find(Text name) const;
    bool IsBlocked(Text name) const { return std::ranges::any_of(blocked, StringUtil::IsNamed(name)); }
    bool HasCome() const { return come; }

    // Whether he has the character as a friend. Until the lists have come, everybody counts as one who has.
    bool IsReferencedBy(Text name);

    // What came over IRC.
    void Connected();
    void Disconnected(); // nobody knows who is online now
    void FriendJoinState(Text name, bool online);
    void FriendLevelUp(Text name, uint16_t level);
    void FriendOnline(Text name);
    void FriendAdded(Text name) { referenced.insert(name); }

    std::vector<FriendInfo> friends;
    std::vector<std::wstring> blocked;

    Signal<> changed, wasReset, listed; // the last one when the lists have come
    Signal<Text> systemLine;            // translated
    Signal<Text> refused;               // the key of a message

private:
    void BindHandlers();
    void Enter(const FriendInfo& listed, bool isFriend);
    void FriendAddedReply(Text name, bool isFriend);
    void FriendRemovedReply(Text name);
    void ReceiveError(int code);
    void Say(const wchar_t* key, Text name);
    bool Change(Text name, const std::function<void(FriendInfo&)>& change);

    Net::ServerClient& lobby;
    CommunityModule& community;
    Kesk::Net::Bindings bindings;
    std::set<std::wstring, StringUtil::NameOrder> referenced; // those who have the character as a friend
    bool requested = false, come = false, wantsAnnouncing = false, announced = false, descending = false;
};

}
