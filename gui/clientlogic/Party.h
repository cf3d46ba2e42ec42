#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class Party : public Feature {
public:
    explicit Party(StageState& state) : Feature(state) {}
};

}
