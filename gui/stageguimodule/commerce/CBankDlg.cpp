#include "gui/stageguimodule/commerce/CBankDlg.h"

#include "gui/clientlogic/item/Shop.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CBankDlg::CBankDlg(StageGUIBase& stage)
    : StageDialog(stage, L"ShopBank", {{L"/ExitButton", On::Click, [this] { Hide(); }}}) {
    for (uint8_t place = 0; place < BankBagSize; ++place)
        rows.emplace_back(At(L"/Goods/Rows"), L"SmallItemRow", place, 150,
            Slot::Handlers{.pick = [=, this] { Pick(bagBar.GetPosition(place)); },
                .drop = [=, this](const Drag& drag) { Drop(drag, bagBar.GetPosition(place)); }},
            2);
    Hear(Cursor::droppedInInventory, [this](const Drag& drag, ItemPosition to) {
        if (drag.source != Drag::Bank || bank.At(drag.position) != drag.stack) return;
        countInput.Ask(drag, state.inventory.At(to), [=, this](int count) {
            Exchange(to, drag.position, [=, this] { bank.Withdraw(drag.position, to, count); });
        });
    });
    Hear(state.shop.visitChanged, [this] { FollowVisit(); });
    Watch(bank.changed);
    Watch(bagBar.chosen);
}

void CBankDlg::Hide() { state.shop.RequestLeaveShop(); }

void CBankDlg::FollowVisit() {
    banker.reset();
    countInput.Hide();
    CloseQuestions();
    if (state.shop.GetType() != Constants::Bank) return StageDialog::Hide();
    if (!GetRoot()) return Hide();
    banker.emplace(At(L"/Keeper"), L"Display/Database/Shop/Banker.xml", L"Bank");
    Show();
}

void CBankDlg::Refresh() {
    bagBar.Refresh();
    for (uint8_t place = 0; place < BankBagSize; ++place) {
        ItemStack stack = bank.At(bagBar.GetPosition(place));
        rows[place].Set({.stack = stack,
            .usable = state.inventory.IsUsable(stack),
            .locked = !bagBar.IsOpen(),
            .note = SlotContent::CountNote});
    }
}

void CBankDlg::Pick(ItemPosition position) {
    ItemStack stack = bank.At(position);
    if (!stack || !bagBar.IsOpen()) return;
    Cursor::Begin({.source = Drag::Bank,
        .position = position,
        .stack = stack,
        .count = stack.count,
        .whole = gui.IsHeld(L"LShift"),
        .usable = state.inventory.IsUsable(stack)});
}

void CBankDlg::Drop(const Drag& drag, ItemPosition to) {
    bool isCarried = drag.source == Drag::Bag || drag.source == Drag::Equipment;
    if (isCarried ? !bagBar.IsOpen() : drag.source != Drag::Bank || drag.position == to) return;
    countInput.Ask(drag, bank.At(to), [=, this](int count) {
        if (!isCarried && bank.At(drag.position) == drag.stack) bank.Move(drag.position, to, count);
        if (isCarried && state.inventory.IsStillThere({drag.position, drag.stack}))
            Exchange(drag.position, to, [=, this] { bank.Deposit(drag.position, to, count); });
    });
}

// With a worn place the stored item is put on.
void CBankDlg::Exchange(ItemPosition carried, ItemPosition stored, std::function<void()> request) {
    const ItemStack putOn = carried.Bag ? ItemStack{} : bank.At(stored);
    if (putOn && !state.inventory.CanEquip(putOn, carried.Position)) return;
    AskBeforeBinding(*this, putOn, [=, this] {
        if (!putOn || bank.At(stored) == putOn) request();
    });
}

}
