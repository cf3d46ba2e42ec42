/*
 * Adds the windows and handlers for cash items to a stage's frame.
 */
#include "gui/stageguimodule/cash/AddCash.h"

#include "gui/stageguimodule/cash/CashBagSelect.h"
#include "gui/stageguimodule/cash/CashDlg.h"
#include "gui/stageguimodule/cash/CashItemStorageDlg.h"
#include "gui/stageguimodule/cash/CashItemUses.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddCash(StageGUIBase& gui) {
    gui.Add<CashDlg>();
    gui.Add<CashItemStorageDlg>();
    // One class serves inventory and bank, so it is added twice with different kinds.
    gui.Add<CashBagSelect>(CashBagSelect::CashInventorySelect);
    gui.Add<CashBagSelect>(CashBagSelect::CashBankSelect);
    gui.Add<CashItemUses>();
}

}
