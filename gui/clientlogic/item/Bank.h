#pragma once

#include "gui/clientlogic/Feature.h"
#include "gui/clientlogic/item/Bags.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What the player has left with the banker, in bags 0 to 4.
class Bank : public Feature {
public:
    explicit Bank(StageState& state);

    ItemStack At(ItemPosition position) const { return bags.Find(position) ? *bags.Find(position) : ItemStack{}; }
    const Bags& GetBags() const { return bags; }

    // Each joins, splits or swaps, as a move in the inventory does. `carried` may also be the place of a worn item.
    void Deposit(ItemPosition carried, ItemPosition stored, int count) { Exchange(carried, stored, count, true); }
    void Withdraw(ItemPosition stored, ItemPosition carried, int count) { Exchange(carried, stored, count, false); }
    void Move(ItemPosition from, ItemPosition to, int count);
    void DropBankItem(ItemPosition position); // throws the whole stack away

    Signal<> changed;

private:
    void Exchange(ItemPosition carried, ItemPosition stored, int count, bool toBank);
    void Book(ItemPosition carried, ItemPosition stored, const std::function<void(ItemStack&, ItemStack&)>& change);
    void Booked();

    Bags bags{0, BankBagSize};
};

}
