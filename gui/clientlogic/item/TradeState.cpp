/*
 * Keeps both offers of a trade between two players in step with the server. The Request methods
 * only send; the server's messages fill own and other, and StartTrade and CompleteTrade switch
 * doing.trading. Every change of an offer goes through ChangeOffer, which takes back both
 * agreements and counts the partner's changes in otherChanges. That count tells whether the player
 * agreed to what he last saw. A place in the inventory moves from asked to offered when the server
 * confirms it, and stays marked there until the trade ends or a new item takes the place.
 */
#include "gui/clientlogic/item/TradeState.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "net/protocol/stage/Trade.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;

TradeState::TradeState(StageState& stage) : Feature(stage) {
    Receive<FromServer::RequestTrade>([this](const auto& message) { StartTrade(message.serial); });
    Receive<FromServer::AddTradeItem>([this](const auto& message) {
        AddTradeItem(message.serial, MakeStack(message.itemid, message.count, message.Instance));
    });
    Receive<FromServer::AddTradeMoeny>([this](const auto& message) {
        Offer& offer = ChangeOffer(message.serial);
        // A partner may send an unchanged sum just to take back an agreement, as Agreed does. That
        // isn't news, though ChangeOffer has already reset both sides.
        if (&offer == &other && offer.money != message.money) news = Money;
        offer.money = message.money;
        changed();
    });
    Receive<FromServer::ReadyToTrade>([this](const auto& message) { Agreed(message.serial); });
    Receive<FromServer::Trade>([this](const auto& message) { CompleteTrade(message.Result); });
    // What the partner gives may come before the trade's end, into a place that the trade frees.
    Hear(state.inventory.acquired, [this](const HeldItem& item) {
        auto given = std::ranges::find(offered, item.position, &HeldItem::position);
        if (given == offered.end()) return;
        // If 3 were offered and the place now holds 5 of the same, the player may just have picked
        // up 2. Until both have agreed, the place therefore stays offered.
        const bool isPickedUp = item.stack.IsSameItem(given->stack) && item.stack.count > given->stack.count;
        if (isPickedUp && !(own.ready && other.ready)) return;
        // CompleteTrade takes nothing from a place that is no longer in the list, so the new item
        // stays. The erase invalidates given, hence item.position below.
        offered.erase(given);
        state.inventory.SetTradeState(item.position, false);
    });
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (!state.doing.trading || object.serial != partnerSerial || !object.AsPlayer()) return;
        partnerName = object.AsPlayer()->name; // the partner's CreatePlayer came late
        changed();
    });
    Hear(state.objects.removed, [this](const ObjectData& object) {
        // No result needs to come from the server for this: 0 selects the first failure text.
        if (state.doing.trading && object.serial == partnerSerial) CompleteTrade(0);
    });
}

void TradeState::Clear() {
    // Neither doing.trading nor the partner's name and serial change here. otherChanges counts on,
    // as it is only compared for equality.
    own = other = {};
    offered.clear();
    offerFrom = 0;
    asked.clear();
    news.reset();
    look = {};
}

void TradeState::Update(float seconds) {
    if (!look.IsRunning()) return;
    look.Update(seconds);
    // The end of the delay makes MayAgree true without any message, so the listeners must be told
    // here, once.
    if (!look.IsRunning()) changed();
}

void TradeState::RequestTrade(uint32_t serial) {
    if (state.doing.openingBox) state.notices.Box(L"Stage_TradeItem_Impossible");
    else if (state.store.IsOwn()) state.notices.Box(L"Store_TradeItem_Impossible");
    else if (state.objects.FindPlayer(serial) && !state.doing.voting)
        WhenFree([=, this] {
            // The partner's own request may have started a trade during the wait.
            if (!state.doing.trading) state.link.Request(ToServer::RequestTrade{serial});
        });
}

void TradeState::StartTrade(uint32_t serial) {
    bool busy = state.mission.ended && !state.mission.campfire; // the result is shown
    // Listeners get busy by reference and can set it; they are called even if it is true already.
    starting(busy);
    if (busy || state.doing.openingBox || state.doing.shopping || state.store.IsOwn())
        return state.link.Send(ToServer::CancelTrade{});
    state.link.Answered();
    // A repeated start with the same partner must not wipe the offers made so far.
    if (state.doing.trading && serial == partnerSerial) return;
    state.store.ClosePlayerStore();
    if (state.doing.trading || offerFrom != serial) Clear(); // else this partner's offer came first, and stays
    const PlayerData* partner = state.objects.FindPlayer(serial);
    if (!partner) Log(Level::Trace, L"GUI:Error can not found player :%d", serial);
    partnerSerial = serial;
    // An unknown partner doesn't stop the trade: the name stays empty until objects.added brings
    // it.
    partnerName = partner ? partner->name : L"";
    state.doing.trading = true;
    changed();
}

void TradeState::RequestAddTradeItem(const HeldItem& item) {
    // Starts over once the link is free, so that all checks below see the state of that moment.
    if (state.link.IsWaiting()) return WhenFree([=, this] { RequestAddTradeItem(item); });
    if (!state.doing.trading || !state.inventory.IsStillThere(item) || offered.size() >= MaxItems) return;
    if (!item.position.Bag) return state.notices.Box(L"Stage_Error_WornItem");
    const ItemInfo& info = *item.stack.info;
    if (std::ranges::count(offered, item.position, &HeldItem::position))
        state.notices.Box(L"Stage_AddTradeItem_Failed_AddSameItem");
    else if (!info.Attributes[ItemInfo::Attribute::TRADE]) state.notices.Box(L"Trade_AddItem_ImpossibleTradeItem");
    else if (GetBelonging(info, item.stack.instance) == Belonging::Bound)
        state.notices.Box(L"Trade_AddItem_BelongItem");
    else if (state.inventory.IsAvailable(item.position)) {
        // A request that was never confirmed leaves its place in asked; erasing it first keeps
        // each place there once.
        std::erase(asked, item.position);
        asked.push_back(item.position);
        state.link.Request(ToServer::AddTradeItem{item.position});
    }
}

void TradeState::RequestTradeMoney(uint32_t money) {
    WhenFree([=, this] {
        // Limited by the money at the time of sending: 500 typed with 300 left offers 300.
        if (state.doing.trading) state.link.Request(ToServer::AddTradeMoeny{std::min(money, state.player.money)});
    });
}

bool TradeState::MayAgree() const { return state.doing.trading && !own.ready && !look.IsRunning(); }

void TradeState::RequestReadyToTrade() {
    if (!MayAgree()) return;
    WhenFree([this, seen = otherChanges] {
        // The agreement holds for the offer seen at the click. If the partner changed it during
        // the wait, the click lapses.
        if (!MayAgree() || seen != otherChanges) return;
        agreedTo = seen;
        state.link.Request(ToServer::ReadyToTrade{});
    });
}

// If the partner's offer changed while the player's agreement was on its way, he hasn't seen it: sending his own sum
// again takes the agreement back.
void TradeState::Agreed(uint32_t serial) {
    bool isOwn = serial == state.player.serial;
    if (isOwn) state.link.Answered();
    if (!state.doing.trading) return;
    (isOwn ? own : other).ready = true;
    if (isOwn) {
        // If the player agreed at change 4 and the count is now 5, his own sum goes out again; its
        // echo reaches ChangeOffer, which clears both agreements.
        if (agreedTo == otherChanges) news.reset();
        else state.link.Request(ToServer::AddTradeMoeny{own.money});
    }
    changed();
}

void TradeState::Cancel() {
    WhenFree([this] {
        if (state.doing.trading) state.link.Request(ToServer::CancelTrade{});
    });
}

// Any change of an offer cancels both agreements.
TradeState::Offer& TradeState::ChangeOffer(uint32_t serial) {
    own.ready = other.ready = false;
    if (serial != state.player.serial) {
        // StartTrade compares this with the new partner, to keep an offer that arrived before the
        // trade began.
        offerFrom = serial;
        ++otherChanges;
        // Starts the second in which MayAgree refuses.
        look = {0, 1};
        return other;
    }
    state.link.Answered();
    return own;
}

void TradeState::AddTradeItem(uint32_t serial, const ItemStack& stack) {
    Offer& offer = ChangeOffer(serial);
    // ChangeOffer has already taken back the agreements, so the listeners must hear of it even
    // without an item to show.
    if (!stack) { // the data lack it
        changed();
        return;
    }
    offer.items.push_back(stack);
    // The index of the new item: 2 for the third. Money equals MaxItems, so it can't be mistaken
    // for one of the items 0 to 9.
    if (&offer == &other) news = offer.items.size() - 1;
    // The server tells the item but not its place, so the first requested place with the same item
    // and count is taken as the one meant.
    auto place = std::ranges::find_if(asked, [&](ItemPosition position) {
        const ItemStack& held = state.inventory.At(position);
        return held.IsSameItem(stack) && held.count == stack.count;
    });
    if (&offer == &own && place != asked.end()) {
        offered.push_back({*place, stack});
        asked.erase(place);
        // The erase above has invalidated place, so the position is read from the new entry.
        state.inventory.SetTradeState(offered.back().position, true);
    }
    changed();
}

// Whether all that lies in an offered place came from the partner before the trade's end was told.
bool TradeState::IsReceived(const ItemStack& stack) const {
    int received = 0;
    for (const ItemStack& item : other.items)
        if (item.IsSameItem(stack)) received += item.count;
    // With a maximum of 50, gifts of 30 and 40 make a full stack of 50, not 70. With no such gift
    // the answer is false.
    return received && stack.count == std::min(received, stack.info->MaxCnt);
}

// What the partner gave comes by AcquireItem.
void TradeState::CompleteTrade(uint32_t result) {
    constexpr const wchar_t* failures[] = {L"Stage_Trade_Failed", nullptr, L"Trade_Complete_Error_InvalidTarget",
        L"Trade_Complete_Error_TargetOnTrade", L"Trade_Complete_Error_UserOnTrade",
        L"Trade_Complete_Error_NotEnoughSlot"};
    state.link.Answered();
    if (!std::exchange(state.doing.trading, false) && !state.doing.shopping)
        Log(Level::Info, L"GUI:Warring, is not trade mode");
    // The marks are lifted whatever the result, or the items would stay locked after a failed
    // trade.
    for (const auto& [position, stack] : offered) {
        state.inventory.SetTradeState(position, false);
        const ItemStack& now = state.inventory.At(position);
        // Of 3 offered and 5 now there, 3 are taken and the 2 picked up remain. If the partner
        // gave those 5, the place was already emptied and refilled, and nothing is taken.
        if (result == FromServer::Trade::Done && !(now.count > stack.count && IsReceived(now)))
            state.inventory.Take(position, stack.count); // what was picked up since then stays
    }
    if (result == FromServer::Trade::Done) {
        // Signed, as the balance may be negative: 200 received for 500 given is -300.
        state.player.ChangeMoney(int64_t(other.money) - own.money);
        // Passed by reference, so this must come before Clear empties both offers.
        done(own, other);
    } else if (state.doing.shopping) Log(Level::Warning, L"in shop to complete trade message");
    else if (result < std::size(failures)) state.notices.Box(failures[result]);
    Clear();
    changed();
}

}
