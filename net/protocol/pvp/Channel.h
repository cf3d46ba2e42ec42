#pragma once

#include "net/protocol/GuildRecords.h"
#include "net/protocol/PlayerRecords.h"
#include "net/protocol/PvpRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Pvp::ToServer {

struct Chat {
    static constexpr auto TypeName = L"Chat";
    std::wstring Text;
    uint32_t Type = 0;

    void Fields(auto& f) {
        f(L"Text", Text);
        f(L"Type", Type);
    }
};

namespace GarnoGuild {

struct ListMembers {
    static constexpr auto TypeName = L"GarnoGuild::ListMembers";
    void Fields(auto&) {}
};

}

}

namespace Kesk::Vorxen::Net::Protocol::Pvp::FromServer {

struct RoomList {
    static constexpr auto TypeName = L"RoomList";
    std::vector<PvpRoomInfo> Rooms;
    std::vector<TeamMember> Users;
    std::vector<std::pair<uint32_t, uint32_t>> Counts;

    void Fields(auto& f) {
        f(L"Rooms", Rooms);
        f(L"Users", Users);
        f(L"Counts", Counts);
    }
};

struct RoomCreated {
    static constexpr auto TypeName = L"RoomCreated";
    PvpRoomInfo Info;

    void Fields(auto& f) { f(L"Info", Info); }
};

struct RoomRemoved {
    static constexpr auto TypeName = L"RoomRemoved";
    uint32_t RoomId = 0;

    void Fields(auto& f) { f(L"RoomId", RoomId); }
};

struct RoomStatusChanged {
    static constexpr auto TypeName = L"RoomStatusChanged";
    uint32_t Status = 0, RoomId = 0;

    void Fields(auto& f) {
        f(L"Status", Status);
        f(L"RoomId", RoomId);
    }
};

struct RoomMemberCountChanged {
    static constexpr auto TypeName = L"RoomMemberCountChanged";
    uint32_t RoomId = 0, NumberOfMembers = 0, NumberOfSpectators = 0;

    void Fields(auto& f) {
        f(L"RoomId", RoomId);
        f(L"NumberOfMembers", NumberOfMembers);
        f(L"NumberOfSpectators", NumberOfSpectators);
    }
};

// The room of whoever comes into or leaves the channel itself.
constexpr uint32_t NoRoom = UINT32_MAX;

struct UserEntered {
    static constexpr auto TypeName = L"UserEntered";
    TeamMember User;
    uint32_t RoomId = 0;

    void Fields(auto& f) {
        f(L"User", User);
        f(L"RoomId", RoomId);
    }
};

struct UserLeaved {
    static constexpr auto TypeName = L"UserLeaved";
    std::wstring CharacterName;
    uint32_t RoomId = 0;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"RoomId", RoomId);
    }
};

struct Chat {
    static constexpr auto TypeName = L"Chat";
    std::wstring CharacterName, Text;
    uint32_t Type = 0;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"Text", Text);
        f(L"Type", Type);
    }
};

namespace GarnoGuild {

struct ListMembers {
    struct Member {
        static constexpr auto TypeName = L"GarnoGuild::ListMembers::Member";
        std::wstring CharacterName;
        uint32_t UserType = 0;

        void Fields(auto& f) {
            f(L"CharacterName", CharacterName);
            f(L"UserType", UserType);
        }
    };

    static constexpr auto TypeName = L"GarnoGuild::ListMembers";
    uint32_t Result = 0;
    std::vector<Member> Members;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"Members", Members);
    }
};

struct SetPlayer {
    static constexpr auto TypeName = L"GarnoGuild::SetPlayer";
    std::wstring CharacterName;
    GarnoGuildInfo GuildInfo;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"GuildInfo", GuildInfo);
    }
};

struct SetPlayers {
    static constexpr auto TypeName = L"GarnoGuild::SetPlayers";
    std::map<std::wstring, GarnoGuildInfo> GuildInfos;

    void Fields(auto& f) { f(L"GuildInfos", GuildInfos); }
};

}

}
