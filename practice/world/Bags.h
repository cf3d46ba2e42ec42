#pragma once

#include "net/protocol/ItemRecords.h"

#include <optional>

namespace Kesk::Vorxen::Practice {

// Items in numbered bags: an inventory, a bank or a cash storage. Tells nobody what happens to them.
struct Bags {
    static constexpr uint8_t Worn = 0, WeaponPlace = 5;

    uint8_t bagSize = 0;
    std::vector<BagState> open; // where bag 0 is not among them, it holds what is worn
    std::vector<ItemSlot> slots;

    // For these items, or for none: what is worn has a place for each part.
    bool IsPlace(ItemPosition place, const ItemSlot* items) const;

    // Null for an empty place. Holds until the bags change.
    ItemSlot* Find(ItemPosition place);

    // Whether at least these items still lie in their place.
    bool Holds(const ItemSlot& items);

    // These ignore what is worn.
    ItemSlot* FindItem(uint32_t item); // in the first place that has some
    uint32_t Count(uint32_t item) const;
    std::vector<ItemPosition> GetFreePlaces() const;

    // One place that takes all of them: on the same items, else a free one.
    std::optional<ItemPosition> FindRoom(uint32_t item, uint32_t count, int64_t instance = 0) const;

    // Fills up stacks, then free places. Returns the slots as they have become; none when not everything fits.
    std::vector<ItemSlot> Add(uint32_t item, uint32_t count = 1, int64_t instance = 0);

    // Adds to the same items in the slot's place, and replaces any others.
    void Put(ItemSlot slot);

    // False, and nothing happens, when the place holds fewer.
    bool Take(ItemPosition place, uint32_t count);

    // Opens the bag, or keeps it open, for so many more days.
    BagState Rent(int32_t bag, int days);

    // Exchanges two places, of which one may be empty. The other bags may be these.
    bool Swap(ItemPosition place, Bags& other, ItemPosition otherPlace);

    // Moves up to `count` items to an empty place or on the same ones. Returns how many moved.
    uint32_t Stack(ItemPosition from, Bags& other, ItemPosition to, uint32_t count);

private:
    bool IsOpen(uint8_t bag) const;
};

}
