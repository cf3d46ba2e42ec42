#pragma once

#include "gui/drawing/Fade.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Reminds the player in a PC room of his bonus, at the campfire.
class PCRoomExpOutput : public StageDialog {
public:
    explicit PCRoomExpOutput(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    Fade time;
};

}
