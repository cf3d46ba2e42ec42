#pragma once

#include "gui/core/View.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Of a member: 4 is the party's master, 2 is ready.
std::wstring GetPartyRoomStateLabel(int flags);

// What a party is for.
std::wstring GetPartyCategoryLabel(int category);

// Empty for a number that is no class.
std::wstring GetClassLabel(int classType);

std::wstring GetOnlineLabel(bool online);

// The texts of a row of friends or guild members, by their paths; who is offline is dim.
using Cell = std::pair<const wchar_t*, std::wstring>;
void FillPresenceRow(View row, bool online, const std::vector<Cell>& cells);

}
