/*
 * Declares the function that adds the item features to a stage.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddItems(StageGUIBase& gui);

}
