#include "gui/stageguimodule/objects/AddObjects.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddObjects(StageGUIBase&) {}

}
