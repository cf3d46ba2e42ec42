/*
 * Lets a stage gain its cinemas without knowing the player's class.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddCinema(StageGUIBase& gui);

}
