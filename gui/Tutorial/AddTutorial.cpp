/*
 * Adds the help bar and the manager that uses it to a stage's GUI, except in PvP places or when
 * the setting, on by default, is not 1.
 */
#include "gui/Tutorial/AddTutorial.h"

#include "gui/Tutorial/TutorialManager.h"
#include "runtime/config/Config.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddTutorial(StageGUIBase& gui) {
    if (gui.state.place.IsPvp() || Setting(L"Tutorial", L"Enable", 1) != 1) return;
    MirvoCEGUI::LoadScheme(L"Adventure");
    gui.Add<TutorialManager>(gui.Add<TutorialHelpBar>());
}

}
