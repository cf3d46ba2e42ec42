/*
 * Keeps the client's picture of what the player wears and carries, and brings it up to date as the
 * server's messages arrive. The constructor registers the handlers, which book what they are told
 * mostly through Set, TakeOut, ItemAcquired and MoveItem; listeners then hear of it by signals.
 * Since messages may come out of order, `formers` briefly remembers what left a place, `putOn`
 * marks worn places whose EquipItem is still due, and AwaitGoods uses both to judge whether a
 * message fits yet. `setAside` hides items from the queries about the bags. Update advances the
 * timers and drives the opening of a box.
 */
#include "gui/clientlogic/item/Inventory.h"

#include "base/Find.h"
#include "gui/clientlogic/EarlyMessages.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/Bank.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "net/protocol/stage/Enchant.h"
#include "net/protocol/stage/Items.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;
using Database::Info::StateInfo;

// Using any item starts this shared wait, but GetCoolDown applies it only to items that pass
// CheckItemSlotFlag.
constexpr float UseCoolDownSeconds = 3;

Inventory::Inventory(StageState& state) : Feature(state) {
    ReceiveLists();
    ReceiveChanges();
    AwaitGoods();
}

void Inventory::ReceiveLists() {
    // The list replaces everything, so both containers are emptied first. A worn piece (bag 0)
    // counts as 1 whatever Stacked says, and a slot for which Find has no place is skipped.
    Receive<FromServer::ListItem>([this](const auto& message) {
        equipment = {};
        bags.Clear();
        for (const ItemSlot& slot : message.listitem)
            if (ItemStack* place = Find(slot.Position))
                *place = MakeStack(slot.Id, slot.Position.Bag ? slot.Stacked : 1, slot.Instance);
        changed();
    });
    Receive<FromServer::BagStates>([this](const auto& message) {
        bags.SetRented(message.Bags, state.session.clock);
        changed();
    });
    Receive<FromServer::ChangeBagState>([this](const auto& message) {
        if (message.IsBank) return;
        bags.Rent(message.Bag, state.session.clock);
        changed();
    });
}

void Inventory::ReceiveChanges() {
    Receive<FromServer::AcquireItem>([this](const auto& message) {
        state.link.Answered();
        ItemStack stack = MakeStack(message.itemid, message.StackedCount, message.Instance);
        if (stack) ItemAcquired(MakePosition(message.bag, message.pos), stack);
        else Log(Level::Error, L"unable to find item information (ItemAcquired): %d ", message.itemid);
    });
    Receive<FromServer::DropItem>([this](const auto& message) {
        state.link.Answered();
        ItemPosition position = MakePosition(message.bag, message.pos);
        // StackedCount is what remains: after 3 of 10 are dropped it is 7. It is written outright,
        // not subtracted, so a place that already shows 7 stays right.
        if (message.StackedCount) return Set(position, At(position).WithCount(message.StackedCount));
        // TakeOut rather than Set, because the next stack for this place may have arrived first
        // and must stay. SetTradeState then signals `changed`, which TakeOut leaves to its caller.
        TakeOut(position);
        SetTradeState(position, false);
    });
    Receive<FromServer::MoveItem>([this](const auto& message) {
        state.link.Answered();
        MoveItem(MakePosition(message.pbag, message.ppos), MakePosition(message.nbag, message.npos));
    });
    Receive<FromServer::StackItem>([this](const auto& message) {
        state.link.Answered();
        ItemStack *from = Find(MakePosition(message.sbag, message.spos)),
                  *to = Find(MakePosition(message.tbag, message.tpos));
        if (from && to) Pour(*from, *to, int(message.count));
        changed();
    });
    Receive<FromServer::EquipItem>([this](const auto& message) {
        if (message.PlayerSerial != state.player.serial) return;
        const ItemPosition position = MakePosition(0, message.Position);
        // `worn` is a copy, since Set overwrites the place before `altered` reports both states. A
        // different piece is put on only if no bag or bank holds one like it; otherwise it would
        // show up twice.
        const ItemStack piece = MakeStack(message.ItemHash, 1, message.Instance), worn = At(position);
        if (piece && piece.info == worn.info) { // wearing has bound it
            Set(position, piece);
            altered(worn, piece);
        } else if (piece && !IsStored(piece)) Set(position, piece);
        // Has to come last: Set itself enters a filled worn place into `putOn`, and with this
        // message the wait for EquipItem is over.
        putOn.erase(position);
    });
    Receive<FromServer::UseItem>([this](const auto& message) {
        if (message.playerserial != state.player.serial) return;
        state.link.Answered();
        if (const ItemInfo* item = GetItemInfo(message.itemid)) StartCoolDown(*item);
        else Log(Level::Info, L"GUI: can not found item info %d", message.itemid);
    });
    Receive<FromServer::Identify>([this](const auto& message) {
        if (!box || box->position != message.Position) return;
        state.link.Answered();
        ItemAcquired(message.Position, MakeStack(message.ItemHash, 1, message.Instance));
    });

    // Both listeners below capture this lambda by value, because the local one is gone by the time
    // they are called.
    auto endCoolDowns = [this](uint32_t serial) {
        if (!this->state.objects.IsLocal(serial)) return;
        itemCoolDowns.clear();
        categoryCoolDowns.clear();
        useCoolDown = {};
    };
    Hear(state.objects.died, [=](const PlayerData& player, uint32_t) { endCoolDowns(player.serial); });
    Hear(state.objects.hit, [=](const Hit& hit) {
        if (hit.flags & Hit::ResetsCoolDowns) endCoolDowns(hit.target.serial);
    });
}

// The same but for the bit that binds a piece when it is first worn.
static bool IsSamePiece(const ItemStack& one, const ItemStack& other) {
    EnchantBitfields a = one.instance, b = other.instance;
    a.SetBound();
    b.SetBound();
    // Testing `one` keeps two empty stacks from passing as the same piece.
    return one && one.info == other.info && a.value == b.value;
}

bool Inventory::IsStored(const ItemStack& piece) const {
    // Each search stops at the first number without a bag, so it relies on bag numbers that run on
    // without a gap.
    for (const Bags* all : {&bags, &state.bank.GetBags()})
        for (int number = all->firstNumber; const Bags::Bag* bag = all->FindBag(number); ++number)
            if (std::ranges::any_of(bag->stacks, [&](auto& stack) { return IsSamePiece(stack, piece); })) return true;
    return false;
}

// Whether another message should have come before one of these shows in what lies at the place that it names.
void Inventory::AwaitGoods() {
    EarlyMessages& early = state.early;
    // True means that the place already fits the message, false that something else has to come
    // first.
    early.Follows<FromServer::DropItem>([this](const auto& m) {
        const ItemPosition position = MakePosition(m.bag, m.pos);
        const int count = At(position).count;
        // The stack has already left or been covered by its successor, and TakeOut can cope with
        // either.
        if (formers.contains(position) && !m.StackedCount) return true;
        if (!count) return false;
        // With 3 dropped and 7 left, a place showing 10 is about to change and one showing 7
        // already has; 12 means that another message is missing.
        return !m.DroppedCount || count == m.StackedCount || count == m.DroppedCount + m.StackedCount;
    });
    // As long as the piece lies in a bag or is worn elsewhere, its MoveItem is still to come; but one like it may be
    // there, too.
    early.Follows<FromServer::EquipItem>([this](const auto& m) {
        const ItemPosition position = MakePosition(0, m.Position);
        const ItemStack piece = MakeStack(m.ItemHash, 1, m.Instance), &worn = At(position);
        if (!piece || m.PlayerSerial != state.player.serial) return true;
        auto isIt = [&](const ItemStack& other) { return IsSamePiece(other, piece); };
        // Fits if the piece is in place and this message still has something to do there, namely
        // bind it or clear `putOn`. It also fits if no like piece is stored or worn elsewhere, as
        // then there is no move to wait for.
        return (isIt(worn) && (worn.instance != piece.instance || putOn.contains(position))) ||
               !(IsStored(piece) || (!isIt(worn) && std::ranges::any_of(equipment, isIt)));
    });
}

// Drops only what belonged to unfinished exchanges with the server; equipment, bags and item
// cool-downs carry over.
void Inventory::BeginStage() {
    setAside.clear();
    formers.clear();
    putOn.clear();
    box.reset();
    boxOpening = {};
}

void Inventory::Update(float seconds) {
    for (auto& [hash, coolDown] : itemCoolDowns) coolDown.Update(seconds);
    for (auto& [category, coolDown] : categoryCoolDowns) coolDown.Update(seconds);
    useCoolDown.Update(seconds);
    boxOpening.Update(seconds);
    for (auto& [place, former] : formers) former.age += seconds;
    // A late message finds the former stack for 0.3 seconds; after that the place counts as simply
    // empty.
    std::erase_if(formers, [](const auto& entry) { return entry.second.age > 0.3f; });
    // `box` must survive while an answer is pending, as Identify and ItemAcquired compare their
    // position with it. With nothing pending, it is dropped if the opening was broken off, or
    // opened once the timer has run out.
    if (state.link.IsWaiting()) return;
    if (!state.doing.openingBox) box.reset();
    else if (!boxOpening.IsRunning()) OpenTreasureBox();
}

ItemStack* Inventory::Find(ItemPosition position) {
    if (position.Bag) return bags.Find(position);
    return position.Position < equipment.size() ? &equipment[position.Position] : nullptr;
}

// The cast only lets Find be reused; nothing is changed. The reference points into the place
// itself, so whoever changes the place and still needs the old stack must copy it first.
const ItemStack& Inventory::At(ItemPosition position) const {
    static const ItemStack nothing;
    const ItemStack* stack = const_cast<Inventory*>(this)->Find(position);
    return stack ? *stack : nothing;
}

bool Inventory::IsAvailable(ItemPosition position) const {
    return (position.Bag ? bags.IsOpen(position) : position.Position < equipment.size()) &&
           !setAside.contains(position);
}

// Lower bags and places come first, which decides the slot that GetEmptySlotPosition offers and
// the stacks that Consume uses up first.
std::vector<ItemPosition> Inventory::GetPlaces() const {
    std::vector<ItemPosition> places;
    places.reserve(BagCount * BagSize);
    for (uint8_t bag = 1; bag <= BagCount; ++bag)
        for (uint8_t place = 0; place < BagSize; ++place)
            if (IsAvailable({bag, place})) places.push_back({bag, place});
    return places;
}

// The results are copies, so a caller such as Consume may change places while it walks through
// them.
std::vector<HeldItem> Inventory::GetItemSlots(uint32_t hash) const {
    std::vector<HeldItem> found;
    for (ItemPosition place : GetPlaces())
        if (At(place) && (!hash || At(place).GetHash() == hash)) found.push_back(Hold(place));
    return found;
}

std::vector<ItemPosition> Inventory::GetEmptySlots() const {
    std::vector<ItemPosition> places = GetPlaces();
    std::erase_if(places, [this](ItemPosition place) { return bool(At(place)); });
    return places;
}

std::vector<HeldItem> Inventory::GetEquipment() const {
    std::vector<HeldItem> pieces;
    for (uint8_t place = 0; place < equipment.size(); ++place)
        if (equipment[place]) pieces.push_back(Hold({0, place}));
    return pieces;
}

int Inventory::GetItemCount(uint32_t hash) const {
    int count = 0;
    for (const HeldItem& item : GetItemSlots(hash)) count += item.stack.count;
    // GetItemSlots takes 0 as all items, so without this test a missing hash would yield the count
    // of everything carried.
    return hash ? count : 0;
}

std::optional<ItemPosition> Inventory::GetEmptySlotPosition() const {
    std::vector<ItemPosition> places = GetEmptySlots();
    if (!places.empty()) return places.front();
    Log(Level::Error, L"Inventory is Full");
    return {};
}

// The stack must fit into a single place: 10 potions find no room in two stacks with 5 free each.
bool Inventory::HasRoomFor(const ItemStack& stack) const {
    return std::ranges::any_of(GetPlaces(), [&](ItemPosition place) {
        return !At(place) || (At(place).IsSameItem(stack) && At(place).GetFreeStackCount() >= stack.count);
    });
}

int Inventory::GetCoinItemCount() const {
    int count = 0;
    // An item counts once per REVIVE state: a stack of 3 with two such states adds 6.
    for (const auto& [position, stack] : GetItemSlots())
        count += stack.count * CountStates(*stack.info, StateInfo::REVIVE);
    return count;
}

std::optional<ItemPosition> Inventory::GetCoinItemPosition() const {
    for (const auto& [position, stack] : GetItemSlots())
        if (CountStates(*stack.info, StateInfo::REVIVE)) return position;
    Log(Level::Error, L"GetCoinItemPosition(), Not Find Position");
    return {};
}

std::optional<HeldItem> Inventory::FindItem(uint32_t hash, int64_t instance) const {
    // GetEquipment does not filter by hash, hence the comparison of both hash and instance below.
    for (const auto& items : {GetEquipment(), GetItemSlots(hash)})
        for (const HeldItem& item : items)
            if (item.stack.GetHash() == hash && item.stack.instance == instance) return item;
    return {};
}

bool Inventory::IsUsable(const ItemStack& stack) const {
    return stack && IsItemUsableBy(*stack.info, state.player) && !IsDestroyed(*stack.info, stack.instance);
}

CoolDown Inventory::GetCoolDown(const ItemInfo& item) const {
    CoolDown own =
        item.CooldownCat ? FindOrEmpty(categoryCoolDowns, item.CooldownCat) : FindOrEmpty(itemCoolDowns, item.Id.hash);
    // The longer wait wins: with 1 second left of its own and 2 of the shared one, a flagged item
    // reports the shared one.
    return CheckItemSlotFlag(item) && useCoolDown.GetRemaining() > own.GetRemaining() ? useCoolDown : own;
}

// What the server confirms.

void Inventory::Set(ItemPosition position, const ItemStack& stack) {
    ItemStack* place = Find(position);
    if (!place)
        return Log(Level::Warning, L"can not found inventory item slot : %d,%d", position.Bag, position.Position);
    // Remembered before it is overwritten, so that a DropItem for it that comes later still finds
    // it.
    if (*place && !stack) formers[position] = {*place};
    *place = stack;
    if (!stack) setAside.erase(position);
    else if (!position.Bag) putOn.insert(position);
    changed();
}

// The covered flag is cleared on the first call, so a second call takes the newer stack.
// `setAside` is left alone, because MoveItem still has to carry the mark along.
ItemStack Inventory::TakeOut(ItemPosition position) {
    Former* former = Kesk::Find(formers, position);
    if (former && std::exchange(former->isCovered, false)) return former->stack;
    ItemStack* place = Find(position);
    if (!place || !*place) return {};
    formers[position] = {*place};
    return std::exchange(*place, {});
}

void Inventory::Consume(uint32_t hash, int count) {
    for (const auto& [position, stack] : GetItemSlots(hash)) {
        if (count > 0 && stack.info->Attributes[ItemInfo::Attribute::CONSUME]) Take(position, count);
        // Falls by the whole stack: for 12 out of stacks of 5 and 10, the first is asked for 12,
        // the second for 7, and later ones for nothing.
        count -= stack.count;
    }
}

void Inventory::UseItemAt(ItemPosition position) {
    state.link.Answered();
    if (!At(position)) return Log(Level::Warning, L"UseItem : Error, have not item count. %d", 1);
    // Comes before Take, since taking the last one empties the place and its info with it.
    StartCoolDown(*At(position).info);
    Take(position, 1);
}

void Inventory::ItemAcquired(ItemPosition position, const ItemStack& stack) {
    bool fromBox = box && box->position == position && !state.doing.openingBox;
    const ItemStack before = At(position);
    Set(position, stack);
    const bool isOpened = before && before.info->ItemType == ItemInfo::Unidentified; // its content takes its place
    // Something else still lay here, so the message of its leaving is yet to come. If 10 lie there
    // and 3 of the same arrive, the 10 are kept as covered for TakeOut; a rise from 5 to 8 is
    // plain growth.
    if (before && !isOpened && !(before.IsSameItem(stack) && before.count <= stack.count))
        formers[position] = {before, 0, true};
    if (!stack || !At(position)) return;
    if (!position.Bag && !IsItemUsableBy(*stack.info, state.player))
        Log(Level::Info, L"GUI:Waring [AddEquipmentWaring] :%s,slot %d", stack.info->Id.text, position.Position);
    if (fromBox) {
        box.reset();
        state.notices.Info(SystemChatText(L"Stage_IdntifyItem_Open"), L"OpenIdentifyItem");
    }
    // A calendar comes back with a new date on it, which is no new item.
    const bool hasOnlyChanged = before.info == stack.info && before.count == stack.count;
    if (!hasOnlyChanged) state.notices.Info(GetItemDisplayName(*stack.info) + L" " + SystemChatText(L"Stage_AddItem"));
    else if (!IsWearable(*stack.info)) altered(before, stack); // gear may be loot whose place is only now freed
    if (fromBox || stack.info->ItemType == ItemInfo::Unidentified) boxNews(stack);
    acquired(Hold(position));
}

// ItemAcquired expects the new total: 3 added to 5 of the same item are passed on as 8. A
// different item there adds nothing to the count.
void Inventory::ItemAdded(ItemPosition position, const ItemStack& stack) {
    if (!position.Bag) Log(Level::Warning, L"GUI: Warning : AddItem to Equipment slot %d", position.Position);
    int before = At(position).info == stack.info ? At(position).count : 0;
    if (stack) ItemAcquired(position, stack.WithCount(before + stack.count));
}

void Inventory::MoveItem(ItemPosition from, ItemPosition to) {
    ItemStack *source = Find(from), *target = Find(to);
    if (!source || !target) return;
    // An occupied target means an exchange. Otherwise TakeOut picks the stack, so that a newer one
    // that already covers the source stays behind.
    if (*target) std::swap(*source, *target);
    else *target = TakeOut(from);
    for (ItemPosition place : {from, to})
        if (!place.Bag && At(place)) putOn.insert(place);
    // Both marks are erased before either is set again, so they change places with the items; if
    // only `from` was marked, only `to` is afterwards.
    bool fromAside = setAside.erase(from), toAside = setAside.erase(to);
    if (fromAside) setAside.insert(to);
    if (toAside) setAside.insert(from);
    if (from.Bag == 0 || to.Bag == 0) worn(from.Bag ? *target : *source);
    changed();
}

void Inventory::StartCoolDown(const ItemInfo& item) {
    // GetCoolDown chooses between category and item in the same way, so the two must be changed
    // together.
    if (item.CooldownCat) categoryCoolDowns[item.CooldownCat].Start(item.Cooldown);
    else itemCoolDowns[item.Id.hash] = {0, item.Cooldown};
    useCoolDown.Start(UseCoolDownSeconds);
}

void Inventory::SetTradeState(ItemPosition position, bool aside) {
    if (aside && !bags.FindBag(position.Bag))
        Log(Level::Trace, L"GUI:Error can not found inventory bag 거래상태 아이템 상태에서 인벤 백을 찾지 못함.");
    // An empty place cannot be set aside; asking for it clears any old mark instead.
    if (aside && At(position)) setAside.insert(position);
    else setAside.erase(position);
    changed();
}

void Inventory::ClearTradeStates() {
    setAside.clear();
    changed();
}

}
