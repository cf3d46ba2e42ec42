#pragma once

#include "gui/drawing/FlashBase.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Counts from 9 to 0 while the fallen player waits to come back into a battleground.
class CPVPBattleGroundRebirthDlg : public StageDialog {
public:
    explicit CPVPBattleGroundRebirthDlg(StageGUIBase& gui);
    void Update(float seconds) override;
    void Hide() override;

private:
    void Open();
    void Count(int to);

    FlashBase movie;
    int number = 0;
    float elapsed = 0;
};

}
