/*
 * Adds the windows for a stage's end; squares and spectators get none, and stages between players
 * go without the statistics.
 */
#include "gui/stageguimodule/result/AddResult.h"

#include "gui/stageguimodule/result/MissionResult.h"
#include "gui/stageguimodule/result/VoteStageEndPopup.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddResult(StageGUIBase& gui) {
    const Place& place = gui.state.place;
    if (place.IsSquare() || place.spectator) return;
    MirvoCEGUI::LoadScheme(L"Adventure");
    if (!place.IsPvp()) gui.Add<MissionResult>();
    gui.Add<VoteStageEndPopup>();
}

}
