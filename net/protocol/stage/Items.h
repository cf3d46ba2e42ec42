/*
 * Messages that list, move, stack, use, drop and gain items. Requests name an item by where it
 * lies, as a bag and a position or as an ItemPosition, and the server's messages report the
 * outcome or tell what another player did. Several names occur in both directions with different
 * members, so the namespace decides which layout applies.
 */
#pragma once

#include "net/protocol/ItemRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer {

struct ListItem {
    static constexpr auto TypeName = L"ListItem";
    void Fields(auto&) {}
};

struct MoveItem {
    static constexpr auto TypeName = L"MoveItem";
    // One byte each, so bags and positions reach 255 at most. The server's MoveItem and both
    // members of the same name in StackItem below use 16 bits, so a change of width here alters
    // only this request.
    uint8_t pbag = 0, ppos = 0, nbag = 0, npos = 0;

    void Fields(auto& f) {
        f(L"pbag", pbag);
        f(L"ppos", ppos);
        f(L"nbag", nbag);
        f(L"npos", npos);
    }
};

struct StackItem {
    static constexpr auto TypeName = L"StackItem";
    uint16_t pbag = 0, ppos = 0, nbag = 0, npos = 0;
    uint32_t count = 0;

    void Fields(auto& f) {
        f(L"pbag", pbag);
        f(L"ppos", ppos);
        f(L"nbag", nbag);
        f(L"npos", npos);
        f(L"count", count);
    }
};

struct Use {
    static constexpr auto TypeName = L"Use";
    // The label passed to the visitor has the same spelling as the member. Anything that matches
    // by label depends on it, so the two cannot be respelled on one side only.
    ItemPosition itemposotion;

    void Fields(auto& f) { f(L"itemposotion", itemposotion); }
};

struct UseItemEx {
    static constexpr auto TypeName = L"UseItemEx";
    ItemPosition Position;
    // Free text values whose number is not fixed by this type; the list may be empty.
    std::vector<std::wstring> Parameters;

    void Fields(auto& f) {
        f(L"Position", Position);
        f(L"Parameters", Parameters);
    }
};

struct DropItem {
    static constexpr auto TypeName = L"DropItem";
    ItemPosition position;
    uint32_t count = 0;

    void Fields(auto& f) {
        f(L"position", position);
        f(L"count", count);
    }
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

struct ListItem {
    static constexpr auto TypeName = L"ListItem";
    std::vector<ItemSlot> listitem;

    void Fields(auto& f) { f(L"listitem", listitem); }
};

struct BagStates {
    static constexpr auto TypeName = L"BagStates";
    // Two separate lists, one for the bags carried and one for the bank. ChangeBagState updates a
    // single entry of either.
    std::vector<BagState> Bags, BankBags;

    void Fields(auto& f) {
        f(L"Bags", Bags);
        f(L"BankBags", BankBags);
    }
};

struct ChangeBagState {
    static constexpr auto TypeName = L"ChangeBagState";
    // Tells which list of BagStates the Bag belongs to: false for Bags, true for BankBags.
    bool IsBank = false;
    BagState Bag;

    void Fields(auto& f) {
        f(L"IsBank", IsBank);
        f(L"Bag", Bag);
    }
};

struct CreateItem {
    static constexpr auto TypeName = L"CreateItem";
    // Despite its name, itemname is a number and not text, while owner below is a string.
    uint32_t objectserial = 0, itemname = 0;
    Math::Vector3 position, direction;
    std::wstring owner;

    void Fields(auto& f) {
        f(L"objectserial", objectserial);
        f(L"itemname", itemname);
        f(L"position", position);
        f(L"direction", direction);
        f(L"owner", owner);
    }
};

// Which player did something with which item.
struct PlayerItem {
    uint32_t playerserial = 0, itemid = 0;

    void Fields(auto& f) {
        f(L"playerserial", playerserial);
        f(L"itemid", itemid);
    }
};

// Gets its members and Fields from PlayerItem, which has no TypeName and so is no message by
// itself. AcquirePvPItem and UsePvPItem share the same base, so a change there reaches all three.
struct UseItem : PlayerItem {
    static constexpr auto TypeName = L"UseItem";
};

// Needs a Position and an Instance as well, so it lists its own members instead of using
// PlayerItem.
struct EquipItem {
    static constexpr auto TypeName = L"EquipItem";
    uint32_t PlayerSerial = 0, ItemHash = 0;
    uint16_t Position = 0;
    int64_t Instance = 0;

    void Fields(auto& f) {
        f(L"PlayerSerial", PlayerSerial);
        f(L"ItemHash", ItemHash);
        f(L"Position", Position);
        f(L"Instance", Instance);
    }
};

struct MoveItem {
    static constexpr auto TypeName = L"MoveItem";
    uint16_t pbag = 0, ppos = 0, nbag = 0, npos = 0;

    void Fields(auto& f) {
        f(L"pbag", pbag);
        f(L"ppos", ppos);
        f(L"nbag", nbag);
        f(L"npos", npos);
    }
};

// Fields comes from StackMove, so the layout of this message changes with that record.
struct StackItem : StackMove {
    static constexpr auto TypeName = L"StackItem";
};

struct DropItem {
    static constexpr auto TypeName = L"DropItem";
    uint16_t bag = 0, pos = 0;
    // Both counts are bytes, so a value stored here must not exceed 255. AcquireItem below holds
    // its StackedCount in 16 bits.
    uint8_t DroppedCount = 0, StackedCount = 0;

    void Fields(auto& f) {
        f(L"bag", bag);
        f(L"pos", pos);
        f(L"DroppedCount", DroppedCount);
        f(L"StackedCount", StackedCount);
    }
};

struct AcquireItem {
    static constexpr auto TypeName = L"AcquireItem";
    uint32_t itemid = 0;
    uint16_t bag = 0, pos = 0, StackedCount = 0;
    int64_t Instance = 0;

    void Fields(auto& f) {
        f(L"itemid", itemid);
        f(L"bag", bag);
        f(L"pos", pos);
        f(L"StackedCount", StackedCount);
        f(L"Instance", Instance);
    }
};

struct AcquirePvPItem : PlayerItem {
    static constexpr auto TypeName = L"AcquirePvPItem";
};

struct UsePvPItem : PlayerItem {
    static constexpr auto TypeName = L"UsePvPItem";
};

// Names only the player, so the receiver must already know which item that player was holding.
struct DropPvPItem {
    static constexpr auto TypeName = L"DropPvPItem";
    uint32_t playerserial = 0;

    void Fields(auto& f) { f(L"playerserial", playerserial); }
};

}
