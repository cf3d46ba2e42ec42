#include "gui/stageguimodule/hud/AddHud.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddHud(StageGUIBase&) {}

}
