/*
 * Runs the enchanting window: the player picks a mode, lays in a target and perhaps catalysts or a
 * restoring item, and sends the operation. Each change passes through UpdateState, which works out
 * fee and materials anew, marks the items in the inventory as set aside and says what is lacking.
 * RequestEnchant keeps a copy of what it sent in `request`. The server's result is booked from
 * that copy by Pay, and Finish then empties the window and announces the outcome. While an answer
 * is awaited, mode and contents are locked.
 */
#include "gui/clientlogic/item/EnchantSystem.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Enchant.h"
#include "net/protocol/stage/Items.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;
using namespace Database::Enchant;

const EnchantSystem::Words& EnchantSystem::GetWords(Mode mode) {
    static constexpr Words words[] = {{L"Default", L""}, {L"Reinforcement", L"Reinforcement"},
        {L"Extraction", L"Extraction"}, {L"Appraisal", L"Appraisal"}, {L"LightReinforcement", L"LightReinforce"},
        {L"MagicEnchant", L"MagicalAttach"}, {L"Alchemy", L"AlchemyAttach"},
        {L"RestoreStrengthen", L"RestoreReinforcement"}, {L"RestoreAppraisal", L"RestoreAppraisal"}};
    // The mode is the index, so the entries must stay in the order of the enum.
    return words[mode];
}

int EnchantSystem::StuffEntry::GetCount() const {
    int count = 0;
    for (const ItemPack& pack : packs) count += pack.Count;
    return count;
}

EnchantSystem::EnchantSystem(StageState& stage) : Feature(stage) {
    auto complete = [this](const FromServer::ChangedItem& message) {
        Complete(message.Position, MakeStack(message.ItemHash, 1, message.Instance));
    };
    Receive<FromServer::Identify>([=, this](const auto& message) {
        if (request && request->target.position == message.Position &&
            request->target.stack.GetHash() == message.ItemHash)
            complete(message); // else it is about a box
    });
    Receive<FromServer::Reinforce>(complete);
    Receive<FromServer::LightReinforce>(complete);
    Receive<FromServer::AttachMagic>(complete);
    Receive<FromServer::Extract>(
        [this](const auto& message) { Complete(message.Position, MakeStack(message.ItemHash, message.Count, 0)); });
    // Alchemy doesn't go through Complete, since it may yield several products, each with its own
    // place. Pay runs while the result is built, before the first product is added, so that the
    // used parts have already left their places.
    Receive<FromServer::Alchemy>([this](const auto& message) {
        if (!request) return;
        Result result{Pay().mode, message.Products.empty() ? Result::Failed : Result::Success, {}};
        for (const ItemSlot& product : message.Products) {
            result.items.push_back(MakeStack(product.Id, product.Stacked, product.Instance));
            state.inventory.ItemAdded(product.Position, result.items.back());
        }
        Finish(result);
    });
    Receive<FromServer::Error>([this](const auto& message) {
        // Only the waiting ends. The request is kept, so a result that still arrives can be
        // booked.
        bool awaited = request && std::exchange(request->awaited, false); // the error may be about something else
        changed();
        if (awaited) refused(message.errorcode);
    });
}

// Both conditions are needed: after a time-out `awaited` is still set, but the link waits no more,
// and the window must be usable again.
bool EnchantSystem::IsWaiting() const { return request && request->awaited && state.link.IsWaiting(); }
bool EnchantSystem::HasMoney() const { return state.player.money >= requirement.Fee; }
bool EnchantSystem::IsReady() const { return mode != None && target.stack && HasStuff() && HasMoney(); }

bool EnchantSystem::HasStuff() const {
    if (IsRestoring()) return helper.item;
    // An empty list passes, so modes without materials, such as extraction and appraisal, need
    // only a target and the fee.
    return std::ranges::all_of(stuff, [](const StuffEntry& entry) { return entry.GetCount() >= entry.required; });
}

void EnchantSystem::SetMode(Mode wanted) {
    if (IsWaiting()) return;
    // The marks are cleared here because Reset looks at the new mode, and would leave them
    // standing when that is None.
    if (mode != None) state.inventory.ClearTradeStates();
    mode = wanted;
    Reset();
}

void EnchantSystem::Reset() {
    if (IsWaiting()) return;
    if (mode != None) state.inventory.ClearTradeStates();
    target = {};
    helper = {};
    UpdateState(false);
}

// The keeper's line for an item that the mode doesn't take.
std::wstring EnchantSystem::GetRefusal(const ItemStack& stack) const {
    // The stack must not be empty, as its info is used unchecked. An empty result means that the
    // item is accepted; otherwise it is a key such as
    // Extraction_Taget_Added_Failed_ImpossibleItem.
    const ItemInfo& item = *stack.info;
    const EnchantBitfields bits = stack.instance;
    auto unless = [&](bool admitted, const wchar_t* reason = L"ImpossibleItem") {
        return admitted ? L"" : Format(L"%s_Taget_Added_Failed_%s", GetWords(mode).speech, reason);
    };
    // Destroyed pieces are turned away only in these modes; the restoring modes go on to their own
    // tests below.
    if (IsDestroyed(item, bits) && (TakesCatalysts() || mode == Appraisal)) return L"Added_Failed_DestroyItem";
    switch (mode) {
    case Reinforcement:
        // Two refusals are told apart: a piece of the wrong kind, and one of the right kind that
        // can go no further.
        return IsReinforceableEquipment(item) ? unless(CanReinforce(item, bits), L"Limit") : unless(false);
    case LightReinforcement:
        if (IsReinforceableEquipment(item)) return unless(CanLightReinforce(item, bits), L"Limit");
        return item.ItemType == ItemInfo::Equipment ? unless(false, L"ImpossibleItemEquipItem") : unless(false);
    case Extraction: return unless(IsExtractable(item));
    case Appraisal: return IsEquipmentItem(item) ? unless(CanAppraise(item, bits), L"CompleteItem") : unless(false);
    case Alchemy: return unless(CanAlchemy(item));
    case RestoreStrengthen: return unless(CanRestoreStrengthen(item, bits));
    case RestoreAppraisal: return unless(CanRestoreAppraisal(item, bits));
    // MagicalAttach has no case above, so it ends here and refuses nothing.
    default: return {};
    }
}

static bool IsTooWeakFor(const ItemInfo& restorer, const ItemInfo& piece) {
    auto below = [&](const wchar_t* key, int level) {
        // A restorer without the property has no limit. With a limit of 30, it is too weak for a
        // piece of level 40 and good for one of level 30.
        return !GetItemPropertyText(restorer, key).empty() && GetItemPropertyNumber(restorer, key) < level;
    };
    return below(L"LimitStageLevel", piece.Limits.Level) || below(L"LimitPvpLevel", piece.Limits.PvpLevel);
}

void EnchantSystem::SetTagetItem(const HeldItem& item) {
    // Bag 0, the worn items, can't be a target.
    if (mode == None || IsWaiting() || !item.position.Bag || !state.inventory.IsStillThere(item)) return;
    // The old target goes first, since its mark would make the same item unavailable when it is
    // laid in again. Catalysts and restorer leave with it.
    if (target.stack) Reset();
    if (!state.inventory.IsAvailable(item.position)) return;
    if (std::wstring refusal = GetRefusal(item.stack); !refusal.empty()) return void(said(refusal));
    // The new target takes precedence over a restorer that is too weak for it. Reset must come
    // before the assignment, as it clears the target too.
    bool dropsRestorer = IsRestoring() && helper.item && IsTooWeakFor(*helper.item, *item.stack.info);
    if (dropsRestorer) Reset();
    target = item;
    UpdateState(!IsRestoring() || helper.item);
    // Said after UpdateState, which has a line of its own, so that the reason for the lost
    // restorer comes last.
    if (dropsRestorer) said(L"Reinforcement_Impossible_CantUseStuffItem");
}

// How many of this item count as catalysts in one operation.
static int GetMaxCatalysts(const ItemInfo& item, const std::vector<ProbabilityInfo>& chances) {
    // A catalyst counts only if its probability table is among those of the operation. That table
    // has one entry for each number used, so five entries allow five pieces; 0 means that the item
    // is no catalyst here.
    for (const CatalystTable& catalyst : GetTables().Catalysts)
        if (catalyst.ItemHash == item.Id.hash &&
            std::ranges::count(chances, catalyst.ProbabilityTableHash, &ProbabilityInfo::Hash))
            return int(catalyst.ProbabilityPerCnt.size());
    return 0;
}

void EnchantSystem::AddCatalystItem(const HeldItem& item, int count) {
    if (!TakesCatalysts() || IsWaiting() || !state.inventory.IsStillThere(item)) return;
    auto isOffered = [&](const ItemPack& pack) { return pack.Position == item.position; };
    // A place already offered is marked as set aside and so unavailable, but it must be let
    // through for its count to be changed.
    if (!state.inventory.IsAvailable(item.position) && std::ranges::none_of(helper.packs, isOffered)) return;
    int most = GetMaxCatalysts(*item.stack.info,
        mode == Reinforcement ? GetTables().Reinforcement.Probability : GetTables().LightReinforcement.Probability);
    // Catalysts of one operation are all of the same item, though they may come from several
    // places.
    if (!most || (helper.item && helper.item != item.stack.info)) return void(informed(L"Enchant_NonCatalysItem_Msg"));

    // Offering a place again replaces its old count. With at most 5, and 3 from place A and 2 from
    // B, a new offer of 4 from A finds room for 3.
    std::erase_if(helper.packs, isOffered);
    int room = most - helper.GetCount();
    if (room <= 0) {
        informed(L"Enchant_Impossible_AddCatalysItem_Msg");
        return void(said(L"Cately_Added_Failed"));
    }
    helper.item = item.stack.info;
    helper.required = most;
    // The smallest of three limits: what was asked for, what the stack holds and what there is
    // room for.
    helper.packs.push_back({item.position, uint8_t(std::min({count, item.stack.count, room}))});
    UpdateState(false);
    state.notices.sound(L"CatalystItem");
    said(helper.GetCount() < most ? L"Cately_Added_Success" : L"Cately_Added_Full");
}

void EnchantSystem::AddRestoreItem(const HeldItem& item, int count) {
    constexpr int RestoresAppraisal = 0x02, RestoresStrength = 0x3C;
    if (!IsRestoring() || IsWaiting() || !state.inventory.IsStillThere(item)) return;
    const ItemInfo& info = *item.stack.info;
    // A missing or zero ConsumableCount still uses up one piece.
    int needed = std::max(GetItemPropertyNumber(info, L"ConsumableCount"), 1);
    // Target is a set of bits, and one that fits the mode is enough: 0x04 suits RestoreStrengthen
    // but not RestoreAppraisal. Unsuitable items are ignored without a word.
    if (!info.Attributes[ItemInfo::Attribute::USEEX] || GetItemPropertyText(info, L"Type") != L"EnchantRecover" ||
        count < needed ||
        !(GetItemPropertyNumber(info, L"Target") & (mode == RestoreAppraisal ? RestoresAppraisal : RestoresStrength)))
        return;
    if (target.stack && IsTooWeakFor(info, *target.stack.info))
        return void(said(L"Reinforcement_Impossible_CantUseStuffItem"));
    // The whole helper is replaced, so a restorer laid in before drops out. It takes exactly the
    // number needed, however many were offered.
    helper = {&info, needed, {{item.position, uint8_t(needed)}}};
    state.notices.sound(L"CatalystItem");
    UpdateState(true);
}

EnchantRequirement EnchantSystem::GetRequirement() const {
    // When restoring, the fee hangs on the restoring item, so it is known even before there is a
    // target.
    if (IsRestoring() && helper.item)
        return mode == RestoreStrengthen ? GetStateFeeRequirement(*helper.item)
                                         : GetLastStateFeeRequirement(*helper.item);
    if (!target.stack) return {};
    const auto& [item, count, bits] = target.stack;
    switch (mode) {
    case Reinforcement: return GetReinforcementRequirement(*item, bits);
    case LightReinforcement: return GetLightReinforcementRequirement(*item, bits);
    // Cash equipment costs a flat 10 to extract, other items the same fee as their appraisal.
    case Extraction: return {IsCashEquipment(*item) ? 10 : GetIdentifyFee(*item, bits), {}};
    case Appraisal: return {GetIdentifyFee(*item, bits), {}};
    case MagicalAttach: return GetSellPriceRequirement(*item, bits);
    case Alchemy: return GetAlchemyRequirement(*item);
    default: return {};
    }
}

// Sets aside all that the operation takes. In alchemy the target only names the recipe, and may be one of its parts.
void EnchantSystem::CollectStuffItems() {
    Inventory& inventory = state.inventory;
    // All marks are dropped and set anew, so that items no longer needed become available again.
    inventory.ClearTradeStates();
    for (const ItemPack& pack : helper.packs) inventory.SetTradeState(pack.Position, true);
    for (const RequiredItem& required : requirement.RequiredItems) {
        StuffEntry entry{GetItemInfo(required.ItemHash), required.RequireCount};
        // A material without item data is left out, and HasStuff then doesn't ask for it.
        if (!entry.item) continue;
        for (const auto& [position, stack] : inventory.GetItemSlots(required.ItemHash)) {
            entry.owned += stack.count;
            // Takes from stack after stack until the need is met: for 10 out of stacks of 4, 4 and
            // 5 it takes 4, 4 and 2. The loop runs on after that, so that `owned` counts all 13.
            int taken = std::min(stack.count, entry.required - entry.GetCount());
            if (taken <= 0) continue;
            entry.packs.push_back({position, uint8_t(taken)});
            inventory.SetTradeState(position, true);
        }
        stuff.push_back(entry);
    }
    if (target.stack) inventory.SetTradeState(target.position, true);
}

void EnchantSystem::UpdateState(bool announce) {
    stuff.clear();
    // The order matters: the requirement follows from target and helper, and CollectStuffItems
    // reads the requirement.
    requirement = GetRequirement();
    if (mode != None) CollectStuffItems();
    changed();
    if (mode == None) return;

    const std::wstring speech = GetWords(mode).speech, label = GetWords(mode).label;
    // The cases go from what is missing first to what is missing last: target, nothing, only
    // money, materials. `announce` keeps the spoken complaints back when the player hasn't just
    // laid in something that calls for them.
    if (!target.stack) {
        informed(IsRestoring() && helper.item ? L"Enchant_Restore_Request_AddRestoreTagetItem_Msg"
                                              : L"Enchat_" + label + L"_Request_Taget");
        said(speech + L"_Default");
    } else if (IsReady()) {
        informed(L"Enchant_" + label + L"_PossibleState");
        said(speech + L"_Possible");
    } else if (HasStuff()) {
        informed(L"Enchant_HaveNotMoney_Msg");
        // Alchemy and the restoring modes after it in the enum have lines of their own; the modes
        // before it share the one that starts with Enchant. The comparison rests on that order.
        if (announce) said((mode >= Alchemy ? speech : L"Enchant") + L"_Impossible_HaveNotMoney");
    } else {
        informed(IsRestoring() ? L"Enchant_Restore_Request_AddRestoreItem_Msg"
                 : HasMoney()  ? L"Enchant_HaveNotStuff_Msg"
                               : L"Enchant_HaveNotStuffAndMoney_Msg");
        if (announce || IsRestoring())
            said(speech + L"_Impossible_HaveNotStuffItem" + (HasMoney() ? L"" : L"AndMoney"));
    }
}

void EnchantSystem::RequestEnchant() {
    // Unlike most requests, this one is refused, not queued, while the link waits: the positions
    // and counts collected now might no longer hold when its turn came.
    if (!IsReady() || state.link.IsWaiting() || !state.inventory.IsStillThere(target)) return;
    std::vector<ItemPack> packs;
    for (const StuffEntry& entry : stuff) packs.insert(packs.end(), entry.packs.begin(), entry.packs.end());
    const ItemPosition at = target.position;
    StageLink& link = state.link;
    switch (mode) {
    case Reinforcement: link.Request(ToServer::Reinforce{at, packs, helper.packs}); break;
    case LightReinforcement: link.Request(ToServer::LightReinforce{at, packs, helper.packs}); break;
    case MagicalAttach: link.Request(ToServer::AttachMagic{at, packs, helper.packs}); break;
    case Extraction: link.Request(ToServer::Extract{at}); break;
    case Appraisal: link.Request(ToServer::Identify{at}); break;
    case Alchemy: link.Request(ToServer::Alchemy{at, packs}); break;
    default:
        // Reached by the restoring modes. The restorer is the item used, and the target goes along
        // as text: bag 2, place 7 becomes "2" and "7". IsReady has made sure of a restorer, so
        // there is a first pack.
        link.Request(ToServer::UseItemEx{
            helper.packs.front().Position, {std::to_wstring(at.Bag), std::to_wstring(at.Position)}});
    }
    // A restorer is left out of what Pay takes, or it would be deducted twice.
    if (!IsRestoring()) packs.insert(packs.end(), helper.packs.begin(), helper.packs.end());
    // Fee, target and packs are copied, so the booking rests on what was sent and not on what the
    // window holds later.
    request = {mode, requirement.Fee, target, packs, true};
}

// Books what the operation took, since the server tells its result only. A restoring item goes by a DropItem.
EnchantSystem::Request EnchantSystem::Pay() {
    // The request must exist, which the callers test. It is emptied at once, so a second result
    // finds nothing to book.
    Request done = *std::exchange(request, {});
    state.link.Answered();
    state.player.ChangeMoney(-int64_t(done.fee));
    for (const ItemPack& pack : done.used) state.inventory.Take(pack.Position, pack.Count);
    return done;
}

void EnchantSystem::Complete(ItemPosition position, const ItemStack& after) {
    if (!request) return;
    const Request done = Pay();
    // The same item in the same place was altered where it lies. Anything else, as in extraction,
    // replaces the target, which is removed first because the new item may land in its place.
    if (after && position == done.target.position && after.info == done.target.stack.info) {
        state.inventory.Set(position, after); // the same piece: no notice
        state.inventory.altered(done.target.stack, after);
    } else {
        state.inventory.Set(done.target.position, {});
        if (after) state.inventory.ItemAcquired(position, after);
    }

    const EnchantBitfields was = done.target.stack.instance, is = after.instance;
    // Extraction succeeds if anything came out. Elsewhere the item must still exist and its
    // enchantment bits must differ from before.
    Result::Outcome outcome =
        after && (done.mode == Extraction || was.value != is.value) ? Result::Success : Result::Failed;
    if (done.mode == Reinforcement || done.mode == LightReinforcement) {
        auto level = done.mode == Reinforcement ? &EnchantBitfields::GetReinforcementLevel
                                                : &EnchantBitfields::GetLightReinforcementLevel;
        // For reinforcement the level decides: from 5 to 6 is a success, from 5 to 4 is lowered,
        // and no change is a failure. Destruction is tested first, whatever the level says.
        int gain = (is.*level)() - (was.*level)();
        outcome = is.IsDestroyed() ? Result::Destroyed
                  : gain > 0       ? Result::Success
                  : gain < 0       ? Result::Lowered
                                   : Result::Failed;
    }
    Finish({done.mode, outcome, {after}});
}

void EnchantSystem::Finish(const Result& result) {
    // This works only because Pay has emptied the request; Reset returns at once while an answer
    // is awaited. Listeners of `finished` therefore find an empty window in the same mode.
    Reset();
    finished(result);
}

}
