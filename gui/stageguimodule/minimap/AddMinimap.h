/*
 * Declares the single call that gives a stage its minimap.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddMinimap(StageGUIBase& gui);

}
