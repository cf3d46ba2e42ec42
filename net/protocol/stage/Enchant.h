/*
 * Requests to work on an item in a bag, and the server's replies. A request points at the item by
 * position and, for some operations, adds lists of further items to use. Request and reply share
 * one TypeName, so the name alone does not give the direction; the namespace does.
 */
#pragma once

#include "net/protocol/ItemRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer {

struct Identify {
    static constexpr auto TypeName = L"Identify";
    // Lower case here, both as member and as label, unlike Position in the other requests. A
    // visitor that matches by label needs exactly this spelling.
    ItemPosition position;

    void Fields(auto& f) { f(L"position", position); }
};

struct Reinforce {
    static constexpr auto TypeName = L"Reinforce";
    ItemPosition Position;
    std::vector<ItemPack> Stones, Catalysts;

    void Fields(auto& f) {
        f(L"Position", Position);
        f(L"Stones", Stones);
        f(L"Catalysts", Catalysts);
    }
};

struct LightReinforce {
    static constexpr auto TypeName = L"LightReinforce";
    ItemPosition Position;
    std::vector<ItemPack> Jewels, Catalysts;

    void Fields(auto& f) {
        f(L"Position", Position);
        f(L"Jewels", Jewels);
        f(L"Catalysts", Catalysts);
    }
};

struct AttachMagic {
    static constexpr auto TypeName = L"AttachMagic";
    ItemPosition Position;
    std::vector<ItemPack> Scrolls, Components;

    void Fields(auto& f) {
        f(L"Position", Position);
        f(L"Scrolls", Scrolls);
        f(L"Components", Components);
    }
};

struct Extract {
    static constexpr auto TypeName = L"Extract";
    ItemPosition Position;

    void Fields(auto& f) { f(L"Position", Position); }
};

struct Alchemy {
    static constexpr auto TypeName = L"Alchemy";
    ItemPosition Position;
    std::vector<ItemPack> Components;

    void Fields(auto& f) {
        f(L"Position", Position);
        f(L"Components", Components);
    }
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

// The item after the operation.
struct ChangedItem {
    ItemPosition Position;
    uint32_t ItemHash = 0;
    int64_t Instance = 0;

    void Fields(auto& f) {
        f(L"Position", Position);
        f(L"ItemHash", ItemHash);
        f(L"Instance", Instance);
    }
};

// Inherits the members and Fields of ChangedItem and adds only the TypeName, as do the next three
// replies. A field added to the base therefore changes all four messages.
struct Identify : ChangedItem {
    static constexpr auto TypeName = L"Identify";
};

struct Reinforce : ChangedItem {
    static constexpr auto TypeName = L"Reinforce";
};

struct LightReinforce : ChangedItem {
    static constexpr auto TypeName = L"LightReinforce";
};

struct AttachMagic : ChangedItem {
    static constexpr auto TypeName = L"AttachMagic";
};

// Not a ChangedItem: it carries a Count in place of an Instance. The count is a byte, so it ends
// at 255.
struct Extract {
    static constexpr auto TypeName = L"Extract";
    ItemPosition Position;
    uint32_t ItemHash = 0;
    uint8_t Count = 0;

    void Fields(auto& f) {
        f(L"Position", Position);
        f(L"ItemHash", ItemHash);
        f(L"Count", Count);
    }
};

// Gives a list of resulting slots instead of one changed item, so there is no single Position to
// read.
struct Alchemy {
    static constexpr auto TypeName = L"Alchemy";
    std::vector<ItemSlot> Products;

    void Fields(auto& f) { f(L"Products", Products); }
};

}
