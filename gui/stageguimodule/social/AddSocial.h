/*
 * Declares the single call that adds the stage's social features.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddSocial(StageGUIBase& gui);

}
