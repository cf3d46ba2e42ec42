#include "gui/stageguimodule/social/AddSocial.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddSocial(StageGUIBase&) {}

}
