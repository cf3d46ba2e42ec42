/*
 * Decides whether a party room's settings are acceptable for a player of a given level. The checks
 * run from title to level limit to password, and the first that fails names the message to show.
 */
#include "community/RoomRules.h"

#include "displaydata/ForbiddenWords.h"

namespace Kesk::Vorxen::Community {

using namespace MirvoBase;

const wchar_t* CheckRoomSettings(const CommunityRoomInfo& room, int level) {
    if (!IsAllowedText(room.title)) return L"Party_CreateParty_Failed_WrongName";
    // Here a length within the range is the refusal, unlike the password test below.
    if (IsValidTextLength(room.title, 0, 3)) return L"Party_CreateParty_Failed_WrongInputPartyName";
    // A limit exists only if both ends are nonzero, so 0 to 40 counts as unlimited. 1 to 70 fails
    // on the maximum of 65, while 50 to 40 passes that test and fails on its order.
    if (room.HasLevelLimit()) {
        auto [least, most] = std::minmax(room.lowLevel, room.highLevel);
        if (least < 0 || most > MaxLimitLevel) return L"Party_CreateParty_Failed_WrongLimitMaxLevel";
        if (room.lowLevel > room.highLevel) return L"Party_CreateParty_Failed_WrongInputLimitLevel";
        if (!IsWithinLevels(room, level)) return L"Party_CreateParty_Failed_NonIncludeLocalPlayerLevelInLimit";
    }
    if (!room.locked) return nullptr;
    if (room.key.empty()) return L"Party_CreateParty_Failed_NonInputPassword";
    bool valid = IsAllowedName(room.key) && IsValidTextLength(room.key, 0, MaxPasswordLength) &&
                 IsAllowedCharacters(room.key, AllCharacters);
    return valid ? nullptr : L"Party_CreateParty_Failed_WrogPassword";
}

bool IsWithinLevels(const CommunityRoomInfo& room, int level) {
    return !room.HasLevelLimit() || (level >= room.lowLevel && level <= room.highLevel);
}

}
