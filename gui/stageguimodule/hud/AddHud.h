/*
 * Declares the one call that gives a stage its HUD.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddHud(StageGUIBase& gui);

}
