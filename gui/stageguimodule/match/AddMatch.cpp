#include "gui/stageguimodule/match/AddMatch.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddMatch(StageGUIBase&) {}

}
