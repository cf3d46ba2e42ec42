/*
 * Adds the popup for enchanting items to a stage GUI.
 */
#include "gui/enchantguimodule/AddEnchant.h"

#include "gui/enchantguimodule/EnchantPopup.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddEnchant(StageGUIBase& gui) { gui.Add<EnchantPopup>(); }

}
