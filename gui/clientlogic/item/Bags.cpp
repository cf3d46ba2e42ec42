/*
 * Stores item stacks by bag number and place, and keeps which bags are rented and until when.
 * Lookups by number go through FindBag, which does the range check for the others.
 */
#include "gui/clientlogic/item/Bags.h"

#include "gui/clientlogic/item/ItemRules.h"

#include <span>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

Bags::Bags(uint8_t firstNumber, size_t size) : firstNumber(firstNumber) {
    for (Bag& bag : bags) bag.stacks.resize(size);
    bags[0].owned = true;
    bags[0].expiry = DateTime::Infinite;
}

const Bags::Bag* Bags::FindBag(int number) const {
    // Bag numbers start at firstNumber, array indices at 0: with a firstNumber of 1, bag 1 is
    // bags[0].
    return number >= firstNumber && number < firstNumber + BagCount ? &bags[number - firstNumber] : nullptr;
}

ItemStack* Bags::Find(ItemPosition position) {
    const Bag* bag = FindBag(position.Bag);
    return bag && position.Position < bag->stacks.size() ? &bags[position.Bag - firstNumber].stacks[position.Position]
                                                         : nullptr;
}

void Bags::SetRented(const std::vector<BagState>& all, const ServerClock& clock) {
    // The first bag is skipped, as it isn't rented. The others count as owned only if the list
    // names them again.
    for (Bag& bag : std::span(bags).subspan(1)) bag.owned = false;
    for (const BagState& state : all) Rent(state, clock);
}

void Bags::Rent(const BagState& state, const ServerClock& clock) {
    const int64_t index = int64_t(state.BagNumber) - firstNumber;
    if (!FindBag(state.BagNumber))
        return Log(firstNumber ? Level::Info : Level::Data, L"Error : GUI %s Index Is Over Max Bag %d",
            firstNumber ? L"Bag" : L"BankBag", index);
    // A state for the first bag is ignored, which keeps it owned and without an end.
    if (!index) return;
    Bag& bag = bags[size_t(index)];
    bag.owned = true;
    bag.expiry = state.ExpireDate;
    bag.expired = bag.expiry != DateTime::Infinite && clock.GetSecondsUntil(bag.expiry) < 0;
}

void Bags::Clear() {
    // Only the contents go; the number of places and the rental stay, so positions remain valid.
    for (Bag& bag : bags) std::ranges::fill(bag.stacks, ItemStack{});
}

}
