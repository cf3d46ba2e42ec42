/*
 * Keeps items as a list of slots in no particular order, each with its own place, and finds them
 * by searching. A place without a slot is empty, and Take removes slots that run out. Which bags
 * count depends on the open ones and their expiry: items in an expired bag stay in the list, but
 * searches by item and free places pass over them. Swap and Stack move items with Put and Take,
 * also between two sets of bags.
 */
#include "practice/world/Bags.h"

#include "practice/world/World.h"

#include <ranges>

namespace Kesk::Vorxen::Practice {

static uint32_t GetStackSize(uint32_t item) {
    const auto* info = GetData().itemInfoManager.Retrieve(item);
    // An unknown item doesn't stack. The upper limit of 255 keeps counts within the uint8_t they
    // are stored in.
    return info ? std::clamp(info->MaxCnt, 1, UINT8_MAX) : 1;
}

// How many of an item a slot still takes.
static uint32_t GetRoom(const ItemSlot& slot, uint32_t item, int64_t instance) {
    if (slot.Id != item || slot.Instance != instance) return 0;
    // A stack may already be above its limit: with 12 held and a limit of 10 this gives 0, where a
    // plain difference would wrap around to a huge number.
    return std::max<uint32_t>(GetStackSize(item), slot.Stacked) - slot.Stacked;
}

static bool IsPaidFor(const BagState& bag) {
    return bag.ExpireDate == DateTime::Infinite || DateTime::Now() < bag.ExpireDate;
}

bool Bags::IsOpen(uint8_t bag) const {
    auto state = std::ranges::find(open, bag, &BagState::BagNumber);
    return state != open.end() && IsPaidFor(*state);
}

bool Bags::IsPlace(ItemPosition place, const ItemSlot* items) const {
    // Asked first, because a bag 0 that is among the open ones is an ordinary bag. Otherwise it
    // takes equipment for the matching part, or nothing at all, as when something is taken off.
    if (IsOpen(place.Bag)) return place.Position < bagSize;
    if (place.Bag != Worn || place.Position >= WornPlaces) return false;
    const auto* info = items ? GetData().itemInfoManager.Retrieve(items->Id) : nullptr;
    return !items ||
           (info && info->ItemType == Info::ItemInfo::Equipment && info->EquipParts == PartOfPosition[place.Position]);
}

ItemSlot* Bags::Find(ItemPosition place) {
    auto found = std::ranges::find(slots, place, &ItemSlot::Position);
    return found == slots.end() ? nullptr : &*found;
}

bool Bags::Holds(const ItemSlot& items) {
    const ItemSlot* held = Find(items.Position);
    return held && held->Id == items.Id && held->Instance == items.Instance && held->Stacked >= items.Stacked;
}

ItemSlot* Bags::FindItem(uint32_t item) {
    ItemSlot* first = nullptr;
    for (ItemSlot& slot : slots)
        if (slot.Id == item && IsOpen(slot.Position.Bag) && (!first || slot.Position < first->Position)) first = &slot;
    return first;
}

uint32_t Bags::Count(uint32_t item) const {
    uint32_t count = 0;
    for (const ItemSlot& slot : slots)
        if (slot.Id == item && IsOpen(slot.Position.Bag)) count += slot.Stacked;
    return count;
}

std::vector<ItemPosition> Bags::GetFreePlaces() const {
    std::vector<ItemPosition> places;
    // Goes by the order of the open bags, then by place. Callers that use the first entry depend
    // on that order.
    for (const BagState& bag : open | std::views::filter(IsPaidFor))
        for (ItemPosition place{uint8_t(bag.BagNumber), 0}; place.Position < bagSize; ++place.Position)
            if (!std::ranges::count(slots, place, &ItemSlot::Position)) places.push_back(place);
    return places;
}

std::optional<ItemPosition> Bags::FindRoom(uint32_t item, uint32_t count, int64_t instance) const {
    // More than one stack can never lie in one place. With a limit of 10, four items pass over a
    // stack of 7 and go onto one of 6.
    if (!count || count > GetStackSize(item)) return {};
    for (const ItemSlot& slot : slots)
        if (IsOpen(slot.Position.Bag) && GetRoom(slot, item, instance) >= count) return slot.Position;
    auto places = GetFreePlaces();
    return places.empty() ? std::nullopt : std::optional(places.front());
}

std::vector<ItemSlot> Bags::Add(uint32_t item, uint32_t count, int64_t instance) {
    std::vector<ItemSlot> filled;
    // Works on copies, so that nothing has changed yet if the items turn out not to fit. With a
    // limit of 10, adding 15 to a stack of 8 puts 2 there, then 10 and 3 into two free places;
    // with just one free place, 3 are left over and the result is empty.
    auto fill = [&](ItemSlot slot) {
        uint32_t added = std::min(count, GetRoom(slot, item, instance));
        count -= added;
        slot.Stacked = uint8_t(slot.Stacked + added); // there is room
        if (added) filled.push_back(slot);
    };
    for (const ItemSlot& slot : slots)
        if (IsOpen(slot.Position.Bag)) fill(slot);
    for (ItemPosition place : GetFreePlaces()) fill({item, place, 0, instance});
    if (count) return {};

    for (const ItemSlot& slot : filled)
        if (ItemSlot* held = Find(slot.Position)) *held = slot;
        else slots.push_back(slot);
    return filled;
}

// Adds only if the whole count fits: 5 put on 8 of 10 replace them and leave 5. Callers who must
// not lose items check the room before.
void Bags::Put(ItemSlot slot) {
    ItemSlot* held = Find(slot.Position);
    if (!held) slots.push_back(slot);
    else if (GetRoom(*held, slot.Id, slot.Instance) >= slot.Stacked) held->Stacked += slot.Stacked;
    else *held = slot;
}

bool Bags::Take(ItemPosition place, uint32_t count) {
    ItemSlot* slot = Find(place);
    if (!slot || slot->Stacked < count) return false;
    slot->Stacked = uint8_t(slot->Stacked - count);
    // Moves the slots behind it, so pointers from Find are no longer good after this.
    std::erase_if(slots, [](const ItemSlot& held) { return !held.Stacked; });
    return true;
}

BagState Bags::Rent(int32_t bag, int days) {
    auto state = std::ranges::find(open, bag, &BagState::BagNumber);
    if (state == open.end()) state = open.insert(state, {bag, DateTime::Now()});
    if (state->ExpireDate == DateTime::Infinite) return *state;
    // An expired bag starts again from now, while remaining time is kept: 7 days on top of 2 make
    // 9.
    if (state->ExpireDate < DateTime::Now()) state->ExpireDate = DateTime::Now();
    state->ExpireDate.Add(DateTime::Unit::Day, days);
    return *state;
}

bool Bags::Swap(ItemPosition place, Bags& other, ItemPosition otherPlace) {
    // Each place is checked for what would arrive in it, which is nothing if the opposite place is
    // empty.
    if (!IsPlace(place, other.Find(otherPlace)) || !other.IsPlace(otherPlace, Find(place))) return false;
    auto lift = [](Bags& bags, ItemPosition from, ItemPosition to) -> std::optional<ItemSlot> {
        const ItemSlot* held = bags.Find(from);
        if (!held) return {};
        ItemSlot slot{held->Id, to, held->Stacked, held->Instance};
        bags.Take(from, slot.Stacked);
        return slot;
    };
    // Both are lifted before either is put down. Put then finds empty places and neither merges
    // nor replaces, even when both places are in the same bags.
    auto going = lift(*this, place, otherPlace), coming = lift(other, otherPlace, place);
    if (going) other.Put(*going);
    if (coming) Put(*coming);
    return going || coming;
}

uint32_t Bags::Stack(ItemPosition from, Bags& other, ItemPosition to, uint32_t count) {
    const ItemSlot *source = Find(from), *target = other.Find(to);
    if (!source || source == target || !other.IsPlace(to, source)) return 0;
    count = std::min<uint32_t>(count, source->Stacked);
    // On different items there is no room, so they are left alone instead of being replaced by
    // Put.
    if (target) count = std::min(count, GetRoom(*target, source->Id, source->Instance));
    if (!count) return 0;
    // Put may enlarge the same list that source points into, so source isn't used after it; Take
    // looks the place up again.
    other.Put({source->Id, to, uint8_t(count), source->Instance});
    Take(from, count);
    return count;
}

}
