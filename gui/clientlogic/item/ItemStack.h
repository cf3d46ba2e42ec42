#pragma once

#include "Info/ItemInfo.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Database::Info::ItemInfo;

// What lies in one place: some items of a kind, or nothing.
struct ItemStack {
    const ItemInfo* info = nullptr;
    int count = 0;
    int64_t instance = 0;

    explicit operator bool() const { return info; }
    bool operator==(const ItemStack&) const = default;

    uint32_t GetHash() const { return info ? info->Id.hash : 0; }
    bool IsSameItem(const ItemStack& other) const { return info && info == other.info && instance == other.instance; }
    int GetFreeStackCount() const { return info ? std::max(info->MaxCnt - count, 0) : 0; }

    // The same item in another number; none for 0 or less.
    ItemStack WithCount(int wanted) const {
        return info && wanted > 0 ? ItemStack{info, wanted, instance} : ItemStack{};
    }
};

// The stack of a message; none, with a log line, for an item that the data lack. What doesn't stack counts 1, also if
// the server says 0.
ItemStack MakeStack(uint32_t hash, int count, int64_t instance);

// What happens when some items of a stack are dropped on another place.
struct StackDrop {
    enum Kind { Nothing, Swap, Pour } kind = Nothing;
    int count = 0; // that are poured
};
StackDrop PlanDrop(const ItemStack& source, const ItemStack& target, int count);

// Moves so many items, at most all, onto the same ones or into an empty place.
void Pour(ItemStack& source, ItemStack& target, int count);

}
