#include "gui/stageguimodule/skills/AddSkills.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddSkills(StageGUIBase&) {}

}
