/*
 * Calculates the status of players and NPCs from a base row, equipment or own states, and active
 * bundles. First the states are read into amounts and rates for each Stat, kept apart by source,
 * and into lists of regeneration; then ApplyStatModifiers turns them into values, the basic stats
 * before what is derived from them. RegenEntry::Tick applies regeneration over time. KeepPoints
 * and Wear carry current health and mana over when the maxima change.
 */
#include "Info/Status.h"

#include "Info/Enchant/Enchant.h"
#include "net/protocol/Formulas.h"

namespace Kesk::Vorxen::Database::Info {

namespace {

using State = StateBundleInfo::State;
// Caps Str, Int, Dex and Vit of a player after their modifiers, before other stats are derived
// from them.
constexpr float StatLimit = 500;

void Add(Stat& stat, ModifierSource source, bool isRate, float value) {
    (isRate ? stat.rate : stat.amount)[source] += value;
}

// Returns a pointer into `values`, or null for a category that isn't listed; Increase skips a
// null, so such a state has no effect.
Stat* FindStat(StatusValues& values, const std::wstring& category) {
    const std::pair<const wchar_t*, Stat*> stats[] = {{L"STR", &values.Str}, {L"INT", &values.Int},
        {L"DEX", &values.Dex}, {L"VIT", &values.Vit}, {L"MAXHP", &values.maxHp}, {L"MAXMP", &values.maxMp},
        {L"ATKMIN", &values.attackMin}, {L"ATKMAX", &values.attackMax}, {L"DEF", &values.defence}};
    for (auto [name, stat] : stats)
        if (category == name) return stat;
    return nullptr;
}

void Increase(Stat* stat, const State& state, ModifierSource source) {
    if (stat) Add(*stat, source, state.params.text(L"type") == L"RATE", state.params.num(L"value"));
}

// Adds up modifiers without computing values, so the order of the states doesn't matter. WEAKEN
// counts as a negative rate: a lowerRate of 0.2 takes 20% off defence. For RESIST a negative type
// becomes a huge size_t and fails the range check like one that is too large.
void ReadModifier(StatusValues& values, const State& state, ModifierSource source) {
    const Parameters& params = state.params;
    if (state.type == StateInfo::INCSTAT) Increase(FindStat(values, params.text(L"category")), state, source);
    else if (state.type == StateInfo::MAGICAMR) Add(values.defence, source, false, params.num(L"defence"));
    else if (state.type == StateInfo::WEAKEN) Add(values.defence, source, true, -params.num(L"lowerRate"));
    else if (size_t kind = size_t(params.integer(L"type"));
             state.type == StateInfo::RESIST && kind < values.resists.size())
        Add(values.resists[kind], source, false, params.num(L"amount"));
}

// Items and bundles name the parameters of their regeneration differently.
void ReadRegen(StatusValues& values, const State& state, const StateBundleInfo* bundle, bool alive) {
    const Parameters& params = state.params;
    // A null bundle means the state comes from an item; numbers are shown for bundles that aren't
    // passive.
    RegenEntry entry{.showNumbers = bundle && !bundle->IsPassive()};
    if (state.type == StateInfo::DOT) {
        // Damage over time is regeneration below zero, so a dps of 5 is entered as -5. It is
        // entered whether or not the target is alive.
        entry.value = -params.num(L"dps");
        entry.kind = params.integer(L"type");
        // Tick divides by the interval, so one that is missing, zero or negative leaves the
        // default in place.
        if (float interval = params.num(L"interval"); interval > 0) entry.interval = interval;
    } else if (state.type == StateInfo::MAGICAMR && alive) entry.value = params.num(L"regen");
    else if (state.type == StateInfo::REGENHP || state.type == StateInfo::REGENMP) {
        // A missing flag reads as true, so the key must also be there before the dead regenerate.
        if (!alive && !(params.contains(L"regenWhenZero") && params.flag(L"regenWhenZero"))) return;
        // In a bundle `type` says RATE and `speed` holds the number; in an item `speed` says RATE
        // and `value` holds the number.
        entry.isRate = params.text(bundle ? L"type" : L"speed") == L"RATE";
        entry.value = params.num(bundle ? L"speed" : L"value");
    } else return;
    (state.type == StateInfo::REGENMP ? values.mpRegenList : values.hpRegenList).push_back(entry);
}

// Takes from a cash enchant its skill level bonuses and stat increases, and accepts null for an
// empty slot. Bonuses for the same skill add up.
void AddPassiveStates(StatusValues& values, const Enchant::CashEnchantInfo* enchant) {
    if (!enchant) return;
    for (const State& state : enchant->States) {
        const Parameters& params = state.params;
        if (state.type == StateInfo::INCSKILLLEVEL)
            values.skillLevelBonus[StringUtil::ToUInt(params.text(L"skillHash"))] += int8_t(params.integer(L"level"));
        if (state.type != StateInfo::INCSTAT) continue;
        Stat* stat = FindStat(values, params.text(L"category"));
        // Here DEF raises avoid instead of defence, unlike the same category in ReadModifier.
        Increase(stat == &values.defence ? &values.avoid : stat, state, FromEquipment);
    }
}

// Needs Vit and Int applied before. What counts is their gain over the row: with 1000 Hp, a factor
// of 2 and Vit raised from 50 to 60, maxHp starts from 1020.
void ApplyMaxima(StatusValues& values, const StatusInfo& row) {
    float factor = GetLevelStatFactor(row.Level);
    values.maxHp.ApplyStatModifiers(float(row.Hp) + factor * (values.Vit.value - float(row.Vit)));
    values.maxMp.ApplyStatModifiers(float(row.Mp) + factor * (values.Int.value - float(row.Int)));
}

// If several states match, the last one decides, or the first with firstDecides. A matching state
// without bFill counts as filling, since a missing flag reads as true; no match gives false.
template <class States> bool FindFill(const States& states, std::wstring_view category, bool firstDecides = false) {
    bool fill = false;
    for (const State& state : states)
        if (state.type == StateInfo::INCSTAT && state.params.text(L"category") == category) {
            fill = state.params.flag(L"bFill");
            if (firstDecides) break;
        }
    return fill;
}

}

// Amounts are added before rates, and the rates add up instead of multiplying. From 100 with
// amounts 10 and 10 and rates 0.1 and 0.05, the sum is 120 and the value 138. The contributions
// are 22 and 16, so the base plus both gives the value.
void Stat::ApplyStatModifiers(float from) {
    base = from;
    float sum = from + amount[FromEquipment] + amount[FromBundles];
    for (auto source : {FromEquipment, FromBundles}) contribution[source] = amount[source] + sum * rate[source];
    value = sum * (1 + rate[FromEquipment] + rate[FromBundles]);
}

// Counts whole intervals and keeps the remainder: with an interval of 1, 0.5 elapsed and 2 more
// seconds, it applies two and keeps 0.5. A rate is added to the ratio directly, while an amount is
// divided by max first, so 5 of 100 twice adds 0.1. The ratio isn't clamped here.
bool RegenEntry::Tick(float& ratio, uint32_t max, float seconds) {
    if ((elapsed += seconds) < interval) return false;
    float count = std::trunc(elapsed / interval);
    elapsed -= interval * count;
    if (isRate) ratio += count * value;
    else if (max) ratio += count * value / float(max);
    return true;
}

StatusValues CalculatePlayerStatus(
    const StatusInfo& row, std::span<const EquippedItem> equipment, StateBundles bundles, bool alive, bool premium) {
    // Modifiers of the equipment and the bundles must be complete before the first
    // ApplyStatModifiers below, which doesn't see later additions.
    StatusValues values;
    for (const EquippedItem& item : equipment) {
        Enchant::EnchantBitfields bits(uint64_t(item.instance));
        bool enchantable = Enchant::IsEnchantable(*item.info);
        // Kept outside the loop below so that the States it goes through stay alive.
        std::optional<ItemInfo> enchanted;
        if (item.instance && enchantable) enchanted = Enchant::MakeEnchantedItemInfo(*item.info, bits);
        for (const State& state : (enchanted ? *enchanted : *item.info).States) {
            ReadModifier(values, state, FromEquipment);
            ReadRegen(values, state, nullptr, alive);
        }
        // Cash enchants are read for items that have an instance but can't be enchanted; the
        // others are done here.
        if (!item.instance || enchantable) continue;
        auto [first, second] =
            Enchant::GetTables().GetCashEnchantInfo(bits.GetCashEnchant1Index(), bits.GetCashEnchant2Index());
        AddPassiveStates(values, first);
        AddPassiveStates(values, second);
    }
    for (const StateBundleInfo* bundle : bundles)
        for (const State& state : bundle->states) {
            ReadModifier(values, state, FromBundles);
            ReadRegen(values, state, bundle, alive);
        }

    for (auto [stat, base] :
        {std::pair{&values.Str, row.Str}, {&values.Int, row.Int}, {&values.Dex, row.Dex}, {&values.Vit, row.Vit}}) {
        stat->ApplyStatModifiers(float(base));
        stat->value = std::min(stat->value, StatLimit);
    }
    // Fractions of a point don't count towards the derived stats. With Str 90 and Dex 80,
    // attackMin starts from 30 and attackMax from 40.
    float dex = std::trunc(values.Dex.value);
    values.attackMin.ApplyStatModifiers(std::trunc(values.Str.value) * 0.33333334f);
    // Builds on the base of attackMin, not its value, so modifiers of the minimum don't raise the
    // maximum.
    values.attackMax.ApplyStatModifiers(values.attackMin.base + dex * 0.125f);
    values.avoid.ApplyStatModifiers(dex * 0.033333335f);
    values.defence.ApplyStatModifiers(0);
    for (size_t kind : {0, 2, 3, 4, 5, 6, 8}) values.resists[kind].ApplyStatModifiers(0);
    ApplyMaxima(values, row);
    // Has to follow ApplyMaxima, which sets these values; the fifth on top also covers what items
    // and bundles gave.
    if (premium) values.maxHp.value *= 1.2f, values.maxMp.value *= 1.2f;
    return values;
}

StatusValues CalculateNpcStatus(
    const StatusInfo& row, const NonPlayerInfo& npc, StateBundles bundles, bool alive, int partySize) {
    StatusValues values;
    // An NPC's own states take the place of equipment. Their regeneration isn't listed here but
    // summed by GetNpcRegen.
    for (const State& state : npc.States) ReadModifier(values, state, FromEquipment);
    for (const StateBundleInfo* bundle : bundles)
        for (const State& state : bundle->states) {
            ReadModifier(values, state, FromBundles);
            ReadRegen(values, state, bundle, alive);
        }

    values.Int.ApplyStatModifiers(float(row.Int));
    values.Vit.ApplyStatModifiers(float(row.Vit));
    ApplyMaxima(values, row);
    // Scales the finished maximum, modifiers included, so it comes after ApplyMaxima.
    values.maxHp.value *= GetStatMultiplier(partySize);
    // A kind beyond the end of npc.Resists starts from 0.
    for (size_t kind = 0; kind < values.resists.size(); ++kind)
        values.resists[kind].ApplyStatModifiers(kind < npc.Resists.size() ? float(npc.Resists[kind]) : 0);
    // Drops entries that give nothing and damage whose kind is no resist. Healing stays, as does
    // damage of a listed kind, and an entry of kind -1 stays whatever its value.
    std::erase_if(values.hpRegenList, [&](const RegenEntry& entry) {
        return entry.value <= 0 && entry.kind != -1 &&
               (entry.value == 0 || size_t(entry.kind) >= values.resists.size());
    });
    return values;
}

// Adds up the REGENHP states that have both `type` and `speed`. The last of them decides whether
// the sum is a rate, and a type other than AMOUNT makes it one.
RegenEntry GetNpcRegen(const NonPlayerInfo& npc) {
    RegenEntry entry;
    for (const State& state : npc.States)
        if (state.type == StateInfo::REGENHP && state.params.contains(L"type") && state.params.contains(L"speed")) {
            entry.isRate = state.params.text(L"type") != L"AMOUNT";
            entry.value += state.params.num(L"speed");
        }
    return entry;
}

bool HasFill(std::span<const State> states, std::wstring_view category, bool firstDecides) {
    return FindFill(states, category, firstDecides);
}
bool HasFill(std::span<const ActionInfo::State> states, std::wstring_view category) {
    return FindFill(states, category);
}

// Keeps the points, not the share, when the maximum changes: half of 100 is 50, which is 0.25 of
// 200. With fills the 100 gained are added, giving 0.75. An unknown former maximum, 0 or less,
// leaves the share as it was, and a smaller new maximum is cut off at full.
float KeepPoints(float part, float former, float max, bool fills) {
    if (max <= 0) return 0;
    if (former <= 0 || former == max) return part;
    return std::clamp((part * former + (fills ? max - former : 0)) / max, 0.f, 1.f);
}

// Puts a piece in its position or, when its info is null, takes off what is there. The list stays
// sorted by position, with one piece for each. Taking nothing off an empty position recalculates
// nothing.
void Wear(std::vector<EquippedItem>& worn, const EquippedItem& piece, const Recalculate& recalculate) {
    auto former = std::ranges::find(worn, piece.position, &EquippedItem::position);
    const bool isSame = former != worn.end() && former->info == piece.info; // the same piece fills health only once
    if (former != worn.end()) worn.erase(former);
    else if (!piece.info) return;
    // Recalculates without the former piece first, so that a fill of the new one is measured from
    // the maximum without either. The same piece skips this and just gets the recalculation at the
    // end, without a fill.
    if (!isSame) recalculate(false, false);
    if (!piece.info) return;
    worn.insert(std::ranges::upper_bound(worn, piece.position, {}, &EquippedItem::position), piece);
    auto fills = [&](const wchar_t* category) { return !isSame && HasFill(piece.info->States, category); };
    recalculate(fills(L"MAXHP"), fills(L"MAXMP"));
}

}
