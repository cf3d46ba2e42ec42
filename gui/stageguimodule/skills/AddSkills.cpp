/*
 * Adds the skill windows and the quick popup to a stage's GUI, and the familiar panel outside the
 * square; a spectator gets none of these.
 */
#include "gui/stageguimodule/skills/AddSkills.h"

#include "gui/stageguimodule/skills/FamiliarDlg.h"
#include "gui/stageguimodule/skills/QuickPopup.h"
#include "gui/stageguimodule/skills/SkillPointDownPopup.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddSkills(StageGUIBase& gui) {
    if (gui.state.place.spectator) return;
    MirvoCEGUI::LoadScheme(L"Adventure");
    gui.Add<SkillDlg>();
    gui.Add<SkillPlusButton>();
    gui.Add<SkillPointDownPopup>();
    gui.Add<QuickPopup>();
    if (!gui.state.place.IsSquare()) gui.Add<CFamiliarDlg>();
}

}
