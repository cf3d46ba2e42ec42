#pragma once

#include "gui/clientlogic/item/Inventory.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The cash items that only ask a question, and the way to the shop that sells them.
class CashItemUses : public Feature {
public:
    explicit CashItemUses(StageGUIBase& gui);

private:
    void Shout(const HeldItem& megaphone);
    void CallShop(const HeldItem& bell);
    void OpenWebItemShop();

    StageGUIBase& gui;
};

}
