#pragma once

#include "gui/clientlogic/Feature.h"

namespace Kesk::Vorxen::Mirvo::Layers {

// Tells the publisher's service of the character's new levels and licences.
class PublisherReports : public VorxenUIForCEGUI::GUI::Feature {
public:
    explicit PublisherReports(VorxenUIForCEGUI::GUI::StageState& state);
};

}
