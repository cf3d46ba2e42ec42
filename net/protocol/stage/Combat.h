#pragma once

#include "net/protocol/PlayerRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer {

struct Cast {
    static constexpr auto TypeName = L"Cast";
    uint32_t skillgroupid = 0;

    void Fields(auto& f) { f(L"skillgroupid", skillgroupid); }
};

struct SetSkillLevel {
    static constexpr auto TypeName = L"SetSkillLevel";
    uint32_t skillgroupid = 0;
    uint16_t delta = 0;

    void Fields(auto& f) {
        f(L"skillgroupid", skillgroupid);
        f(L"delta", delta);
    }
};

struct QuickSlot {
    static constexpr auto TypeName = L"QuickSlot";
    uint16_t number = 0;
    uint32_t id = 0;
    bool isskill = false;
    int64_t Instance = 0;

    void Fields(auto& f) {
        f(L"number", number);
        f(L"id", id);
        As<int32_t>(f, L"isskill", isskill);
        f(L"Instance", Instance);
    }
};

struct MoveQuickSlot {
    static constexpr auto TypeName = L"MoveQuickSlot";
    uint16_t ppos = 0, npos = 0;

    void Fields(auto& f) {
        f(L"ppos", ppos);
        f(L"npos", npos);
    }
};

struct Revive {
    static constexpr auto TypeName = L"Revive";
    void Fields(auto&) {}
};

struct GiveUpRevive {
    static constexpr auto TypeName = L"GiveUpRevive";
    void Fields(auto&) {}
};

struct InstantCoinRevive {
    static constexpr auto TypeName = L"InstantCoinRevive";
    void Fields(auto&) {}
};

struct InstantCoinReviveRollBack {
    static constexpr auto TypeName = L"InstantCoinReviveRollBack";
    void Fields(auto&) {}
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

struct ListSkill {
    static constexpr auto TypeName = L"ListSkill";
    std::vector<Vorxen::Skill> listskill;

    void Fields(auto& f) { f(L"listskill", listskill); }
};

struct ListQuickSlot {
    static constexpr auto TypeName = L"ListQuickSlot";
    std::vector<Vorxen::QuickSlot> quickslotlist;

    void Fields(auto& f) { f(L"quickslotlist", quickslotlist); }
};

struct QuickSlot {
    static constexpr auto TypeName = L"QuickSlot";
    uint16_t number = 0;
    uint32_t id = 0;
    bool isskill = false;
    int64_t Instance = 0;

    void Fields(auto& f) {
        f(L"number", number);
        f(L"id", id);
        f(L"isskill", isskill);
        f(L"Instance", Instance);
    }
};

using ToServer::MoveQuickSlot;

struct Cast {
    static constexpr auto TypeName = L"Cast";
    uint32_t playerserial = 0, skillgroupid = 0;
    uint16_t skilllevel = 0;

    void Fields(auto& f) {
        f(L"playerserial", playerserial);
        f(L"skillgroupid", skillgroupid);
        f(L"skilllevel", skilllevel);
    }
};

struct SetSkillLevel {
    static constexpr auto TypeName = L"SetSkillLevel";
    uint32_t skillgoupid = 0;
    uint16_t skilllevel = 0, LeftSkillPoint = 0;

    void Fields(auto& f) {
        f(L"skillgoupid", skillgoupid);
        f(L"skilllevel", skilllevel);
        f(L"LeftSkillPoint", LeftSkillPoint);
    }
};

struct SkillPoint {
    static constexpr auto TypeName = L"SkillPoint";
    uint16_t skillpoint = 0;

    void Fields(auto& f) { f(L"skillpoint", skillpoint); }
};

struct LevelUp {
    static constexpr auto TypeName = L"LevelUp";
    uint32_t playerserial = 0;
    uint16_t level = 0;
    bool bStory = false;

    void Fields(auto& f) {
        f(L"playerserial", playerserial);
        f(L"level", level);
        f(L"bStory", bStory);
    }
};

struct PlayerDied {
    static constexpr auto TypeName = L"PlayerDied";
    uint32_t playerserial = 0, hitplayerserial = 0;

    void Fields(auto& f) {
        f(L"playerserial", playerserial);
        f(L"hitplayerserial", hitplayerserial);
    }
};

struct Revive {
    static constexpr auto TypeName = L"Revive";
    uint32_t playerserial = 0;
    float hp = 0, mp = 0;
    uint16_t life = 0;

    void Fields(auto& f) {
        f(L"playerserial", playerserial);
        f(L"hp", hp);
        f(L"mp", mp);
        f(L"life", life);
    }
};

struct InstantCoinRevive {
    static constexpr auto TypeName = L"InstantCoinRevive";
    int32_t Result = 0;

    void Fields(auto& f) { f(L"Result", Result); }
};

// A gain of money comes in the same form: storyXp is the player's serial then, pvpXp the money.
struct XpGain {
    enum Kind : uint32_t { Earned, Reward };

    static constexpr auto TypeName = L"XpGain";
    uint32_t type = 0;
    int32_t storyXp = 0, pvpXp = 0;

    void Fields(auto& f) {
        f(L"type", type);
        f(L"storyXp", storyXp);
        f(L"pvpXp", pvpXp);
    }
};

struct PvpLevelExp {
    static constexpr auto TypeName = L"PvpLevelExp";
    uint16_t pvpLevel = 0;
    uint32_t pvpXp = 0;

    void Fields(auto& f) {
        f(L"pvpLevel", pvpLevel);
        f(L"pvpXp", pvpXp);
    }
};

struct MissionClear {
    static constexpr auto TypeName = L"MissionClear";
    bool success = false;
    float elapstime = 0;
    int32_t fountsecret = 0;

    void Fields(auto& f) {
        f(L"success", success);
        f(L"elapstime", elapstime);
        f(L"fountsecret", fountsecret);
    }
};

namespace StylePoint {

struct ChangeState {
    static constexpr auto TypeName = L"StylePoint::ChangeState";
    uint32_t State = 0, CurrentPoint = 0;

    void Fields(auto& f) {
        f(L"State", State);
        f(L"CurrentPoint", CurrentPoint);
    }
};

}

}
