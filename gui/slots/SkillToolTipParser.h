#pragma once

#include "Info/SkillInfo.h"
#include "gui/core/ToolTip.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What a skill does at a level and at the next; level 0 is not learnt.
ToolTipLines ParseSkillToolTip(
    const Database::Info::SkillInfoList::SkillGroup& group, int level, Constants::ClassType classType);

}
