#pragma once

#include "net/protocol/PlayerRecords.h"
#include "net/protocol/PvpRecords.h"
#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Pvp::ToServer {

struct CreateRoom {
    static constexpr auto TypeName = L"CreateRoom";
    std::wstring Password;
    PvpRoomInfo Info;

    void Fields(auto& f) {
        f(L"Password", Password);
        f(L"Info", Info);
    }
};

struct JoinRoom {
    static constexpr auto TypeName = L"JoinRoom";
    uint32_t RoomId = 0;
    std::wstring Password;

    void Fields(auto& f) {
        f(L"RoomId", RoomId);
        f(L"Password", Password);
    }
};

struct JoinRoomAsSpectator {
    static constexpr auto TypeName = L"JoinRoomAsSpectator";
    uint32_t RoomId = 0;

    void Fields(auto& f) { f(L"RoomId", RoomId); }
};

struct QuickJoin {
    static constexpr auto TypeName = L"QuickJoin";
    void Fields(auto&) {}
};

struct RoomInfo {
    static constexpr auto TypeName = L"RoomInfo";
    uint32_t RoomId = 0;

    void Fields(auto& f) { f(L"RoomId", RoomId); }
};

struct QuitRoom {
    static constexpr auto TypeName = L"QuitRoom";
    void Fields(auto&) {}
};

struct ChangeTeam {
    static constexpr auto TypeName = L"ChangeTeam";
    uint32_t Team = 0;

    void Fields(auto& f) { f(L"Team", Team); }
};

struct Ready {
    static constexpr auto TypeName = L"Ready";
    void Fields(auto&) {}
};

struct RequestReady {
    static constexpr auto TypeName = L"RequestReady";
    void Fields(auto&) {}
};

struct Kick {
    static constexpr auto TypeName = L"Kick";
    std::wstring CharacterName;
    bool WithBan = false;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"WithBan", WithBan);
    }
};

struct ChangeRoomInfo {
    static constexpr auto TypeName = L"ChangeRoomInfo";
    std::wstring Password;
    PvpRoomInfo NewInfo;

    void Fields(auto& f) {
        f(L"Password", Password);
        f(L"NewInfo", NewInfo);
    }
};

struct StartGame {
    static constexpr auto TypeName = L"StartGame";
    StageLocation Map;

    void Fields(auto& f) { f(L"Map", Map); }
};

struct IntrusiveGame {
    static constexpr auto TypeName = L"IntrusiveGame";
    void Fields(auto&) {}
};

}

namespace Kesk::Vorxen::Net::Protocol::Pvp::FromServer {

struct CreateRoom {
    enum Refusal : uint32_t { Failed = 1, AlreadyInRoom };

    static constexpr auto TypeName = L"CreateRoom";
    uint32_t Result = 0, Team = 0;
    PvpRoomInfo Info;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"Team", Team);
        f(L"Info", Info);
    }
};

struct JoinRoom {
    enum Refusal : uint32_t { WrongPassword = 1, NoSuchRoom, Banned, Playing, Full, AlreadyIn, NoneWaits, OnlyToWatch };

    static constexpr auto TypeName = L"JoinRoom";
    uint32_t Result = 0, MyTeam = 0;
    PvpRoomInfo Info;
    std::vector<std::vector<TeamMember>> Teams;
    std::vector<TeamMember> Spectator;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"MyTeam", MyTeam);
        f(L"Info", Info);
        f(L"Teams", Teams);
        f(L"Spectator", Spectator);
    }
};

struct RoomInfo {
    static constexpr auto TypeName = L"RoomInfo";
    PvpRoomInfo Info;
    std::vector<std::vector<TeamMember>> Teams;
    std::vector<TeamMember> Spectator;
    uint32_t Result = 0;

    void Fields(auto& f) {
        f(L"Info;", Info); // the servers' own spelling
        f(L"Teams;", Teams);
        f(L"Spectator;", Spectator);
        f(L"Result;", Result);
    }
};

struct QuitRoom {
    enum Refusal : uint32_t { Banned = 1, Kicked, NotInRoom, NotAllowed, TimeOut };

    static constexpr auto TypeName = L"QuitRoom";
    uint32_t Result = 0;

    void Fields(auto& f) { f(L"Result", Result); }
};

struct UserJoinedRoom {
    static constexpr auto TypeName = L"UserJoinedRoom";
    TeamMember UserInfo;
    uint32_t Team = 0;

    void Fields(auto& f) {
        f(L"UserInfo", UserInfo);
        f(L"Team", Team);
    }
};

struct UserQuitedRoom {
    static constexpr auto TypeName = L"UserQuitedRoom";
    std::wstring CharacterName;
    uint32_t Result = 0;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"Result", Result);
    }
};

struct ChangeTeam {
    enum Refusal : uint32_t { Full = 1, NoSuchTeam };

    static constexpr auto TypeName = L"ChangeTeam";
    std::wstring CharacterName;
    uint32_t Result = 0, Team = 0;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"Result", Result);
        f(L"Team", Team);
    }
};

struct ChangeRoomOwner {
    static constexpr auto TypeName = L"ChangeRoomOwner";
    uint32_t Result = 0;
    std::wstring NewOwner;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"NewOwner", NewOwner);
    }
};

struct ChangeRoomInfo {
    enum Refusal : uint32_t { NotAllowed = 2, TooFewPlaces };

    static constexpr auto TypeName = L"ChangeRoomInfo";
    uint32_t Result = 0;
    PvpRoomInfo ChangedInfo;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"ChangedInfo", ChangedInfo);
    }
};

struct Ready {
    static constexpr auto TypeName = L"Ready";
    std::wstring CharacterName;
    bool IsReady = false;
    uint32_t Result = 0;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"IsReady", IsReady);
        f(L"Result", Result);
    }
};

struct RequestReady {
    static constexpr auto TypeName = L"RequestReady";
    uint32_t Result = 0;

    void Fields(auto& f) { f(L"Result", Result); }
};

struct ReadyReseted {
    static constexpr auto TypeName = L"ReadyReseted";
    void Fields(auto&) {}
};

struct RequestIntrusiveGame {
    static constexpr auto TypeName = L"RequestIntrusiveGame";
    void Fields(auto&) {}
};

struct StartGame {
    enum Refusal : uint32_t {
        NoSuchMap = 3,
        NotAllowed,
        NotReady,
        UnevenTeams,
        AlreadyPlaying,
        NotPlaying = 11,
        MayOnlyWatch
    };

    static constexpr auto TypeName = L"StartGame";
    uint32_t Result = 0;
    std::string IpAddress;
    uint16_t Port = 0;
    std::string KeyCode;
    std::vector<std::vector<TeamMember>> Teams;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"IpAddress", IpAddress);
        f(L"Port", Port);
        f(L"KeyCode", KeyCode);
        f(L"Teams", Teams);
    }
};

}
