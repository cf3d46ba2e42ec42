#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class Mission : public Feature {
public:
    explicit Mission(StageState& state) : Feature(state) {}
};

}
