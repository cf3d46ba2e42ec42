#pragma once

#include "gui/core/RowList.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Where the player picks a square to move to.
class SquareListWindow : public StageDialog {
public:
    explicit SquareListWindow(StageGUIBase& gui);

private:
    void Refresh() override;
    void Open();
    void ShowHint();
    void JoinSquare();

    RowList<std::wstring> squares;
};

}
