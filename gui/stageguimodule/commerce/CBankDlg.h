#pragma once

#include "gui/clientlogic/item/Bank.h"
#include "gui/slots/BagBar.h"
#include "gui/slots/InputItemStackCount.h"
#include "gui/slots/ItemRow.h"
#include "gui/slots/Keeper.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The bank, one bag at a time.
class CBankDlg : public StageDialog {
public:
    explicit CBankDlg(StageGUIBase& gui);

    // Only asks to leave: the window goes when the server agrees.
    void Hide() override;

private:
    void Refresh() override;
    void FollowVisit();
    void Pick(ItemPosition position);
    void Drop(const Drag& drag, ItemPosition to);
    void Exchange(ItemPosition carried, ItemPosition stored, std::function<void()> request);

    Bank& bank = state.bank;
    BagBar bagBar{At(L"/Bags"), bank.GetBags(), L"BankBag_Disable"};
    std::deque<ItemRow> rows;
    InputItemStackCount countInput;
    std::optional<Keeper> banker;
};

}
