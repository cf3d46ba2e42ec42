#include "gui/stageguimodule/minimap/AddMinimap.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddMinimap(StageGUIBase&) {}

}
