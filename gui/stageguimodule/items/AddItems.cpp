#include "gui/stageguimodule/items/AddItems.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddItems(StageGUIBase&) {}

}
