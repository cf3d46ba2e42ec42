#include "gui/squareguimodule/AddSquare.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddSquare(StageGUIBase&) {}

}
