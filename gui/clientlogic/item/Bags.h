#pragma once

#include "gui/clientlogic/item/ItemStack.h"
#include "net/protocol/ItemRecords.h"
#include "session/Session.h"

#include <array>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The bags of the inventory or of the bank. The first one is always there; the others are rented.
class Bags {
public:
    struct Bag {
        bool owned = false, expired = false; // as the server last said: until then a bag past its date stays open
        DateTime expiry;
        std::vector<ItemStack> stacks;

        bool IsOpen() const { return owned && !expired; }
    };

    Bags(uint8_t firstNumber, size_t size);

    // Null for what is no bag or no place in one.
    const Bag* FindBag(int number) const;
    ItemStack* Find(ItemPosition position);
    const ItemStack* Find(ItemPosition position) const { return const_cast<Bags*>(this)->Find(position); }
    bool IsOpen(ItemPosition position) const { return Find(position) && FindBag(position.Bag)->IsOpen(); }

    void SetRented(const std::vector<BagState>& all, const ServerClock& clock);
    void Rent(const BagState& state, const ServerClock& clock);
    void Clear();

    const uint8_t firstNumber;

private:
    std::array<Bag, BagCount> bags;
};

}
