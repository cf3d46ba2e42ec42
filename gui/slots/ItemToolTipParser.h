#pragma once

#include "gui/core/ToolTip.h"
#include "session/Session.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What an item is and does, with its enchantments; in other colours for one that the player can't use. The clock tells
// what is left of its term.
ToolTipLines ParseItemToolTip(
    const Database::Info::ItemInfo& info, int64_t instance, const ServerClock& clock, bool usable = true);

// With the decimals that it has, two at most.
std::wstring FormatValue(float value);

}
