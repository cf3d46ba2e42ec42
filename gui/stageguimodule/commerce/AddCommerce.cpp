#include "gui/stageguimodule/commerce/AddCommerce.h"

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddCommerce(StageGUIBase&) {}

}
