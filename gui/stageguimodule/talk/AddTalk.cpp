#include "gui/stageguimodule/talk/AddTalk.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddTalk(StageGUIBase&) {}

}
