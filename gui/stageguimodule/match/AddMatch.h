/*
 * Declares the function that adds the match features to a stage.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddMatch(StageGUIBase& gui);

}
