/*
 * Declares the one call that gives a stage its quest windows.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddQuests(StageGUIBase& gui);

}
