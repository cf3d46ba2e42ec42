#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The buttons at the top of a square.
class CSquareMenuDlg : public StageDialog {
public:
    explicit CSquareMenuDlg(StageGUIBase& gui);

private:
    void ShowPvpChannelSelect();

    Dialog shopButton;
};

}
