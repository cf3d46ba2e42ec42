/*
 * Lets a stage add the cash windows without including them.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddCash(StageGUIBase& gui);

}
