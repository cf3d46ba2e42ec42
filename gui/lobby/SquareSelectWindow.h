#pragma once

#include "gui/core/RowList.h"
#include "gui/lobby/HallPage.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Where the chosen hero goes: the squares, and how full they are.
class SquareSelectWindow : public HallPage {
public:
    explicit SquareSelectWindow(LobbyGUIForCEGUI& lobby);

    void Refresh() override;

private:
    void Join();

    RowList<std::wstring> squares;
};

}
