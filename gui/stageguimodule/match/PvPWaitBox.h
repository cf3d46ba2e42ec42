/*
 * Declares a box that reads the match just to know when to hide.
 */
#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Until all players have loaded.
class PvPWaitBox : public StageDialog {
public:
    explicit PvPWaitBox(StageGUIBase& gui);

private:
    void Refresh() override;
};

}
