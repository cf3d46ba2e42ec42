#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class SkillBook : public Feature {
public:
    explicit SkillBook(StageState& state) : Feature(state) {}
};

}
