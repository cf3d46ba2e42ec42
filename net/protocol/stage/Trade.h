/*
 * Describes the messages for bank storage, shops and trades between players, each as a record that
 * names itself in TypeName and passes its members to a visitor through Fields. The ToServer half
 * holds what a client asks for, the FromServer half what the server tells. Where both directions
 * need the same members, the second half takes over the first one's type with a using line, so a
 * change to such a type changes both directions. Where only the names agree, the types are
 * separate and have different members.
 */
#pragma once

#include "net/protocol/ItemRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer {

struct ListBankItem {
    static constexpr auto TypeName = L"ListBankItem";
    void Fields(auto&) {}
};

struct Bank {
    static constexpr auto TypeName = L"Bank";
    ItemPosition invenposition, bankposition;

    void Fields(auto& f) {
        f(L"invenposition", invenposition);
        f(L"bankposition", bankposition);
    }
};

struct StackBank {
    /* toBank tells which of the two places is the source; the inven pair and the bank pair keep
       their roles in both directions. */
    static constexpr auto TypeName = L"StackBank";
    uint16_t invenbag = 0, invenpos = 0, bankbag = 0, bankpos = 0;
    bool toBank = false;
    uint32_t count = 0;

    void Fields(auto& f) {
        f(L"invenbag", invenbag);
        f(L"invenpos", invenpos);
        f(L"bankbag", bankbag);
        f(L"bankpos", bankpos);
        f(L"toBank", toBank);
        f(L"count", count);
    }
};

struct MoveBankItem {
    static constexpr auto TypeName = L"MoveBankItem";
    ItemPosition prevposition, nextposition;

    void Fields(auto& f) {
        f(L"prevposition", prevposition);
        f(L"nextposition", nextposition);
    }
};

/* Takes its members and Fields from StackMove and only sets the name, so a visitor sees
   StackMove's fields under this TypeName. */
struct StackBankItem : StackMove {
    static constexpr auto TypeName = L"StackBankItem";
};

struct DropBankItem {
    static constexpr auto TypeName = L"DropBankItem";
    ItemPosition position;

    void Fields(auto& f) { f(L"position", position); }
};

struct EnterShop {
    static constexpr auto TypeName = L"EnterShop";
    int32_t shopnumber = 0;

    void Fields(auto& f) { f(L"shopnumber", shopnumber); }
};

struct LeaveShop {
    static constexpr auto TypeName = L"LeaveShop";
    void Fields(auto&) {}
};

struct Buy {
    static constexpr auto TypeName = L"Buy";
    uint32_t itemid = 0;
    /* Sixteen bits limit one message to a count of 65535. */
    uint16_t count = 0;

    void Fields(auto& f) {
        f(L"itemid", itemid);
        f(L"count", count);
    }
};

struct Sell {
    static constexpr auto TypeName = L"Sell";
    uint16_t bag = 0, pos = 0;

    void Fields(auto& f) {
        f(L"bag", bag);
        f(L"pos", pos);
    }
};

struct RequestTrade {
    static constexpr auto TypeName = L"RequestTrade";
    uint32_t serial = 0;

    void Fields(auto& f) { f(L"serial", serial); }
};

struct AddTradeItem {
    static constexpr auto TypeName = L"AddTradeItem";
    ItemPosition itemposition;

    void Fields(auto& f) { f(L"itemposition", itemposition); }
};

struct AddTradeMoeny {
    static constexpr auto TypeName = L"AddTradeMoeny";
    uint32_t money = 0;

    void Fields(auto& f) { f(L"money", money); }
};

/* Has no fields, so it doesn't say who is ready; the server's record of the same name adds a
   serial for that. */
struct ReadyToTrade {
    static constexpr auto TypeName = L"ReadyToTrade";
    void Fields(auto&) {}
};

struct CancelTrade {
    static constexpr auto TypeName = L"CancelTrade";
    void Fields(auto&) {}
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

struct ListBankItem {
    static constexpr auto TypeName = L"ListBankItem";
    std::vector<ItemSlot> listbankitem;

    void Fields(auto& f) { f(L"listbankitem", listbankitem); }
};

struct EnterShop {
    static constexpr auto TypeName = L"EnterShop";
    uint32_t playerserial = 0;
    int32_t shopnumber = 0;

    void Fields(auto& f) {
        f(L"playerserial", playerserial);
        f(L"shopnumber", shopnumber);
    }
};

struct LeaveShop {
    static constexpr auto TypeName = L"LeaveShop";
    uint32_t playerserial = 0;
    /* Neither has an initial value here, so what they start with depends on Math::Vector3. */
    Math::Vector3 position, direction;

    void Fields(auto& f) {
        f(L"playerserial", playerserial);
        f(L"position", position);
        f(L"direction", direction);
    }
};

/* Has the two fields of the request and, with bag and pos, a place as well. */
struct Buy {
    static constexpr auto TypeName = L"Buy";
    uint32_t itemid = 0;
    uint16_t count = 0, bag = 0, pos = 0;

    void Fields(auto& f) {
        f(L"itemid", itemid);
        f(L"count", count);
        f(L"bag", bag);
        f(L"pos", pos);
    }
};

using ToServer::RequestTrade;
using ToServer::Sell;

/* The client names the item only by its position. This record describes it by id, count and
   Instance instead, so that it can be understood without looking into the other player's bags. */
struct AddTradeItem {
    static constexpr auto TypeName = L"AddTradeItem";
    uint32_t serial = 0, itemid = 0;
    uint16_t count = 0;
    int64_t Instance = 0;

    void Fields(auto& f) {
        f(L"serial", serial);
        f(L"itemid", itemid);
        f(L"count", count);
        f(L"Instance", Instance);
    }
};

struct AddTradeMoeny {
    static constexpr auto TypeName = L"AddTradeMoeny";
    uint32_t serial = 0, money = 0;

    void Fields(auto& f) {
        f(L"serial", serial);
        f(L"money", money);
    }
};

struct ReadyToTrade {
    static constexpr auto TypeName = L"ReadyToTrade";
    uint32_t serial = 0;

    void Fields(auto& f) { f(L"serial", serial); }
};

struct Trade {
    /* Result carries these numbers, from 0 for CalledOff to 5 for NoRoom, so a new outcome belongs
       at the end. As Result starts at 0, a record that nobody fills in reports CalledOff. */
    enum Outcome : uint32_t { CalledOff, Done, NoSuchPlayer, OtherIsBusy, PlayerIsBusy, NoRoom };

    static constexpr auto TypeName = L"Trade";
    uint32_t Result = 0;

    void Fields(auto& f) { f(L"Result", Result); }
};

using ToServer::Bank;
using ToServer::DropBankItem;
using ToServer::MoveBankItem;
using ToServer::StackBank;
using ToServer::StackBankItem;

}
