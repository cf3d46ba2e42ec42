/*
 * Declares the one call that gives a stage its talk.
 */
#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class StageGUIBase;
void AddTalk(StageGUIBase& gui);

}
