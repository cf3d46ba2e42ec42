#include "gui/stageguimodule/result/AddResult.h"

#include "gui/stageguimodule/result/MissionResult.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddResult(StageGUIBase& gui) {
    if (gui.state.place.IsPvp() || gui.state.place.IsSquare()) return;
    MirvoCEGUI::LoadScheme(L"Adventure");
    gui.Add<MissionResult>();
    gui.Add<VoteStageEndPopup>();
}

}
