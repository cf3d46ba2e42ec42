#include "gui/clientlogic/item/PlayerStore.h"

#include "gui/clientlogic/EarlyMessages.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/PlayerStore.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;

StoreTerms::StoreTerms(const ItemInfo* item) {
    if (!item || GetItemPropertyText(*item, L"Type") != L"PlayerStore") return;
    auto number = [&](const wchar_t* key) { return StringUtil::ToFloat(GetItemPropertyText(*item, key)); };
    TitleLength = uint16_t(GetItemPropertyNumber(*item, L"TitleLength"));
    SlotCount = uint16_t(GetItemPropertyNumber(*item, L"SlotCount"));
    EffectiveRange = number(L"EffectiveRange");
    DiscountRate = number(L"DiscountRate");
    CommissionRate = number(L"CommissionRate");
}

PlayerStore::PlayerStore(StageState& stage) : Feature(stage) {
    namespace Store = FromServer::PlayerStore;
    Hear(state.inventory.uses[L"PlayerStore"], [this](const HeldItem& item) { Prepare(item); });
    Hear(state.objects.removed, [this](const ObjectData& object) { PlayerStoreClose(object.serial); });
    Receive<Store::Open>(
        [this](const auto& message) { PlayerStoreOpen(message.PlayerSerial, message.StoreItemHash, message.Title); });
    Receive<Store::List>([this](const auto& message) { PlayerStoreList(message.PlayerSerial, message.Slots); });
    Receive<Store::Close>([this](const auto& message) { PlayerStoreClose(message.PlayerSerial); });
    state.early.Follows<Store::Close>([this](const auto& message) { return signs.contains(message.PlayerSerial); });
    Receive<Store::Buy>([this](const auto& message) {
        if (message.Result || message.Buyer == state.player.serial) state.link.Answered();
        if (message.Result == Store::Buy::Gone) state.notices.Box(L"Shop_Buy_Failed_AlreadySomeoneBoughtItem");
        if (message.Result == Store::Buy::NoRoom) state.notices.Box(L"Shop_Buy_Failed_NotExistItemSlot");
        if (message.Result) return;
        state.player.SetMoney(message.CurrentMoney);
        PlayerStoreItemSold(message.Buyer, message.Item, message.Position);
    });
}

void PlayerStore::BeginStage() {
    signs.clear();
    End();
}

void PlayerStore::Begin(Role wanted, uint32_t serial, const StoreTerms& allowed) {
    End();
    role = wanted;
    owner = serial;
    terms = allowed;
    goods.resize(terms.SlotCount);
}

void PlayerStore::End() {
    if (IsOwn()) state.inventory.ClearTradeStates();
    state.doing.selling = false;
    role = None;
    goods.clear();
    changed();
}

void PlayerStore::ClosePlayerStore() {
    if (role == Selling) state.link.Send(ToServer::PlayerStore::Close{});
    else if (role != None) End();
}

void PlayerStore::PlayerStoreClose(uint32_t serial) {
    if (!signs.erase(serial)) return;
    if (role == Visiting && serial == owner) state.notices.Box(L"Store_BuyItem_Error_ClosePlayerStore");
    if (role != None && serial == owner) End();
    signChanged(serial);
}

void PlayerStore::Prepare(const HeldItem& item) {
    if (!state.place.group->MaxPlayerStore)
        return state.notices.Box(L"Stage_UsePlayerStoreItem_Failed_MaxPlayerStoreZero");
    if (state.party.isReadyInRoom) return state.notices.Box(L"Store_ShowPlayerStore_Error_ReadyParty");
    if (state.party.isRoomMaster) return state.notices.Box(L"Store_ShowPlayerStore_Error_PartyMaster");
    Begin(Preparing, state.player.serial, StoreTerms(item.stack.info));
    storeItem = item;
    state.inventory.SetTradeState(item.position, true);
    changed();
}

bool PlayerStore::AddSellItem(size_t slot, const HeldItem& item, int count) {
    if (!IsOwn() || slot >= goods.size()) return false;
    const ItemInfo* info = item.stack.info;
    const wchar_t* refusal = !item.position.Bag || !state.inventory.IsStillThere(item)      ? L"NonInventoryItem"
                             : count != item.stack.count                                    ? L"NotSupportStackCount"
                             : role == Selling                                              ? L"EnableOpenStore"
                             : !info->Attributes[ItemInfo::Attribute::TRADE]                ? L"ImpossibleTradeItem"
                             : GetBelonging(*info, item.stack.instance) == Belonging::Bound ? L"BelongItem"
                             : goods[slot].stack                                            ? L"NonEmptySlot"
                             : !state.inventory.IsAvailable(item.position)                  ? L"AddedItem"
                                                                                            : nullptr;
    if (refusal) {
        state.notices.Box(Format(L"Store_AddSellItem_Error_%s", refusal));
        return false;
    }
    goods[slot] = {item.stack, 0, item.position};
    state.inventory.SetTradeState(item.position, true);
    state.notices.sound(L"PlayerStoreButton");
    changed();
    return true;
}

bool PlayerStore::MayChange(size_t slot) const { return role == Preparing && slot < goods.size() && goods[slot].stack; }

void PlayerStore::SetPrice(size_t slot, uint32_t price) {
    if (!MayChange(slot)) return;
    goods[slot].price = price;
    changed();
}

void PlayerStore::DropItem(size_t slot) {
    if (state.link.IsWaiting()) return WhenFree([=, this] { DropItem(slot); }); // the store may be about to open
    if (role == Selling) return state.notices.Box(L"Store_DeleteSellItem_Error");
    if (!MayChange(slot)) return;
    state.inventory.SetTradeState(std::exchange(goods[slot], {}).source, false);
    changed();
}

void PlayerStore::OpenPlayerStore(const std::wstring& title) {
    if (state.link.IsWaiting()) return WhenFree([=, this] { OpenPlayerStore(title); });
    if (role != Preparing) return;
    if (!state.inventory.At(storeItem.position).IsSameItem(storeItem.stack)) return End(); // its permit has gone
    std::vector<std::wstring> parameters{title};
    for (const Good& good : goods)
        if (good.stack)
            for (uint32_t number : {uint32_t(good.source.Bag), uint32_t(good.source.Position), good.price})
                parameters.push_back(std::to_wstring(number));
    state.link.Request(ToServer::UseItemEx{storeItem.position, parameters});
}

void PlayerStore::PlayerStoreOpen(uint32_t serial, uint32_t itemHash, std::wstring title) {
    std::erase(title, L'\n');
    const ItemInfo* permit = GetItemInfo(itemHash);
    StoreTerms allowed(permit);
    if (!allowed.SlotCount)
        return Log(Level::Trace, L"상점을 만들려고 하는데 개인상점 아이템 정보가 이상해서 오픈하지 못했음. %shash = %d",
            permit ? L"" : L"널값임 ", itemHash);
    if (!state.objects.FindPlayer(serial)) return;
    signs[serial] = {allowed, title};
    if (serial == state.player.serial) {
        state.link.Answered();
        if (IsOwn()) role = Selling, state.doing.selling = true;
        else { // the window was closed while the request was on its way
            state.link.Send(ToServer::PlayerStore::Close{});
            signs.erase(serial);
        }
        changed();
    }
    signChanged(serial);
}

void PlayerStore::ListPlayerStore(uint32_t serial) {
    if (serial != state.player.serial && !state.doing.shopping && !state.doing.trading)
        state.link.Send(ToServer::PlayerStore::List{serial});
}

void PlayerStore::PlayerStoreList(uint32_t serial, const std::vector<StoreSlot>& slots) {
    if (!state.place.IsSquare()) return state.notices.Box(L"Stage_ShowPlayerStore_OpenOnlySquare");
    if (role == Selling) return state.notices.Box(L"Stage_ShowPlayerStore_Impossible_State");
    if (state.doing.shopping || state.doing.trading) return;
    const Sign* sign = Find(signs, serial);
    if (!sign) return state.notices.Box(L"Stage_ShowPlayerStore_Failed_CannotFoundPlayer");
    Begin(Visiting, serial, sign->terms);
    for (size_t slot = 0; slot < std::min(slots.size(), goods.size()); ++slot) {
        goods[slot] = {
            MakeStack(slots[slot].ItemHash, slots[slot].StackedCount, slots[slot].Instance), slots[slot].SellPrice};
        if (!goods[slot].stack && slots[slot].ItemHash)
            Log(Level::Warning, L"PlayerStoreBuyer itemInfo Null hash = %d", slots[slot].ItemHash);
    }
    changed();
}

bool PlayerStore::MayBuy(const Good& good) {
    if (role != Visiting) return false;
    if (!good.stack) state.notices.Box(L"Store_BuyItem_Error_NonSelectItem");
    else if (!state.inventory.GetEmptySlotCount()) state.notices.Box(L"Store_BuyItem_Error_InvenPullSlot");
    else if (state.player.money < GetPriceAfterRate(good.price, terms.DiscountRate))
        state.notices.Box(L"Store_BuyItem_Error_HaveNotMoney");
    else return true;
    return false;
}

void PlayerStore::Buy(const Good& good) {
    if (!MayBuy(good)) return;
    auto isSame = [&](const Good& offer) { return offer.stack == good.stack && offer.price == good.price; };
    if (std::ranges::none_of(goods, isSame)) return state.notices.Box(L"Store_BuyItem_CannotFoundItem");
    state.link.Request(ToServer::PlayerStore::Buy{
        owner, {good.stack.GetHash(), uint8_t(good.stack.count), good.stack.instance, good.price}});
}

void PlayerStore::PlayerStoreItemSold(uint32_t buyer, const StoreSlot& sold, ItemPosition position) {
    const ItemStack stack = MakeStack(sold.ItemHash, sold.StackedCount, sold.Instance);
    const bool bought = buyer == state.player.serial;
    auto good = std::ranges::find_if(goods, [&](const Good& offer) {
        return offer.stack == stack && (bought ? offer.price == sold.SellPrice : offer.source == position);
    });
    if (good != goods.end()) {
        *good = {};
        if (bought) std::rotate(good, good + 1, goods.end());
    } else Log(Level::Trace, L"GUI : CPlayerStoreDlg BuyerDropItem Error , 아이템 슬롯을 찾지 못하였 습니다");
    state.notices.sound(L"PlayerStoreBuy");
    if (bought) state.inventory.ItemAdded(position, stack);
    else {
        state.inventory.SetTradeState(position, false);
        state.inventory.Take(position, stack.count);
        const PlayerData* customer = state.objects.FindPlayer(buyer);
        if (stack && customer)
            this->sold(customer->name, stack, GetPriceAfterRate(sold.SellPrice, terms.CommissionRate));
        if (std::ranges::none_of(goods, [](const Good& left) { return bool(left.stack); })) soldOut();
    }
    changed();
}

}
