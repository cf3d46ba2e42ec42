#pragma once

#include <string>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Of a member: 4 is the party's master, 2 is ready.
std::wstring GetPartyRoomStateLabel(int flags);

// What a party is for.
std::wstring GetPartyCategoryLabel(int category);

}
