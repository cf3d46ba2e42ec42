#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class PlayerStore : public Feature {
public:
    explicit PlayerStore(StageState& state) : Feature(state) {}
};

}
