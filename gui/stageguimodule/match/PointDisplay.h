#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The lives that the teams have left; in a battleground their kills and the goal.
class PointDisplay : public StageDialog {
public:
    explicit PointDisplay(StageGUIBase& gui);

private:
    void Refresh() override;
    void Freeze();

    bool frozen = false;
};

}
