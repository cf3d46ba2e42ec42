#pragma once

#include "gui/clientlogic/item/Inventory.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Where the player chooses which bag of the inventory, or of the bank, an item shall open or prolong.
class CashBagSelect : public StageDialog {
public:
    enum Kind { CashInventorySelect, CashBankSelect };

    CashBagSelect(StageGUIBase& gui, Kind kind);

private:
    void Open(const HeldItem& used);
    void Confirm();

    const Kind kind;
    const Bags& bags;
    HeldItem item;
};

}
