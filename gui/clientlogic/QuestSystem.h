#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class QuestSystem : public Feature {
public:
    explicit QuestSystem(StageState& state) : Feature(state) {}
};

}
