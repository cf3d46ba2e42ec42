/*
 * Declares the call that adds enchanting to a stage GUI.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddEnchant(StageGUIBase& gui);

}
