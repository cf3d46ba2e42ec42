#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class Match : public Feature {
public:
    explicit Match(StageState& state) : Feature(state) {}

    bool started = false; // keys and skills are dead before
};

}
