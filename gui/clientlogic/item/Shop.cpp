/*
 * Runs the player's visit to a shop: requests go to the server, and money and inventory change
 * when its answer arrives. RequestEnterShop and CallRemoteShop leave a fee in requestedAtFee,
 * which EnterShop takes out again as proof that the visit was asked for. While type is a
 * merchant's, SendBuyItem and RequestSell may send, and the Buy and Sell handlers book the result.
 * LeaveShop ends the visit. Most checks sit inside the WhenFree callbacks, because the state can
 * change while an earlier request is unanswered.
 */
#include "gui/clientlogic/item/Shop.h"

#include "base/CrashDump.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/EarlyMessages.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Trade.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;
using namespace Constants;

Shop::Shop(StageState& stage) : Feature(stage), enchant(stage) {
    Receive<FromServer::EnterShop>(
        [this](const auto& message) { EnterShop(message.playerserial, message.shopnumber); });
    Receive<FromServer::LeaveShop>([this](const auto& message) { LeaveShop(message.playerserial); });
    Receive<FromServer::Buy>([this](const auto& message) {
        // The wait ends before the item is looked up, so that an item missing from the data can't
        // block later requests.
        state.link.Answered();
        ItemStack bought = MakeStack(message.itemid, message.count, 0);
        if (!bought)
            return Log(
                Level::Trace, L"GUI:Error Buy Not Found ItemInfo,아이템 정보를 찾을수 없습니다. %d", message.itemid);
        // Widened before the minus, so that an unsigned price can't wrap: 3 pieces at 500 give
        // -1500.
        state.player.ChangeMoney(-int64_t(bought.info->Price) * bought.count);
        state.inventory.ItemAdded(MakePosition(message.bag, message.pos), bought);
    });
    Receive<FromServer::Sell>([this](const auto& message) {
        state.link.Answered();
        const ItemPosition position = MakePosition(message.bag, message.pos);
        // The message names just the place, so the stack taken out of it tells what was sold and
        // how many.
        const ItemStack sold = state.inventory.TakeOut(position);
        if (!sold)
            return Log(Level::Trace,
                L"GUI: Error Inventory Slot can not found,인벤토리 슬롯을 찾지 못하였습니다 sell bag:%d,pos:%d",
                message.bag, message.pos);
        state.player.ChangeMoney(int64_t(sold.info->SellPrice) * sold.count);
        state.inventory.SetTradeState(position, false);
        state.notices.sound(L"PlayerStoreBuy");
    });
    state.early.Follows<FromServer::LeaveShop>([this](const auto& m) {
        // Holds once the player is known and marked as shopping, which EnterShop does through
        // SetShopping.
        const PlayerData* player = state.objects.FindPlayer(m.playerserial);
        return player && player->shopping;
    });
}

void Shop::BeginStage() {
    // A request left over from the last stage would let an unasked EnterShop pass and book its old
    // fee.
    type = NoShop;
    requestedAtFee.reset();
    enchant.SetMode(EnchantSystem::None);
}

// Relies on the order of ShopType: a type added between these two becomes a merchant, and needs a
// case in GetListOf to have goods.
bool Shop::IsMerchant() const { return (type >= WeaponShop && type <= AccessoryShop) || type == RemoteShop; }

static std::optional<int> GetListOf(int shopType, const ItemInfo& item) {
    switch (shopType) {
    case WeaponShop:
    // Both shops fill the lists by body part; what isn't worn from weapon to foot goes to the
    // accessories.
    case ArmorShop: return item.EquipParts >= Weapon && item.EquipParts <= Foot ? item.EquipParts : Shop::Accessories;
    case ComponentShop: return Shop::Components;
    case AccessoryShop: return Shop::Accessories;
    case RemoteShop: return Shop::Remote;
    default: return {};
    }
}

std::vector<const ItemInfo*> Shop::GetGoods(int list) {
    // Sorted once, at the first call. If loading throws, the lists keep what they had got by then,
    // and no later call tries again.
    static const auto lists = [] {
        std::map<int, std::vector<uint32_t>> goods; // as hashes: the records may be read anew for each stage
        try {
            for (const auto& [key, shop] : MirvoBase::LoadShopItems())
                for (uint32_t hash : shop.Items)
                    if (const ItemInfo* item = GetItemInfo(hash))
                        if (auto number = GetListOf(shop.Type, *item)) goods[*number].push_back(hash);
        } catch (const Exception& error) { Log(Level::Data, L"a shop has no goods: %s", error.What()); }
        return goods;
    }();
    std::vector<const ItemInfo*> goods;
    for (uint32_t hash : FindOrEmpty(lists, list)) goods.push_back(GetItemInfo(hash));
    return goods;
}

void Shop::RequestEnterShop(int shopNumber) {
    if (state.store.IsOwn()) return state.notices.Box(L"Store_EnterShop_Error_OpenPlayerStore");
    // Only a store that the player looks into can be open here, since his own was refused above.
    state.store.ClosePlayerStore();
    if (state.doing.trading) state.notices.ServerMessage(SystemChatText(L"EnterShop_Error_NowTrade"));
    else
        WhenFree([=, this] {
            // Asked again, as a trade or another visit may have begun during the wait.
            if (state.doing.shopping || state.doing.trading) return;
            // A fee of 0 still counts as a request; only an empty optional means that none was
            // made.
            requestedAtFee = 0;
            state.link.Request(ToServer::EnterShop{shopNumber});
        });
}

void Shop::RequestLeaveShop() {
    WhenFree([this] {
        if (state.doing.shopping) state.link.Request(ToServer::LeaveShop{});
    });
}

// The fee is booked when the shop opens: a refusal costs nothing.
void Shop::CallRemoteShop(const HeldItem& item) {
    uint32_t fee = GetItemPropertyNumber(*item.stack.info, L"Fee");
    if (state.player.money < fee) state.notices.Box(L"UseItem_HaveNotMoney_Impossible");
    else if (state.inventory.MayUse(item)) {
        requestedAtFee = fee;
        state.link.Request(ToServer::UseItemEx{item.position, {}});
    }
}

void Shop::EnterShop(uint32_t serial, int shopNumber) {
    const bool isOwn = serial == state.player.serial;
    // Both ways in set requestedAtFee before they send, so an empty one means that the player
    // never asked.
    if (isOwn && !requestedAtFee) {
        Log(Level::Error, L"EnterShop without a request: %d", shopNumber);
        CrashDump::WriteMiniDump(L"EnterShop 오류. error.dmp");
        state.link.Send(ToServer::LeaveShop{}); // else the player couldn't walk or fight
    } else if (isOwn) {
        state.link.Answered();
        // The exchange empties the request, so one request admits the player once and its fee is
        // booked once.
        state.player.ChangeMoney(-int64_t(*std::exchange(requestedAtFee, {})));
        if (state.doing.trading) state.link.Send(ToServer::CancelTrade{});
        // Set before the cancelled trade's result arrives: TradeState::CompleteTrade then logs a
        // failure instead of showing a box. RequestLeaveShop below needs it too.
        state.doing.shopping = true;
        type = shopNumber >= Constants::Bank && shopNumber <= RemoteShop ? ShopType(shopNumber) : NoShop;
        visitChanged();
        if (type == NoShop) RequestLeaveShop(); // there is no window by which to leave it
    }
    // Done for every player, so that the others' visits are known as well.
    state.objects.SetShopping(serial, true);
}

void Shop::LeaveShop(uint32_t serial) {
    if (serial == state.player.serial) {
        state.link.Answered();
        state.doing.shopping = false;
        type = NoShop;
        enchant.SetMode(EnchantSystem::None);
        visitChanged();
    }
    state.objects.SetShopping(serial, false);
}

void Shop::SendBuyItem(const ItemInfo& item, uint16_t count) {
    // The item is captured by reference and may be used after this call returns, so it must be a
    // lasting record, not a temporary.
    WhenFree([this, &item, count] { // each click buys one more
        if (!IsMerchant()) return;
        // Multiplied in 64 bits: 2 pieces at 3,000,000,000 would wrap to 1,705,032,704 in 32 bits
        // and seem affordable.
        if (state.player.money < uint64_t(item.Price) * count) {
            Log(Level::Trace, L"GUI: 돈이 모잘라서 아이템을 살수 없습니다.");
            state.notices.Box(L"NotEnoughMoney");
        } else if (!state.inventory.HasRoomFor({&item, count})) state.notices.Box(L"InventoryFull");
        else state.link.Request(ToServer::Buy{item.Id.hash, count});
    });
}

bool Shop::MaySell(const HeldItem& item) {
    // Refused without a notice: the shop or the item is gone, so there is nothing left to explain.
    // Bag 0 below stands for worn items.
    if (!IsMerchant() || !state.inventory.IsStillThere(item)) return false;
    if (!item.position.Bag) state.notices.Box(L"Stage_Error_WornItem");
    else if (IsCashItem(*item.stack.info)) state.notices.Box(L"Shop_CashItemSellFromShop_Ignore");
    else return state.inventory.IsAvailable(item.position);
    return false;
}

void Shop::RequestSell(const HeldItem& item) {
    WhenFree([=, this] {
        // Checked when the request is about to leave, since the item may have moved or the visit
        // ended during the wait.
        if (MaySell(item)) state.link.Request(ToServer::Sell{item.position.Bag, item.position.Position});
    });
}

}
