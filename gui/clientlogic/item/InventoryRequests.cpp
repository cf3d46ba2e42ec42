// What the player may do with his items, and how he asks for it.
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "net/protocol/stage/Enchant.h"
#include "net/protocol/stage/Items.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;
using Database::Info::StateInfo;

constexpr float BoxOpeningSeconds = 3;

// Equipment is never outgrown.
static bool IsClassAndLevelAllowed(const ItemInfo& item, const PlayerData& player) {
    const ItemInfo::Limit& limits = item.Limits;
    bool outgrown = player.level > limits.MaxLevel || player.pvpLevel > limits.MaxPvpLevel;
    return IsClassAllowed(item, player.classType) && player.level >= limits.Level &&
           std::max<int>(player.pvpLevel, 1) >= limits.PvpLevel && (item.ItemType == ItemInfo::Equipment || !outgrown);
}

static bool HasStats(const ItemInfo::Limit& limits, const Database::Info::StatusValues& status) {
    return int(status.Str.value) >= limits.Str && int(status.Dex.value) >= limits.Dex &&
           int(status.Int.value) >= limits.Int && int(status.Vit.value) >= limits.Vit;
}

bool IsItemUsableBy(const ItemInfo& item, const PlayerData& player) {
    return IsClassAndLevelAllowed(item, player) && HasStats(item.Limits, player.status);
}

std::wstring GetItemUseImpossibleText(const ItemInfo& item, const PlayerData& player, uint32_t gameType) {
    bool isUsed = item.ItemType != ItemInfo::Equipment;
    if (!IsClassAndLevelAllowed(item, player)) return GetLabel(L"UseImpossibleItem_Message");
    if (isUsed && !(gameType & item.Limits.StageType)) return GetLabel(L"UseImpossibleStage_Message");
    if (isUsed && !item.Limits.BFatal && player.hpRatio <= 0) return GetLabel(L"HpZeroToImpssoibleUseItem_Message");
    if (!HasStats(item.Limits, player.status)) return GetLabel(L"ImpossibleStatusLimit_Message");
    if (isUsed && !CheckItemSlotFlag(item)) return GetLabel(L"NonUseTypeItem_Message");
    return {};
}

bool Inventory::IsBusy() const { return state.doing.shopping || state.store.IsOwn(); }

bool Inventory::CanMoveInventoryItem() {
    if (state.store.IsOwn()) state.notices.Box(L"Store_Error_InvenMoveItem");
    else if (state.doing.trading) state.notices.Box(L"Stage_Trade_Error_InvenMoveItem");
    else return !state.doing.openingBox;
    return false;
}

bool Inventory::CanEquip(const ItemStack& stack, uint8_t position) {
    if (!stack || position >= WornPlaces) return false;
    if (!IsWearable(*stack.info) || PartOfPosition[position] != stack.info->EquipParts) {
        state.notices.Info(SystemChatText(L"Equip_Error_OtherPlace"));
        return false;
    }
    if (!IsUsable(stack)) {
        std::wstring reason = GetItemUseImpossibleText(*stack.info, state.player, state.place.GetGameType());
        state.notices.Info(reason.empty() ? SystemChatText(L"Equip_Error_BrokenItem") : reason);
        return false;
    }
    auto covers = [](const ItemInfo& piece, int part) { return std::ranges::count(piece.OnePiece, part) > 0; };
    auto clash = [&](const ItemInfo& piece, const ItemInfo& other) {
        return covers(piece, other.EquipParts) || covers(other, piece.EquipParts) ||
               std::ranges::any_of(piece.OnePiece, [&](int part) { return covers(other, part); });
    };
    for (const auto& [place, other] : GetEquipment())
        if (place.Position != position && clash(*stack.info, *other.info)) {
            state.notices.Box(L"Inventory_Equip_Failed");
            return false;
        }
    return true;
}

void Inventory::Move(ItemPosition from, ItemPosition to, int count) {
    if (from == to || !CanMoveInventoryItem() || !IsAvailable(from) || !IsAvailable(to)) return;
    if (to.Bag == 0 && !CanEquip(At(from), to.Position)) return;
    if (from.Bag == 0 && At(to) && !CanEquip(At(to), from.Position)) return;
    // An answer on its way may change what lies there, and the player may have set it aside by then.
    if (state.link.IsWaiting())
        return WhenFree([=, this, moved = At(from), other = At(to)] {
            if (At(from) == moved && At(to) == other) Move(from, to, count);
        });
    StackDrop drop = PlanDrop(At(from), At(to), count);
    if (drop.kind == StackDrop::Swap)
        state.link.Request(
            ToServer::MoveItem{.pbag = from.Bag, .ppos = from.Position, .nbag = to.Bag, .npos = to.Position});
    if (drop.kind == StackDrop::Pour)
        state.link.Request(ToServer::StackItem{.pbag = from.Bag,
            .ppos = from.Position,
            .nbag = to.Bag,
            .npos = to.Position,
            .count = uint32_t(drop.count)});
}

// Of two places for rings a free one is taken.
std::optional<ItemPosition> Inventory::FindEquipSlotByPart(int part) const {
    std::optional<ItemPosition> best;
    for (uint8_t place = 0; place < WornPlaces; ++place)
        if (PartOfPosition[place] == part && (!best || (At(*best) && !equipment[place]))) best = {0, place};
    return best;
}

void Inventory::EquipItem(ItemPosition from) {
    if (!At(from) || !from.Bag) return;
    if (auto place = FindEquipSlotByPart(At(from).info->EquipParts)) Move(from, *place, 1);
}

void Inventory::SendDropItem(const HeldItem& item, int count) {
    if (state.doing.trading) return state.notices.Box(L"Stage_Error_TradeItem_DropItem");
    if (state.doing.openingBox) return;
    if (state.link.IsWaiting()) return WhenFree([=, this] { SendDropItem(item, count); });
    if (IsStillThere(item) && IsAvailable(item.position))
        state.link.Request(ToServer::DropItem{item.position, uint32_t(std::clamp(count, 1, item.stack.count))});
    else
        Log(Level::Warning, L"Send Drop Item, is not %sslot : %d,%d", Find(item.position) ? L"active " : L"",
            item.position.Bag, item.position.Position);
}

// Other windows use these: revival, the anvil, and the daily present in a square.
static bool IsDirectUseItem(const ItemInfo& item) {
    const std::wstring& type = GetItemPropertyText(item, L"Type");
    return item.Id.text == L"Cash_Life+1_Instant" || CountStates(item, StateInfo::REVIVE) ||
           type == L"EnchantRecover" || type == L"DailyItem";
}

void Inventory::Use(ItemPosition position) {
    const HeldItem held = Hold(position);
    if (!held.stack || !IsAvailable(position) || state.doing.openingBox) return;
    if (state.link.IsWaiting())
        return WhenFree([=, this] {
            if (IsStillThere(held)) Use(position);
        });
    const ItemInfo& item = *held.stack.info;
    if (item.ItemType == ItemInfo::Equipment && position.Bag) return EquipItem(position);
    if (state.doing.trading) return state.notices.Box(L"Stage_Error_TradeItem_UseItem");
    std::wstring reason = GetItemUseImpossibleText(item, state.player, state.place.GetGameType());
    if (!reason.empty()) return state.notices.Info(reason);

    const bool isSpecial = item.Attributes[ItemInfo::Attribute::USEEX];
    const std::wstring& type = GetItemPropertyText(item, L"Type");
    if (isSpecial && IsBusy()) {
        if (type == L"BankBag") state.notices.Box(L"Stage_BankBagItem_AddFailed_LimitCountOver");
        if (type == L"PlayerStore" && state.doing.selling) state.notices.Box(L"Store_ShowStore_Error_EnableStore");
        return;
    }
    if (isSpecial && uses[type](held)) return;
    if (GetCoolDown(item).IsRunning() || IsDirectUseItem(item)) return;
    if (item.ItemType == ItemInfo::Unidentified) {
        box = held;
        boxOpening = {0, BoxOpeningSeconds};
        state.doing.openingBox = true;
        state.notices.sound(L"UnIdentifiedItem");
    } else if (!isSpecial) {
        if (CheckItemSlotFlag(item)) state.link.Request(ToServer::Use{position});
    } else state.link.Request(ToServer::UseItemEx{position, {}});
}

bool Inventory::MayUse(const HeldItem& item) {
    if (state.doing.trading) state.notices.Box(L"Stage_Error_TradeItem_UseItem");
    // A move that is on its way may put another item into that place.
    return !state.doing.trading && !IsBusy() && !state.link.IsWaiting() && IsStillThere(item);
}

bool Inventory::UseItemEx(const HeldItem& item, std::vector<std::wstring> parameters) {
    if (!MayUse(item)) return false;
    state.link.Send(ToServer::UseItemEx{item.position, std::move(parameters)});
    return true;
}

void Inventory::OpenTreasureBox() {
    state.doing.openingBox = false;
    if (box && IsStillThere(*box)) state.link.Request(ToServer::Identify{box->position});
    else box.reset();
}

}
