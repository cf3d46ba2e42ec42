#pragma once

#include "net/protocol/PlayerRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Lobby::ToServer {

struct Chat {
    static constexpr auto TypeName = L"Chat";
    int32_t ChatType = 0;
    std::wstring TargetName, Message;

    void Fields(auto& f) {
        f(L"ChatType", ChatType);
        f(L"TargetName", TargetName);
        f(L"Message", Message);
    }
};

struct AddFriend {
    static constexpr auto TypeName = L"AddFriend";
    std::wstring CharacterName;

    void Fields(auto& f) { f(L"CharacterName", CharacterName); }
};

struct RemoveFriend {
    static constexpr auto TypeName = L"RemoveFriend";
    std::wstring CharacterName;

    void Fields(auto& f) { f(L"CharacterName", CharacterName); }
};

struct FriendMemo {
    static constexpr auto TypeName = L"FriendMemo";
    std::wstring CharacterName, Memo;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"Memo", Memo);
    }
};

namespace KeskCommunity {

struct ListFriends {
    static constexpr auto TypeName = L"KeskCommunity::ListFriends";
    std::wstring CharacterName;

    void Fields(auto& f) { f(L"CharacterName", CharacterName); }
};

struct AddFriend {
    static constexpr auto TypeName = L"KeskCommunity::AddFriend";
    std::wstring CharacterName;
    bool IsFriend = false;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"IsFriend", IsFriend);
    }
};

struct RemoveFriend {
    static constexpr auto TypeName = L"KeskCommunity::RemoveFriend";
    std::wstring CharacterName;

    void Fields(auto& f) { f(L"CharacterName", CharacterName); }
};

}

}

namespace Kesk::Vorxen::Net::Protocol::Lobby::FromServer::KeskCommunity {

struct ListFriends {
    struct Friend {
        static constexpr auto TypeName = L"KeskCommunity::ListFriends::Friend";
        std::wstring CharacterName;
        uint32_t ClassType = 0;
        uint16_t Level = 0;
        bool IsFriend = false;

        void Fields(auto& f) {
            f(L"CharacterName", CharacterName);
            f(L"ClassType", ClassType);
            f(L"Level", Level);
            f(L"IsFriend", IsFriend);
        }
    };

    static constexpr auto TypeName = L"KeskCommunity::ListFriends";
    std::vector<Friend> FriendList;
    std::vector<std::wstring> ReferencedList;

    void Fields(auto& f) {
        f(L"FriendList", FriendList);
        f(L"ReferencedList", ReferencedList);
    }
};

struct AddFriend {
    enum Refusal : uint32_t { NoCharacter = 1, ListFull };

    static constexpr auto TypeName = L"KeskCommunity::AddFriend";
    uint32_t Result = 0;
    std::wstring CharacterName;
    bool IsFriend = false;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"CharacterName", CharacterName);
        f(L"IsFriend", IsFriend);
    }
};

struct RemoveFriend {
    static constexpr auto TypeName = L"KeskCommunity::RemoveFriend";
    uint32_t Result = 0;
    std::wstring CharacterName;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"CharacterName", CharacterName);
    }
};

}
