#pragma once

#include "gui/drawing/Fade.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// At the campfire it reminds who plays in a PC room of his bonus.
class PCRoomExpOutput : public StageDialog {
public:
    explicit PCRoomExpOutput(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    Fade time;
};

}
