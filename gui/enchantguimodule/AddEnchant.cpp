#include "gui/enchantguimodule/AddEnchant.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddEnchant(StageGUIBase&) {}

}
