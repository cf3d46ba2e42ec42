#include "gui/stageguimodule/revive/AddRevive.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddRevive(StageGUIBase&) {}

}
