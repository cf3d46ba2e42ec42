/*
 * Declares the call that adds the result windows.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddResult(StageGUIBase& gui);

}
