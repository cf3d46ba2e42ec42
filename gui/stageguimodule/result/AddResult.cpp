#include "gui/stageguimodule/result/AddResult.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddResult(StageGUIBase&) {}

}
