#pragma once

#include "Info/SkillInfo.h"
#include "gui/core/ToolTip.h"
#include "net/protocol/Constants.h"
#include "session/Session.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What an item is and does, with its enchantments; in other colours for one that the player can't use. The clock tells
// what is left of its term.
ToolTipLines ParseItemToolTip(
    const Database::Info::ItemInfo& info, int64_t instance, const ServerClock& clock, bool usable = true);

// What a skill does at a level and at the next; level 0 is not learnt.
ToolTipLines ParseSkillToolTip(
    const Database::Info::SkillInfoList::SkillGroup& group, int level, Constants::ClassType classType);

// With the decimals that it has, two at most.
std::wstring FormatValue(float value);

}
