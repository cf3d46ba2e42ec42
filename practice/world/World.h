#pragma once

#include "Info/InfoDatabase.h"
#include "net/protocol/Constants.h"
#include "net/protocol/StageRecords.h"

// What the server adds to the game's data.
namespace Kesk::Vorxen::Practice {

namespace Info = Database::Info;
using StringUtil::Hash;

// Read once by each program, from the data roots of the resource library.
const Database::InfoDatabase& GetData();

// Whether the item is a box that needs no opening.
bool OpensByItself(uint32_t item);

// The instance of an item that lasts so many minutes from now on; 0 is for ever.
int64_t MakeTerm(uint32_t minutes);

struct SquareName {
    const wchar_t* name;
    int32_t status;
    bool CanBeJoined() const { return status != SquareInfo::Closed && status != SquareInfo::Full; }
};

constexpr const wchar_t *SquareGroup = L"Square", *IslandGroup = L"NormalScenario";
inline SquareName Squares[] = {
    {L"Quay", SquareInfo::Quiet}, {L"Upper Quay", SquareInfo::Normal}, {L"Old Quay", SquareInfo::Full}};
inline const wchar_t* PvpChannel = L"Tidering";
constexpr const wchar_t* Potion = L"HealingPotion";

using enum Constants::GameType;

}
