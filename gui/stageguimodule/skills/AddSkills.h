/*
 * Declares the one call that gives a stage its skill features.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddSkills(StageGUIBase& gui);

}
