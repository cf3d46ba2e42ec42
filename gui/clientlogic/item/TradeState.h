#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class TradeState : public Feature {
public:
    explicit TradeState(StageState& state) : Feature(state) {}
};

}
