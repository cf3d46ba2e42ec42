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
    return number >= firstNumber && number < firstNumber + Count ? &bags[number - firstNumber] : nullptr;
}

ItemStack* Bags::Find(ItemPosition position) {
    const Bag* bag = FindBag(position.Bag);
    return bag && position.Position < bag->stacks.size() ? &bags[position.Bag - firstNumber].stacks[position.Position]
                                                         : nullptr;
}

bool Bags::AddBag(const BagState& state, const ServerClock& clock) {
    if (!FindBag(state.BagNumber)) return false;
    if (state.BagNumber == firstNumber) return true;
    Bag& bag = bags[state.BagNumber - firstNumber];
    bag.owned = true;
    bag.expiry = state.ExpireDate;
    bag.expired = bag.expiry != DateTime::Infinite && clock.GetSecondsUntil(bag.expiry) < 0;
    return true;
}

std::vector<BagState> Bags::ForgetRents() {
    for (Bag& bag : std::span(bags).subspan(1)) bag.owned = false;
    return std::exchange(news, {}).value_or(std::vector<BagState>());
}

void Bags::Rented(const BagState& state) {
    if (news) news->push_back(state);
}

void Bags::BeginStage() { news.emplace(); }

void Bags::Clear() {
    for (Bag& bag : bags) std::ranges::fill(bag.stacks, ItemStack{});
}

}
