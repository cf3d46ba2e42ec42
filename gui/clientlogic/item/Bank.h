#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class Bank : public Feature {
public:
    explicit Bank(StageState& state) : Feature(state) {}
};

}
