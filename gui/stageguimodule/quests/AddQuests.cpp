#include "gui/stageguimodule/quests/AddQuests.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddQuests(StageGUIBase&) {}

}
