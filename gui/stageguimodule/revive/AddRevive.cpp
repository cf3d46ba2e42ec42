/*
 * Adds the revival offers to a stage's GUI, but none in the square or for a spectator, and the
 * panel for companions only outside PvP.
 */
#include "gui/stageguimodule/revive/AddRevive.h"

#include "gui/stageguimodule/revive/Revival.h"
#include "gui/stageguimodule/revive/ReviveParty.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddRevive(StageGUIBase& gui) {
    const Place& place = gui.state.place;
    if (place.IsSquare() || place.spectator) return;
    MirvoCEGUI::LoadScheme(L"Adventure");
    gui.Add<Revival>();
    if (!place.IsPvp()) gui.Add<ReviveParty>();
}

}
