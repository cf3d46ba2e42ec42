#include "gui/squareguimodule/AddSquare.h"

#include "gui/squareguimodule/DailyItem.h"
#include "gui/squareguimodule/Guides.h"
#include "gui/squareguimodule/Menus.h"
#include "gui/squareguimodule/SelectStage.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddSquare(StageGUIBase& gui) {
    MirvoCEGUI::LoadScheme(L"Adventure");
    gui.Add<COptionDlg>();
    gui.Add<SquareListWindow>();
    if (gui.state.place.IsPvp()) return;
    if (gui.state.place.IsSquare()) gui.Add<CSquareMenuDlg>();
    gui.Add<SelectStage>();
    gui.Add<PlayGuideWindow>();
    gui.Add<ActivityMsgBox>();
    gui.Add<DailyItem>();
}

}
