#include "gui/Tutorial/AddTutorial.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddTutorial(StageGUIBase&) {}

}
