/*
 * Messages for a shop run by a player: others ask for its list, buy from it and hear when it opens
 * or closes. The shop is known by its owner's serial, which the owner's own Close request leaves
 * out.
 */
#pragma once

#include "net/protocol/ItemRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer::PlayerStore {

struct List {
    static constexpr auto TypeName = L"PlayerStore::List";
    uint32_t PlayerSerial = 0;

    void Fields(auto& f) { f(L"PlayerSerial", PlayerSerial); }
};

struct Buy {
    static constexpr auto TypeName = L"PlayerStore::Buy";
    uint32_t PlayerSerial = 0;
    /* Sends the whole slot and not just its place in the list. */
    StoreSlot Item;

    void Fields(auto& f) {
        f(L"PlayerSerial", PlayerSerial);
        f(L"Item", Item);
    }
};

struct Close {
    static constexpr auto TypeName = L"PlayerStore::Close";
    void Fields(auto&) {}
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer::PlayerStore {

struct Open {
    static constexpr auto TypeName = L"PlayerStore::Open";
    uint32_t PlayerSerial = 0, StoreItemHash = 0;
    std::wstring Title;

    void Fields(auto& f) {
        f(L"PlayerSerial", PlayerSerial);
        f(L"StoreItemHash", StoreItemHash);
        f(L"Title", Title);
    }
};

struct Close {
    static constexpr auto TypeName = L"PlayerStore::Close";
    uint32_t PlayerSerial = 0;

    void Fields(auto& f) { f(L"PlayerSerial", PlayerSerial); }
};

struct List {
    static constexpr auto TypeName = L"PlayerStore::List";
    uint32_t PlayerSerial = 0;
    std::vector<StoreSlot> Slots;

    void Fields(auto& f) {
        f(L"PlayerSerial", PlayerSerial);
        f(L"Slots", Slots);
    }
};

struct Buy {
    /* Sold is 0 and so means success, while Gone is 1 and NoRoom is 2. */
    enum Outcome : uint32_t { Sold, Gone, NoRoom };

    static constexpr auto TypeName = L"PlayerStore::Buy";
    uint32_t Result = 0, Buyer = 0;
    StoreSlot Item;
    ItemPosition Position;
    uint32_t CurrentMoney = 0;

    void Fields(auto& f) {
        f(L"Result", Result);
        /* Result is visited first so that a visitor filling the members has set it before this
           test. After Gone or NoRoom nothing more follows, and Buyer, Item, Position and
           CurrentMoney keep their earlier values; read them only when Result is 0. */
        if (Result != 0) return;
        f(L"Buyer", Buyer);
        f(L"Item", Item);
        f(L"Position", Position);
        f(L"CurrentMoney", CurrentMoney);
    }
};

}
