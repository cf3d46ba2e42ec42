/*
 * Holds the records that describe a player's character: skills, quick slots, quests, friends and
 * the character itself. They are plain values with defaults, and Fields shows their members by
 * name to a serializer's visitor. The character record builds on the item and stage records, whose
 * own Fields describe the nested parts. Type names are written out as text, some with their
 * namespace and some without, so renaming a struct does not change them.
 */
#pragma once

#include "net/protocol/ItemRecords.h"
#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen {

struct Skill {
    static constexpr auto TypeName = L"Skill";
    uint32_t Id = 0;
    uint8_t Level = 0;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"Level", Level);
    }
};

// Holds a skill group, or an item with its instance value.
struct QuickSlot {
    static constexpr auto TypeName = L"QuickSlot";
    uint32_t Id = 0;
    bool IsSkill = false;
    uint8_t Pos = 0;
    int64_t Instance = 0;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"IsSkill", IsSkill);
        f(L"Pos", Pos);
        f(L"Instance", Instance);
    }
};

struct StateFlag {
    static constexpr auto TypeName = L"StateFlag";
    uint32_t Id = 0;
    // Signed, unlike the level of a skill.
    int16_t Level = 0;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"Level", Level);
    }
};

struct Quest {
    enum State : uint8_t { Working, Succeeded, Failed, Completed, Offered };

    static constexpr auto TypeName = L"Quest";
    uint32_t Id = 0;
    // A plain byte rather than a State, so a number outside the enum can be stored too; code that
    // switches on it needs a default case.
    uint8_t CurrentState = Working;
    // Starts with three zeros, but it is a vector, so a visitor may leave another length. Check
    // the size before indexing.
    std::vector<uint32_t> Params = {0, 0, 0};

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"CurrentState", CurrentState);
        f(L"Params", Params);
    }
};

struct Friend {
    static constexpr auto TypeName = L"Kesk::Vorxen::Friend";
    std::wstring CharacterName;
    bool IsOnline = false;
    int32_t ClassType = 0;
    uint16_t Level = 0;
    std::wstring CurrentLocation, Memo;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"IsOnline", IsOnline);
        f(L"ClassType", ClassType);
        f(L"Level", Level);
        f(L"CurrentLocation", CurrentLocation);
        f(L"Memo", Memo);
    }
};

// A character of the account or of a PvP room.
struct TeamMember {
    static constexpr auto TypeName = L"Kesk::Vorxen::TeamMember";
    // An empty name marks a record without a character: PvpClient resets its copy to that state
    // and then returns null for it.
    std::wstring CharacterName;
    uint32_t VirtualIdCode = 0;
    int32_t ClassType = 0;
    uint16_t Level = 0;
    uint32_t Exp = 0;
    uint16_t PvpLevel = 0;
    uint32_t PvpExp = 0;
    std::vector<ItemSlot> Equipments;
    std::vector<StageLocation> Licenses;

    void Fields(auto& f) {
        f(L"CharacterName", CharacterName);
        f(L"VirtualIdCode", VirtualIdCode);
        f(L"ClassType", ClassType);
        f(L"Level", Level);
        f(L"Exp", Exp);
        f(L"PvpLevel", PvpLevel);
        f(L"PvpExp", PvpExp);
        f(L"Equipments", Equipments);
        f(L"Licenses", Licenses);
    }
};

}
