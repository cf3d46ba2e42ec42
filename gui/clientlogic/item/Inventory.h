#pragma once

#include "gui/clientlogic/Feature.h"
#include "gui/clientlogic/item/Bags.h"
#include "gui/clientlogic/item/CoolDown.h"

#include <optional>
#include <set>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct PlayerData;

// Whether class, levels and stats allow it; the text says why not, and also looks at the place and at health.
bool IsItemUsableBy(const ItemInfo& item, const PlayerData& player);
std::wstring GetItemUseImpossibleText(const ItemInfo& item, const PlayerData& player, uint32_t gameType);

// What lay at a place at some moment. A question keeps one and asks IsStillThere after the answer.
struct HeldItem {
    ItemPosition position;
    ItemStack stack;
};

// What the player wears (bag 0) and carries (bags 1 to 5).
class Inventory : public Feature {
public:
    explicit Inventory(StageState& state);
    void BeginStage() override;
    void Update(float seconds) override;

    // Empty when there is no such place.
    const ItemStack& At(ItemPosition position) const;
    HeldItem Hold(ItemPosition position) const { return {position, At(position)}; }
    bool IsStillThere(const HeldItem& item) const { return item.stack && At(item.position) == item.stack; }
    const Bags& GetBags() const { return bags; }

    // Neither in an expired bag nor set aside for a trade, a store or the anvil.
    bool IsAvailable(ItemPosition position) const;

    // These see only what is available in the bags.
    std::vector<HeldItem> GetItemSlots(uint32_t hash = 0) const; // 0 for all items
    int GetItemCount(uint32_t hash) const;
    int GetEmptySlotCount() const { return int(GetEmptySlots().size()); }
    std::optional<ItemPosition> GetEmptySlotPosition() const;
    bool HasRoomFor(const ItemStack& stack) const;
    int GetCoinItemCount() const; // the items that revive
    std::optional<ItemPosition> GetCoinItemPosition() const;

    // Looks at what is worn first.
    std::optional<HeldItem> FindItem(uint32_t hash, int64_t instance) const;
    std::vector<HeldItem> GetEquipment() const;
    std::optional<ItemPosition> FindEquipSlotByPart(int part) const;

    bool IsUsable(const ItemStack& stack) const;
    CoolDown GetCoolDown(const ItemInfo& item) const;
    const CoolDown& GetBoxOpening() const { return boxOpening; }

    // Moves, joins, splits, puts on and takes off.
    void Move(ItemPosition from, ItemPosition to, int count);
    void EquipItem(ItemPosition from);
    void SendDropItem(const HeldItem& item, int count);

    // As by a right click: drinks, opens, puts on, or hands a special item to whoever hears its `uses`.
    void Use(ItemPosition position);

    // Once a special item's question is answered. False, and nothing is sent, when it has moved or the player is busy.
    bool UseItemEx(const HeldItem& item, std::vector<std::wstring> parameters = {});
    bool MayUse(const HeldItem& item);

    // These say why not.
    bool CanMoveInventoryItem();
    bool CanEquip(const ItemStack& stack, uint8_t position);

    // For the parts that book what the server has confirmed. Only ItemAcquired tells the player.
    void Set(ItemPosition position, const ItemStack& stack);

    // Empties a place, and returns what lay there. If the message of its next stack came first, that one stays, and the
    // former is returned. The caller signals `changed`.
    ItemStack TakeOut(ItemPosition position);
    void Take(ItemPosition position, int count) { Set(position, At(position).WithCount(At(position).count - count)); }
    void Consume(uint32_t hash, int count); // from the first stacks, if it is used up at all
    void UseItemAt(ItemPosition position);  // one less, and its cool-down begins; unused by the game
    void ItemAcquired(ItemPosition position, const ItemStack& stack);
    void ItemAdded(ItemPosition position, const ItemStack& stack); // on top of the same ones there

    // Sets an item aside, or frees it.
    void SetTradeState(ItemPosition position, bool aside);
    void ClearTradeStates();

    Signal<> changed;
    Signal<const ItemStack&, const ItemStack&> altered; // a piece in its place: what it was, and what it is
    Signal<const HeldItem&> acquired;
    Signal<const ItemStack&> worn;    // a worn place has changed; the piece that is heard, if any
    Signal<const ItemStack&> boxNews; // a box was found, or this came out of one

    // Special items, by their parameter "Type". A use that nobody hears is sent to the server at once.
    std::map<std::wstring, Signal<const HeldItem&>> uses;

private:
    void ReceiveLists();
    void ReceiveChanges();
    void AwaitGoods();
    bool IsStored(const ItemStack& piece) const; // in a bag or in the bank
    ItemStack* Find(ItemPosition position);
    std::vector<ItemPosition> GetPlaces() const;
    std::vector<ItemPosition> GetEmptySlots() const;
    bool IsBusy() const;
    void MoveItem(ItemPosition from, ItemPosition to);
    void StartCoolDown(const ItemInfo& item);
    void OpenTreasureBox();

    std::array<ItemStack, WornPlaces> equipment;
    Bags bags{1, BagSize};

    struct Former {
        ItemStack stack;
        float age = 0;
        bool isCovered = false; // by the next stack there, whose message came first
    };
    std::map<ItemPosition, Former> formers; // what left its place just now, or is about to
    std::set<ItemPosition> putOn;           // worn places that were filled, until their EquipItem has come
    std::set<ItemPosition> setAside;
    std::map<uint32_t, CoolDown> itemCoolDowns;
    std::map<int32_t, CoolDown> categoryCoolDowns;
    CoolDown useCoolDown, boxOpening;
    std::optional<HeldItem> box; // from the click until its content comes
};

}
