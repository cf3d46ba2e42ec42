#include "gui/squareguimodule/AddSquare.h"

#include "gui/squareguimodule/ActivityMsgBox.h"
#include "gui/squareguimodule/DailyItem.h"
#include "gui/squareguimodule/OptionDlg.h"
#include "gui/squareguimodule/PlayGuideWindow.h"
#include "gui/squareguimodule/SelectStage.h"
#include "gui/squareguimodule/SquareListWindow.h"
#include "gui/squareguimodule/SquareMenuDlg.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Loads the scheme, then adds the dialogs that suit the place: options and the square list
// everywhere, the others only outside PvP, and the square menu only in a square.
void AddSquare(StageGUIBase& gui) {
    MirvoCEGUI::LoadScheme(L"Adventure");
    gui.Add<COptionDlg>();
    gui.Add<SquareListWindow>();
    // Whatever is added below this line is missing in PvP.
    if (gui.state.place.IsPvp()) return;
    if (gui.state.place.IsSquare()) gui.Add<CSquareMenuDlg>();
    gui.Add<SelectStage>();
    gui.Add<PlayGuideWindow>();
    gui.Add<ActivityMsgBox>();
    gui.Add<DailyItem>();
}

}
