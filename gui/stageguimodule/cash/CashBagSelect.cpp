/*
 * Asks which bag an item is to be used on, for the inventory or the bank depending on the kind.
 * Using an item of the matching type opens the window, which stores the item and lists each bag's
 * term. Confirm() then checks the choice, asks once more and uses the item with the bag's number.
 */
#include "gui/stageguimodule/cash/CashBagSelect.h"

#include "gui/clientlogic/item/Bank.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/slots/BagBar.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Indexed by Kind, so the rows must keep the order of that enum: inventory, then bank.
constexpr struct {
    const wchar_t *type, *title, *noneChosen, *unlimited, *question;
} Words[] = {{L"InventoryBag", L"$Cash.BagSelect$", L"CashBag_AddCashBag_Failed_NonSelectBag",
                 L"CashBag_AddCashBag_Failed_NonLimitBag", L"CashBag_Ask_Use_AddCashBag"},
    {L"BankBag", L"$Cash.BankSelect$", L"CashBank_AddCashBank_Failed_NonSelectBank",
        L"CashBank_AddCashBank_Failed_NonLimitBank", L"CashBank_Ask_Use_AddCashBank"}};

// The choice of bags reads the member kind, which therefore has to stay declared before bags.
CashBagSelect::CashBagSelect(StageGUIBase& stage, Kind which)
    : StageDialog(stage, L"CashInventorySelect",
          {{L"/Ok", On::Click, [this] { Confirm(); }}, {L"", On::Accept, [this] { Confirm(); }},
              {L"/Cancel", On::Click, [this] { Hide(); }}}),
      kind(which), bags(kind == CashBankSelect ? state.bank.GetBags() : state.inventory.GetBags()) {
    GetRoot().SetText(Locale::LocalizeText(Words[kind].title));
    Hear(state.inventory.uses[Words[kind].type], [this](const HeldItem& used) { Open(used); });
    Hear(state.shop.visitChanged, [this] { Hide(); });
}

void CashBagSelect::Open(const HeldItem& used) {
    item = used;
    // Starts at 1, so the first bag is never offered. Bag numbers are shifted by firstNumber: if
    // that were 10, index 2 would be bag 12.
    for (int index = 1; index < BagCount; ++index) {
        const Bags::Bag& bag = *bags.FindBag(bags.firstNumber + index);
        At(Format(L"/Bags/Bag%d", index)).SetSelected(false);
        At(Format(L"/Bags/Term%d", index))
            .SetText(!bag.owned                         ? Locale::LocalizeText(L"$Cash.BagClosed$")
                     : bag.expiry == DateTime::Infinite ? Locale::LocalizeText(L"$Cash.BagForEver$")
                                                        : DescribeTerm(bag, L" "));
    }
    Show();
    TakeKeyboard();
}

void CashBagSelect::Confirm() {
    Hide();
    const int index = At(L"/Bags").GetChoice(), number = bags.firstNumber + index;
    // An index below 1 means no bag was picked. A bag that never expires is refused, as it can't
    // be prolonged.
    if (index < 1) state.notices.Box(Words[kind].noneChosen);
    else if (bags.FindBag(number)->expiry == DateTime::Infinite) state.notices.Box(Words[kind].unlimited);
    else
        Ask(Message(Words[kind].question), [this, number, used = item] {
            // The item and number were copied when the question was asked, so a later Open() can't
            // change what is used.
            WhenFree([=, this] { state.inventory.UseItemEx(used, {std::to_wstring(number)}); });
        });
}

}
