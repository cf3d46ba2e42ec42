#pragma once

#include "community/PartyRecords.h"

namespace Kesk::Vorxen::Community {

constexpr int MaxLimitLevel = 65, MaxPasswordLength = 8;

// Why a player of this level can't have such a room: the key of a message, or null.
const wchar_t* CheckRoomSettings(const CommunityRoomInfo& room, int level);

bool IsWithinLevels(const CommunityRoomInfo& room, int level);

}
