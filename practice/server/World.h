#pragma once

#include "Info/InfoDatabase.h"

// What the server adds to the game's data.
namespace Kesk::Vorxen::Practice {

// Read once by each program, from the data roots of the resource library.
const Database::InfoDatabase& GetData();

struct SquareName {
    const wchar_t* name;
    int32_t status; // 0 and 4 can't be joined
};

constexpr const wchar_t* SquareGroup = L"Square";
constexpr SquareName Squares[] = {{L"Quay", 1}, {L"Upper Quay", 2}, {L"Old Quay", 4}};
constexpr const wchar_t* PvpChannel = L"Tidering";

// What a new character has: the stages that it may enter, and its weapon by class.
constexpr const wchar_t* Licenses[] = {L"NormalScenario", L"Tidering"};
constexpr uint16_t LicenseLevel = 2;
constexpr const wchar_t* Weapons[] = {
    L"IronSword", L"IronHammer", L"OakBow", L"OakStaff", L"", L"IronSpear", L"BronzeCannon"};
constexpr const wchar_t* Potion = L"HealingPotion";

}
