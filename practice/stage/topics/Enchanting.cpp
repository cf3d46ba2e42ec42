/*
 * Works on one item at a time: opens it if it is a box, or appraises, reinforces, extracts, brews
 * or restores it. Select comes first and sets place, item and bits, which the other methods share.
 * Where there is a cost, Pay takes fee and materials together or refuses with nothing changed.
 * Results are drawn from the tables with the stage's random numbers. Changes are made to bits, a
 * copy, and reach the bags when Finish writes them back.
 */
#include "Info/Enchant/Enchant.h"
#include "net/protocol/stage/Enchant.h"
#include "net/protocol/stage/Items.h"
#include "practice/stage/Topic.h"

#include <ranges>

namespace Kesk::Vorxen::Practice {

namespace {

using namespace Database::Enchant;
using Packs = std::vector<ItemPack>;

// The entry for a level, or the last one.
template <class T> const T& At(const std::vector<T>& table, size_t level) {
    // A level beyond the table gets the last entry: with 5 entries, level 9 reads index 4. For an
    // empty table at() throws.
    return table.at(std::min(level, table.size() - 1));
}

// Where chance decides what becomes of an item: boxes, the anvil, alchemy. Only the result is sent; the client takes
// the fee and the materials by itself.
class Enchanting : public Topic {
public:
    explicit Enchanting(Player& owner) : Topic(owner) {
        On<ToServer::Identify>([&](const auto& m) {
            if (!Select(m.position)) return;
            if (item->ItemType == Info::ItemInfo::Unidentified) OpenBox();
            else Appraise();
        });
        On<ToServer::Reinforce>([&](const auto& m) {
            if (Select(m.Position)) Reinforce(false, m.Stones, m.Catalysts);
        });
        On<ToServer::LightReinforce>([&](const auto& m) {
            if (Select(m.Position)) Reinforce(true, m.Jewels, m.Catalysts);
        });
        On<ToServer::Extract>([&](const auto& m) {
            if (Select(m.Position)) Extract();
        });
        On<ToServer::Alchemy>([&](const auto& m) {
            if (Select(m.Position)) Brew(m.Components);
        });
        player.uses[L"EnchantRecover"] = [&](ItemSlot putty, const Info::Parameters& state, const auto& arguments) {
            if (arguments.size() != 2) player.Refuse(Errors::ErrorCode(L"NotEnoughParameters"));
            else if (Select(MakePosition(StringUtil::ToInt(arguments[0]), StringUtil::ToInt(arguments[1]))))
                Restore(putty, state);
        };
    }

private:
    // Opens at most one box in a step; others wait for later steps.
    void Step(float) override {
        auto box = std::ranges::find_if(bags.slots, OpensByItself, &ItemSlot::Id);
        if (box != bags.slots.end() && Select(box->Position)) OpenBox();
    }

    // Has to succeed before a method works on the item. It refuses worn items, empty places and
    // items that the item data doesn't know. `place` is set even then, but `item` is null and the
    // callers stop.
    bool Select(ItemPosition position) {
        const ItemSlot* slot = bags.Find(place = position);
        item = slot && place.Bag != Bags::Worn ? GetData().itemInfoManager.Retrieve(slot->Id) : nullptr;
        if (item) bits = slot->Instance;
        else player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        return item;
    }

    // All or nothing.
    bool Pay(const EnchantRequirement& cost, const Packs& packs = {}) {
        // Takes the packs from a copy, so a refusal leaves the bags as they were. A requirement is
        // measured by what has really gone: if 12 were held and 7 are left, 5 are paid. Packs
        // beyond the requirement are taken as well.
        Bags rest = bags;
        bool enough =
            std::ranges::all_of(packs, [&](const ItemPack& pack) { return rest.Take(pack.Position, pack.Count); });
        for (const RequiredItem& required : cost.RequiredItems)
            enough &= bags.Count(required.ItemHash) - rest.Count(required.ItemHash) >= required.RequireCount;
        if (!enough) return player.Refuse(Errors::ErrorCode(L"NotHaveReagents")), false;
        if (character.Money < cost.Fee) return player.Refuse(Errors::ErrorCode(L"NotEnoughMoney")), false;
        character.Money -= cost.Fee;
        // Replaces all slots, so a slot found before Pay must be looked up again after it, as
        // Finish does.
        bags = std::move(rest);
        return true;
    }

    template <class Answer> void Finish() {
        if (ItemSlot* slot = bags.Find(place)) character.Alter(*slot, int64_t(bits.value));
        player.Send(Answer{{place, item->Id.hash, int64_t(bits.value)}});
    }

    // The index of a weight.
    size_t Choose(auto&& weights) {
        // The weights needn't add up to 1: with 1 and 3, index 0 comes up in one draw of four on
        // average.
        return std::discrete_distribution<size_t>(weights.begin(), weights.end())(stage.random);
    }

    void OpenBox() {
        const auto* box = GetData().itemInfoManager.RetrieveUnidentified(item->Id.hash);
        if (!box) return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        const auto& contents = box->ProbabilityTables;
        const auto& found =
            contents.at(Choose(contents | std::views::transform([](auto& entry) { return entry.Probability; })));
        const ItemSlot content{Hash(found.Id), place, found.StackedCount, MakeTerm(found.ExpireMin)};
        // Looked up before Give, while the content can't yet be found as its own stack. The room
        // may be an empty place; then Find gives null below and the content stays where it is.
        // Only an existing stack is joined, and the client is told.
        const auto room = bags.FindRoom(content.Id, content.Stacked, content.Instance);
        player.Give(content); // the client awaits it in the box's place
        if (!room || !bags.Find(*room)) return;
        player.Send(FromServer::StackItem{{.sbag = place.Bag,
            .spos = place.Position,
            .tbag = room->Bag,
            .tpos = room->Position,
            .count = bags.Stack(place, bags, *room, content.Stacked)}});
    }

    void Appraise() {
        if (!Pay({GetIdentifyFee(*item, bits, tables), {}})) return;
        for (int option = 0; option < 3; ++option)
            bits.SetIdentifyOption(option, {uint8_t(Choose(tables.Identify.StatusTypeProbability)),
                                               uint8_t(Choose(tables.Identify.GradeProbability))});
        bits.SetAppraised();
        Finish<FromServer::Identify>();
    }

    void Reinforce(bool light, Packs packs, const Packs& catalysts) {
        const int level = light ? bits.GetLightReinforcementLevel() : bits.GetReinforcementLevel();
        // These levels can be reached but not passed: 8 may still become 9, and 9 is refused. For
        // light reinforcement the same holds for 3 and 4.
        if (level >= (light ? 4 : 9)) return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        const ItemSlot* first = catalysts.empty() ? nullptr : bags.Find(catalysts.front().Position);
        auto catalyst = std::ranges::find(tables.Catalysts, first ? first->Id : 0, &CatalystTable::ItemHash);
        const auto& sets = light ? tables.LightReinforcement.Probability : tables.Reinforcement.Probability;
        const ProbabilityInfo* chances = &sets.front();
        float bonus = 0;
        // The first pack decides which catalyst it is, but all packs are counted. Three pieces at
        // level 2 give ProbabilityPerCnt[2] * ProbabilityPerLevel[2]. The catalyst may also name
        // another set of chances to replace the first one.
        if (catalyst != tables.Catalysts.end()) {
            int count = 0;
            for (const ItemPack& pack : catalysts) count += pack.Count;
            bonus = At(catalyst->ProbabilityPerCnt, count - 1) * At(catalyst->ProbabilityPerLevel, level);
            for (const ProbabilityInfo& set : sets)
                if (set.Hash == catalyst->ProbabilityTableHash) chances = &set;
        }
        packs.insert(packs.end(), catalysts.begin(), catalysts.end());
        if (!Pay((light ? GetLightReinforcementRequirement : GetReinforcementRequirement)(*item, bits, tables), packs))
            return;

        auto setLevel =
            light ? &EnchantBitfields::SetLightReinforcementLevel : &EnchantBitfields::SetReinforcementLevel;
        // One draw is held against the outcomes in turn. With 0.3 for success, 0.2 for a lower
        // level, 0.1 for destruction and a bonus of 0.05, a draw of 0.45 becomes 0.4, then 0.1,
        // then -0.1, and the level drops. Draws below 0.35 succeed, and those from 0.65 up change
        // nothing, though the materials are spent.
        float luck = stage.Draw(0, 1) - bonus;
        if ((luck -= At(chances->SuccessTable, level)) < 0) (bits.*setLevel)(level + 1);
        else if ((luck -= At(chances->GradeDownTable, level)) < 0) (bits.*setLevel)(std::max(level - 1, 0));
        else if (luck < At(chances->DestroyTable, level)) bits.SetDestroyed(light);
        light ? Finish<FromServer::LightReinforce>() : Finish<FromServer::Reinforce>();
    }

    void Extract() {
        constexpr uint32_t CostumeFee = 10;
        // The item itself is the material, so Pay frees `place` for the mineral. `item` and `bits`
        // can still be used, since neither points into the bags.
        if (!Pay({IsEnchantable(*item) ? GetIdentifyFee(*item, bits, tables) : CostumeFee, {}}, {{place, 1}})) return;
        const ExtractionTable& table = tables.Extraction;
        uint8_t count = 0;
        // Two amounts are added, with both ends of each range included: 2 to 4 and 1 to 2 give 3
        // to 6. If the chance fails, the item is gone and the answer carries 0.
        if (stage.Chance(At(table.Probability, item->EquipLv)))
            for (const auto& range : {At(table.CountPerLevel, item->Limits.Level),
                     At(table.CountPerReinforcement, bits.GetReinforcementLevel())})
                count += uint8_t(std::uniform_int_distribution<int>(range.at(0), range.at(1))(stage.random));
        if (count) bags.Put({ReinforcementMineral, place, count});
        player.Send(FromServer::Extract{place, ReinforcementMineral, count});
    }

    void Brew(const Packs& components) {
        const AlchemyTable* recipe = Find(tables.alchemy, item->Id.hash);
        if (!recipe) return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        // Drawn ahead of the payment, because the places needed depend on the products; full bags
        // are refused before anything is spent.
        const auto& products = recipe->Results.at(Choose(recipe->Portions.portions));
        if (bags.GetFreePlaces().size() < products.size()) return player.Refuse(Errors::ErrorCode(L"InventoryFull"));
        if (!Pay({recipe->Fee, recipe->Requirements}, components)) return;
        FromServer::Alchemy answer;
        if (stage.Chance(recipe->SuccessRate))
            for (const auto& [hash, count] : products) {
                // Each product is put in before the next looks for room, so two different ones
                // aren't given the same empty place.
                answer.Products.push_back({hash, bags.FindRoom(hash, count).value(), uint8_t(count)});
                bags.Put(answer.Products.back());
            }
        player.Send(answer);
    }

    void Restore(const ItemSlot& putty, const Info::Parameters& state) {
        const int needed = state.integer(L"ConsumableCount", 1);
        // Checked ahead of Pay, because the putty is taken only at the end, when the fee is
        // already gone.
        if (putty.Stacked < needed) return player.Refuse(Errors::ErrorCode(L"NotHaveReagents"));
        if (!Pay({uint32_t(state.integer(L"Fee")), {}})) return;
        // One use undoes one thing: the destruction if there is one, otherwise the appraisal.
        bits.IsDestroyed() ? bits.ClearDestroyed() : bits.ClearAppraisal();
        Finish<FromServer::Identify>();
        player.Take(putty.Position, needed);
    }

    const EnchantTableManager& tables = GetData().enchantTableManager;
    Bags& bags = character.Items;

    // What is being worked on.
    ItemPosition place;
    const Info::ItemInfo* item = nullptr;
    EnchantBitfields bits;
};

}

void AddEnchanting(Player& player) { player.Add<Enchanting>(); }

}
