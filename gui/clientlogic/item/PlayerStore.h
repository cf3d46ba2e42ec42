#pragma once

#include "gui/clientlogic/item/Inventory.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What a store item allows; all 0 for another item.
struct StoreTerms {
    explicit StoreTerms(const ItemInfo* item = nullptr);
    bool IsSpecial() const { return SlotCount >= 10; }

    uint16_t TitleLength = 0, SlotCount = 0;
    float EffectiveRange = 0, DiscountRate = 0, CommissionRate = 0;
};

using Database::Info::GetPriceAfterRate;

// The players' stores in a square: their signs, and the one that the player lays out, keeps or looks into.
class PlayerStore : public Feature {
public:
    static constexpr uint32_t MaxPrice = 999'999'999;
    enum Role { None, Preparing, Selling, Visiting };

    struct Sign {
        StoreTerms terms;
        std::wstring title;
    };

    struct Good {
        ItemStack stack;
        uint32_t price = 0;
        ItemPosition source = {}; // in the own inventory
    };

    explicit PlayerStore(StageState& state);
    void BeginStage() override;

    Role GetRole() const { return role; }
    bool IsOwn() const { return role == Preparing || role == Selling; }
    const StoreTerms& GetTerms() const { return terms; }
    const std::vector<Good>& GetGoods() const { return goods; } // one for each slot
    uint32_t GetOwner() const { return owner; }
    const std::map<uint32_t, Sign>& GetSigns() const { return signs; } // by the keeper's serial

    // The seller. Those that can refuse say why.
    bool AddSellItem(size_t slot, const HeldItem& item, int count);
    void SetPrice(size_t slot, uint32_t price);
    void DropItem(size_t slot);
    void OpenPlayerStore(const std::wstring& title);

    // The buyer.
    void ListPlayerStore(uint32_t serial);
    bool MayBuy(const Good& good);
    void Buy(const Good& good);

    // The player's own open store closes when the server confirms it.
    void ClosePlayerStore();

    Signal<> changed, soldOut;
    Signal<const std::wstring& /*customer*/, const ItemStack&, uint32_t /*what the keeper gets*/> sold;
    Signal<uint32_t> signChanged; // whose sign is new or gone

private:
    void Prepare(const HeldItem& item);
    bool MayChange(size_t slot) const;
    void PlayerStoreOpen(uint32_t serial, uint32_t itemHash, std::wstring title);
    void PlayerStoreList(uint32_t serial, const std::vector<StoreSlot>& slots);
    void PlayerStoreItemSold(uint32_t buyer, const StoreSlot& sold, ItemPosition position);
    void PlayerStoreClose(uint32_t serial);
    void Begin(Role wanted, uint32_t serial, const StoreTerms& allowed);
    void End();

    Role role = None;
    uint32_t owner = 0;
    StoreTerms terms;
    HeldItem storeItem;
    std::vector<Good> goods;
    std::map<uint32_t, Sign> signs;
};

}
