#include "gui/stageguimodule/cash/AddCash.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddCash(StageGUIBase&) {}

}
