#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class QuickSlots : public Feature {
public:
    explicit QuickSlots(StageState& state) : Feature(state) {}
};

}
