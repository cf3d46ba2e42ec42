/*
 * Messages about a match between teams: who fell or was saved, the counts at the end, spectators
 * coming and going, and the state of a battleground. GetStageTeam links the two ways of numbering
 * teams.
 */
#pragma once

#include "net/protocol/PvpRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer::Pvp {

// A stage numbers its teams from 1, a room from 0.
enum Team : uint8_t { Blue = 1, Red };

// Adds one to turn a room's team into a stage's: 0 becomes 1, which is Blue, and 1 becomes 2,
// which is Red. Spectator marks somebody without a team, so it must keep its value and skips the
// addition.
constexpr uint16_t GetStageTeam(uint32_t roomTeam) { return uint16_t(roomTeam == Spectator ? roomTeam : roomTeam + 1); }

struct PlayerDie {
    static constexpr auto TypeName = L"Pvp::PlayerDie";
    uint32_t ObjectSerial = 0, FromSerial = 0;

    void Fields(auto& f) {
        f(L"ObjectSerial", ObjectSerial);
        f(L"FromSerial", FromSerial);
    }
};

struct PlayerSave {
    static constexpr auto TypeName = L"Pvp::PlayerSave";
    uint32_t ObjectSerial = 0, FromSerial = 0;

    void Fields(auto& f) {
        f(L"ObjectSerial", ObjectSerial);
        f(L"FromSerial", FromSerial);
    }
};

struct MatchResultInfo {
    static constexpr auto TypeName = L"Pvp::MatchResultInfo";
    // Two independent maps, so a key may be in one and absent from the other; look it up before
    // use.
    std::map<uint32_t, int32_t> SerialDieCount, SerialkillCount;

    void Fields(auto& f) {
        f(L"SerialDieCount", SerialDieCount);
        f(L"SerialkillCount", SerialkillCount);
    }
};

struct NotifySpectatorInOut {
    static constexpr auto TypeName = L"Pvp::NotifySpectatorInOut";
    std::wstring CharacterName;
    bool Entered = false;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"Entered", Entered);
    }
};

struct NotifySpectators {
    static constexpr auto TypeName = L"Pvp::NotifySpectators";
    std::vector<std::wstring> Spectators;

    void Fields(auto& f) { f(L"Spectators", Spectators); }
};

struct BattleGroundInfo {
    static constexpr auto TypeName = L"Pvp::BattleGroundInfo";
    PvpRoomInfo::BattleGroundInfoType Info;

    void Fields(auto& f) { f(L"Info", Info); }
};

struct NotifyBattleGroundInfo {
    static constexpr auto TypeName = L"Pvp::NotifyBattleGroundInfo";
    // Keys and values are both bytes, so a value above 255 does not fit.
    std::map<uint8_t, uint8_t> TeamlKillInfo;
    float RemainTime = 0;

    void Fields(auto& f) {
        f(L"TeamlKillInfo", TeamlKillInfo);
        f(L"RemainTime", RemainTime);
    }
};

}
