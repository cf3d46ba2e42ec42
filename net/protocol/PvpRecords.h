/*
 * Describes PvP channels and rooms as records for a serializer, together with the numbers for
 * teams and room states. A room names its map by a stage location and nests the rules of its
 * battle in a record of its own. Fields passes everything on by name, nested records included.
 * States are stored as plain numbers, so values outside the enums survive in them.
 */
#pragma once

#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen {

struct PvpChannelInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::PvpChannelInfo";
    std::wstring Name;
    int32_t MinLevel = 0, MaxLevel = 0;
    // Not one of PvpRoomInfo::Status, which is declared for rooms only.
    uint32_t Status = 0;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"MinLevel", MinLevel);
        f(L"MaxLevel", MaxLevel);
        f(L"Status", Status);
    }
};

// The teams count from 0, while Spectator lies apart at 255, so this value can't be used as an
// index into an array of two teams.
enum PvpTeamType : uint32_t { BlueTeam, RedTeam, Spectator = 255 };

struct PvpRoomInfo {
    struct BattleGroundInfoType {
        static constexpr auto TypeName = L"Kesk::Vorxen::PvpRoomInfo::BattleGroundInfoType";
        uint8_t GoalKillCount = 0;
        // Starts below zero, which keeps an unset limit distinct from a limit of 0.
        float LimitPlayTime = -1;

        void Fields(auto& f) {
            f(L"GoalKillCount", GoalKillCount);
            f(L"LimitPlayTime", LimitPlayTime);
        }
    };

    // Any other status counts as closed.
    enum Status : uint32_t { Waiting, Closed, Playing };

    static constexpr auto TypeName = L"Kesk::Vorxen::PvpRoomInfo";
    uint32_t Id = 0;
    std::wstring Title;
    uint32_t RoomStatus = Waiting, GameType = 0;
    StageLocation Map;
    std::wstring Owner;
    bool IsPrivateRoom = false, IsRandomTeam = false;
    // The first limit is for one team: with these defaults, two teams of 4 and 50 spectators make
    // 58 people.
    uint32_t MaxNumberOfMembersPerTeam = 4, MaxNumberOfSpectator = 50;
    BattleGroundInfoType BattleGroundInfo;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"Title", Title);
        f(L"RoomStatus", RoomStatus);
        f(L"GameType", GameType);
        f(L"Map", Map);
        f(L"Owner", Owner);
        f(L"IsPrivateRoom", IsPrivateRoom);
        f(L"IsRandomTeam", IsRandomTeam);
        f(L"MaxNumberOfMembersPerTeam", MaxNumberOfMembersPerTeam);
        f(L"MaxNumberOfSpectator", MaxNumberOfSpectator);
        f(L"BattleGroundInfo", BattleGroundInfo);
    }
};

}
