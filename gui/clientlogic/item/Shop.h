#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class Shop : public Feature {
public:
    explicit Shop(StageState& state) : Feature(state) {}
};

}
