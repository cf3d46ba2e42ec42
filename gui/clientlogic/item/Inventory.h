#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class Inventory : public Feature {
public:
    explicit Inventory(StageState& state) : Feature(state) {}
};

}
