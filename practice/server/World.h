#pragma once

#include "base/Math.h"

#include <cstdint>
#include <string>
#include <vector>

// What the server knows of the game's data. The names are those of its records; they travel as hashes.
namespace Kesk::Vorxen::Practice {

// Somebody who stands in a stage. Who bears no hits can't be fought.
struct Spawn {
    std::wstring name;
    float x, z;
    uint16_t level;
    int hits = 0;
    std::wstring drop;
};

struct StageInfo {
    std::wstring group;
    uint16_t level;
    float left, front, right, back; // where players can walk
    float x, z;                     // where they start
    std::vector<Spawn> spawns;
};

const std::vector<StageInfo>& GetStages();

struct SquareName {
    const wchar_t* name;
    int32_t status; // 0 and 4 can't be joined
};

constexpr const wchar_t* SquareGroup = L"Square";
constexpr SquareName Squares[] = {{L"Quay", 1}, {L"Upper Quay", 2}, {L"Old Quay", 4}};

constexpr const wchar_t* PvpChannel = L"Tidering";

constexpr const wchar_t* Licenses[] = {L"NormalScenario", L"Tidering"};
constexpr uint16_t LicenseLevel = 2;

// By class.
constexpr const wchar_t* Weapons[] = {
    L"IronSword", L"IronHammer", L"OakBow", L"OakStaff", L"", L"IronSpear", L"BronzeCannon"};
constexpr const wchar_t* Potion = L"HealingPotion";

}
