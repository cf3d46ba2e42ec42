/*
 * Declares the single call that equips a stage's GUI with tutorials.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddTutorial(StageGUIBase& gui);

}
