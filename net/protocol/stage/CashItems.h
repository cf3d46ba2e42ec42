#pragma once

#include "net/protocol/ItemRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer {

struct ListCashItems {
    static constexpr int PageSize = 5;

    static constexpr auto TypeName = L"ListCashItems";
    int32_t PageNumber = 0;
    bool IsPresent = false;

    void Fields(auto& f) {
        f(L"PageNumber", PageNumber);
        f(L"IsPresent", IsPresent);
    }
};

struct CashItemMove {
    static constexpr auto TypeName = L"CashItemMove";
    int32_t OrderNumber = 0, ProductNumber = 0, Quantity = 0;

    void Fields(auto& f) {
        f(L"OrderNumber", OrderNumber);
        f(L"ProductNumber", ProductNumber);
        f(L"Quantity", Quantity);
    }
};

namespace CashItemStorage {

struct List {
    static constexpr auto TypeName = L"CashItemStorage::List";
    uint8_t PageIndex = 0;

    void Fields(auto& f) { f(L"PageIndex", PageIndex); }
};

struct Push {
    static constexpr auto TypeName = L"CashItemStorage::Push";
    ItemPosition SourceInventory, TargetStorage;

    void Fields(auto& f) {
        f(L"SourceInventory", SourceInventory);
        f(L"TargetStorage", TargetStorage);
    }
};

struct Pop {
    static constexpr auto TypeName = L"CashItemStorage::Pop";
    ItemPosition SourceStorage, TargetInventory;

    void Fields(auto& f) {
        f(L"SourceStorage", SourceStorage);
        f(L"TargetInventory", TargetInventory);
    }
};

}

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

struct ListCashItems {
    static constexpr auto TypeName = L"ListCashItems";
    int32_t Total = 0;
    std::vector<CashItem> Items;

    void Fields(auto& f) {
        f(L"Total", Total);
        f(L"Items", Items);
    }
};

struct CashItemMove {
    enum Outcome : uint32_t { Collected, BagsFull, NotYours };

    static constexpr auto TypeName = L"CashItemMove";
    uint32_t Result = 0;
    std::vector<ItemSlot> Items;

    void Fields(auto& f) {
        f(L"Result", Result);
        if (Result == 0) f(L"Items", Items);
    }
};

namespace CashItemStorage {

struct List {
    struct ItemUnit {
        static constexpr auto TypeName = L"CashItemStorage::List::ItemUnit";
        uint64_t ItemSerial = 0, Instance = 0;
        uint32_t ItemHash = 0;
        uint8_t StackedCount = 0;

        void Fields(auto& f) {
            f(L"ItemSerial", ItemSerial);
            f(L"Instance", Instance);
            f(L"ItemHash", ItemHash);
            f(L"StackedCount", StackedCount);
        }
    };

    static constexpr auto TypeName = L"CashItemStorage::List";
    uint8_t PageIndex = 0;
    std::vector<std::pair<uint8_t, ItemUnit>> Items;

    void Fields(auto& f) {
        f(L"PageIndex", PageIndex);
        f(L"Items", Items);
    }
};

using ToServer::CashItemStorage::Pop;
using ToServer::CashItemStorage::Push;

}

}
