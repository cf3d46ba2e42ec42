#pragma once

#include "gui/clientlogic/Feature.h"
#include "net/protocol/PlayerRecords.h"
#include "publisher/GarnoManager.h"

namespace Kesk::Vorxen::Mirvo::Layers {

// Tells the publisher's service of the character's new levels, and of stages that it may now enter.
class PublisherReports : public VorxenUIForCEGUI::GUI::Feature {
public:
    explicit PublisherReports(VorxenUIForCEGUI::GUI::StageState& state,
        GarnoManager::GarnoManager& publisher = GarnoManager::GarnoManager::Instance());

private:
    void ReportOpened(const StageLocation& place, const wchar_t* record); // how the log names it
    void MissionCleared();

    GarnoManager::GarnoManager& publisher;
    uint16_t openLevel = 0; // of the present group, when the stage began
};

}
