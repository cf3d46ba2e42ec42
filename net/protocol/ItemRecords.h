#pragma once

#include "base/DateTime.h"

#include <algorithm>

namespace Kesk::Vorxen {

// The inventory's bag 0 is the equipment, and its others begin with 1; those of the bank begin with 0.
constexpr uint8_t WornPlaces = 24, BagCount = 5, BagSize = 15, BankBagSize = 20;
constexpr uint8_t StoragePages = 10, StoragePageSize = 7; // of the cash storage, where a page is a bag

// What each place of the equipment takes, as Constants::EquipParts; costumes are the second half.
constexpr int PartOfPosition[WornPlaces] = {
    2, 3, 4, 5, 1, 0, 6, 8, 8, 7, 9, 9, 12, 13, 14, 15, 11, 10, 16, 17, 18, 19, 20, 21};

struct ItemPosition {
    static constexpr auto TypeName = L"ItemPosition";
    uint8_t Bag = 0, Position = 0;

    auto operator<=>(const ItemPosition&) const = default;

    void Fields(auto& f) {
        f(L"Bag", Bag);
        f(L"Position", Position);
    }
};

// Some messages carry wider numbers; too large ones become 255, which is no place.
constexpr ItemPosition MakePosition(uint32_t bag, uint32_t place) {
    return {uint8_t(std::min(bag, 255u)), uint8_t(std::min(place, 255u))};
}

struct Item {
    static constexpr auto TypeName = L"Item";
    uint32_t Id = 0;
    int64_t Instance = 0;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"Instance", Instance);
    }
};

struct ItemSlot {
    static constexpr auto TypeName = L"ItemSlot";
    uint32_t Id = 0;
    ItemPosition Position;
    uint8_t Stacked = 1;
    int64_t Instance = 0;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"Position", Position);
        f(L"Stacked", Stacked);
        f(L"Instance", Instance);
    }
};

// Some items of one slot.
struct ItemPack {
    static constexpr auto TypeName = L"ItemPack";
    ItemPosition Position;
    uint8_t Count = 0;

    void Fields(auto& f) {
        f(L"Position", Position);
        f(L"Count", Count);
    }
};

// Puts some items of one slot on those of another.
struct StackMove {
    uint16_t sbag = 0, spos = 0, tbag = 0, tpos = 0;
    uint32_t count = 0;

    void Fields(auto& f) {
        f(L"sbag", sbag);
        f(L"spos", spos);
        f(L"tbag", tbag);
        f(L"tpos", tpos);
        f(L"count", count);
    }
};

// One offer of a player's store.
struct StoreSlot {
    static constexpr auto TypeName = L"StoreSlot";
    uint32_t ItemHash = 0;
    uint8_t StackedCount = 0;
    int64_t Instance = 0;
    uint32_t SellPrice = 0;

    void Fields(auto& f) {
        f(L"ItemHash", ItemHash);
        f(L"StackedCount", StackedCount);
        f(L"Instance", Instance);
        f(L"SellPrice", SellPrice);
    }
};

struct ItemPackage {
    static constexpr auto TypeName = L"ItemPackage";
    uint32_t ItemHash = 0;
    uint16_t Count = 0, ExpireDay = 0;
    std::string Description;
    uint16_t Attr1 = 0, Attr2 = 0;

    void Fields(auto& f) {
        f(L"ItemHash", ItemHash);
        f(L"Count", Count);
        f(L"ExpireDay", ExpireDay);
        f(L"Description", Description);
        f(L"Attr1", Attr1);
        f(L"Attr2", Attr2);
    }
};

// One purchase or present of the cash shop.
struct CashItem {
    static constexpr auto TypeName = L"CashItem";
    int32_t OrderNumber = 0, ProductNumber = 0, Quantity = 0;
    uint32_t RepresentativeItemHash = 0;
    std::string Name;
    std::vector<ItemPackage> Packages;

    void Fields(auto& f) {
        f(L"OrderNumber", OrderNumber);
        f(L"ProductNumber", ProductNumber);
        f(L"Quantity", Quantity);
        f(L"RepresentativeItemHash", RepresentativeItemHash);
        f(L"Name", Name);
        f(L"Packages", Packages);
    }
};

struct BagState {
    static constexpr auto TypeName = L"BagState";
    int32_t BagNumber = 0;
    DateTime ExpireDate;

    void Fields(auto& f) {
        f(L"BagNumber", BagNumber);
        f(L"ExpireDate", ExpireDate);
    }
};

}
