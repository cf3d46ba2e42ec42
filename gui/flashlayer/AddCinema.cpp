/*
 * Gives a stage's GUI the feature that plays its cinemas.
 */
#include "gui/flashlayer/AddCinema.h"

#include "gui/flashlayer/CinemaPlayer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddCinema(StageGUIBase& gui) { gui.Add<CinemaPlayer>(); }

}
