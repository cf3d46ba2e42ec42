#pragma once

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The marks over those who deal in quests, and the one over a player who has completed one.
class QuestMarks : public Feature {
public:
    explicit QuestMarks(StageGUIBase& gui);
    void Update(float) override;

private:
    StageGUIBase& gui;
    std::map<uint32_t, uint8_t> shown; // by serial
    bool due = true;
};

}
