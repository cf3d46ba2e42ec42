/*
 * Declares the one call that gives a stage its revival offers.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddRevive(StageGUIBase& gui);

}
