/*
 * Declares the call that gives a stage's GUI its dialogs.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddSquare(StageGUIBase& gui);

}
