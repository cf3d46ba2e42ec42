/*
 * Declares the call that adds the object features to a stage GUI.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddObjects(StageGUIBase& gui);

}
