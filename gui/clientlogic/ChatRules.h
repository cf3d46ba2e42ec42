#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class ChatRules : public Feature {
public:
    explicit ChatRules(StageState& state) : Feature(state) {}
};

}
