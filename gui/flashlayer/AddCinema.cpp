#include "gui/flashlayer/AddCinema.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddCinema(StageGUIBase&) {}

}
