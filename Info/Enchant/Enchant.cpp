/*
 * Turns the enchantment bits of an item into extra states on a copy of its record, and works out
 * what further enchanting costs. MakeEnchantedItemInfo adds the identify options first, then both
 * kinds of reinforcement, all through AddStates and the Targets table, which translates a target
 * number into state parameters. The requirement functions multiply factors from the enchant tables
 * with the level of the item. Expiry is judged from the same bits, read as dates.
 */
#include "Info/Enchant/Enchant.h"

#include "Info/InfoDatabase.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::Database::Enchant {

using Info::ActionInfo, Info::ItemInfo, Info::StateInfo;

namespace {

// A value that enchanting can raise, and the state that does it. The index is the target type of identify options.
struct Target {
    // Not unique: index 0 stands in two rows, so one value raises both ATKMAX and ATKMIN.
    int index;
    StateInfo::Type type;
    std::wstring_view name; // the "category" of a stat, the "type" of a resistance
    // Used for stats alone. Resistances leave it at 0 and gain the plain level instead.
    float lightFactor;
};

constexpr Target Targets[] = {
    {0, StateInfo::INCSTAT, L"ATKMAX", 0.25f},
    {0, StateInfo::INCSTAT, L"ATKMIN", 0.25f},
    {1, StateInfo::INCSTAT, L"STR", 0.5f},
    {2, StateInfo::INCSTAT, L"DEX", 0.5f},
    {3, StateInfo::INCSTAT, L"INT", 0.5f},
    {4, StateInfo::INCSTAT, L"VIT", 0.5f},
    {5, StateInfo::INCSTAT, L"DEF", 1.5f},
    {6, StateInfo::INCSTAT, L"MAXHP", 1.5f},
    {7, StateInfo::INCSTAT, L"MAXMP", 1.5f},
    {8, StateInfo::RESIST, L"0"},
    {9, StateInfo::RESIST, L"2"},
    {10, StateInfo::RESIST, L"4"},
    {11, StateInfo::RESIST, L"6"},
    {12, StateInfo::RESIST, L"3"},
};

// The targets that the x, y and z of a reinforcement value raise, by equipment part.
constexpr int ReinforcedTargets[][3] = {{0, 1, 2}, {5, 3, 4}, {5, 3, 1}, {5, 4, 2}, {5, 1, 3}, {5, 2, 4}};

using Values = std::array<float, 13>;

// Adds one state for each row of Targets with this index, so target 0 adds two and an unknown
// target adds none. The marker records which enchantment the state came from.
void AddStates(ItemInfo& out, int target, float value, const wchar_t* marker, bool resistFills = true) {
    for (const auto& [index, type, name, lightFactor] : Targets) {
        if (index != target) continue;
        ActionInfo::State state{{type, {{L"marker", marker}}}, 0, -1};
        if (type == StateInfo::RESIST) {
            state.params[L"type"] = name;
            state.params[L"amount"] = StringUtil::ToWString(value);
        } else {
            state.params[L"category"] = name;
            state.params[L"type"] = L"AMOUNT";
            state.params[L"value"] = StringUtil::ToWString(value);
        }
        // Stats get bFill in any case, a resistance just when the caller passes false for
        // resistFills, as the identify options do.
        if (type != StateInfo::RESIST || !resistFills) state.params[L"bFill"] = L"false";
        out.States.push_back(std::move(state));
    }
}

// Zero marks a target that isn't raised, so it adds no state.
void AddStates(ItemInfo& out, const Values& values, const wchar_t* marker) {
    for (size_t target = 0; target < values.size(); ++target)
        if (values[target]) AddStates(out, int(target), values[target], marker);
}

// Fees and counts go by the low byte of grade and level, values by the low 16 bits of the level.
uint8_t GetGrade(const ItemInfo& info) { return uint8_t(info.EquipLv); }

// The cast comes before the range test: level 300 becomes 44 and takes that row. A level above 99
// or past the table gives UINT16_MAX.
uint16_t GetCount(const std::vector<uint16_t>& countPerLevel, const ItemInfo& info) {
    const auto level = uint8_t(info.Limits.Level);
    return level <= 99 && level < countPerLevel.size() ? countPerLevel[level] : UINT16_MAX;
}

uint32_t GetStateFee(const ActionInfo::State& state) { return StringUtil::ToUInt(state.params.text(L"Fee")); }

}

const EnchantTableManager& GetTables() { return DatabaseInstance().enchantTableManager; }

void MakeReinforcementParam(const ItemInfo& info, EnchantBitfields bits, ItemInfo& out, Tables tables) {
    int level = bits.GetReinforcementLevel(), part = info.EquipParts;
    if (!level) return;
    if (part < 0 || part >= int(std::size(ReinforcedTargets)))
        return Log(Level::Info, L"[Enchant::MakeReinforcementParam] wrong equipment type. [%d]", part);

    // The table starts at the first reinforcement, so level 1 reads row 0. Level 0 has returned
    // above and can't give -1.
    auto [x, y, z] = tables.RetrieveReinforceValue(uint16_t(info.Limits.Level), level - 1, part);
    Values values{};
    // The x value counts from level 1, y from 4 and z from 7. Part 0 at level 5 raises target 0 by
    // x and STR by y, and leaves out z.
    values[ReinforcedTargets[part][0]] = x;
    if (level >= 4) values[ReinforcedTargets[part][1]] = y;
    if (level >= 7) values[ReinforcedTargets[part][2]] = z;
    AddStates(out, values, L"reinforcement");
}

void MakeLightReinforcementParam(const ItemInfo& info, EnchantBitfields bits, ItemInfo& out) {
    int level = bits.GetLightReinforcementLevel();
    if (!level) return;

    Values values{};
    // Goes through the states of info, not of out, so what identifying and reinforcement have
    // added isn't raised again.
    for (const ActionInfo::State& state : info.States) {
        const wchar_t* parameter = state.type == StateInfo::RESIST ? L"type" : L"category";
        if (!state.params.contains(parameter)) continue;
        std::wstring name = state.params.text(parameter);
        // Brings the number into plain form, so that "02" also matches the "2" in Targets.
        if (state.type == StateInfo::RESIST) name = StringUtil::ToWString(StringUtil::ToInt(name));
        // Level 3 gives 3 * 4 + 2 = 14, so a STR state adds 0.5 * 14 = 7 and a resistance adds 3.
        // ATKMAX and ATKMIN share a sum: with one state of each, 3.5 + 3.5 = 7 goes to both.
        for (const Target& target : Targets)
            if (state.type == target.type && name == target.name)
                values[target.index] += target.type == StateInfo::RESIST
                                            ? float(level)
                                            : target.lightFactor * float(level * (level + 1) + 2);
    }
    AddStates(out, values, L"lightReinforcement");
}

ItemInfo MakeEnchantedItemInfo(const ItemInfo& info, EnchantBitfields bits, Tables tables) {
    ItemInfo out = info;
    // An item that isn't appraised shows no options. Otherwise light levels 0 and 1 show one, 2
    // and 3 show two, and from 4 on all three.
    int options = bits.IsAppraised() ? std::min(bits.GetLightReinforcementLevel() / 2 + 1, 3) : 0;
    for (int i = 0; i < options; ++i) {
        auto [type, grade] = bits.GetIdentifyOption(i);
        AddStates(
            out, type, tables.RetrieveIdentifyValue(uint16_t(info.Limits.Level), type, grade), L"identify", false);
    }
    MakeReinforcementParam(info, bits, out, tables);
    MakeLightReinforcementParam(info, bits, out);
    return out;
}

bool IsEnchantable(const ItemInfo& info) {
    return info.MaxCnt == 1 && info.ItemType == ItemInfo::Equipment && info.EquipParts >= Constants::Weapon &&
           info.EquipParts <= Constants::Earring;
}

// The fee is the factor of the present level times the factor of the grade times the item level:
// factors 3 and 20 at level 10 make 600.
EnchantRequirement GetReinforcementRequirement(const ItemInfo& info, EnchantBitfields bits, Tables tables) {
    return {tables.GetRequirementFactorPerReinforcement(bits.GetReinforcementLevel()) *
                tables.GetRequirementFactorPerGrade(GetGrade(info)) * info.Limits.Level,
        {{ReinforcementMineral, GetCount(tables.Requirement.MineralCntPerLevel, info)}}};
}

EnchantRequirement GetLightReinforcementRequirement(const ItemInfo& info, EnchantBitfields bits, Tables tables) {
    int level = bits.GetLightReinforcementLevel();
    // There are four jewels, so levels above 3 go on using the last one.
    return {tables.GetRequirementFactorPerLightReinforcement(level) *
                tables.GetRequirementFactorPerGrade(GetGrade(info)) * info.Limits.Level,
        {{LightReinforcementJewels[std::min(level, 3)], GetCount(tables.Requirement.JewelCntPerLevel, info)}}};
}

EnchantRequirement GetAlchemyRequirement(const ItemInfo& info, Tables tables) {
    // No recipe means a null pointer, which becomes a fee of 0 and no items.
    const AlchemyTable* recipe = tables.RetrieveAlchemyTable(info);
    return recipe ? EnchantRequirement{recipe->Fee, recipe->Requirements} : EnchantRequirement{};
}

EnchantRequirement GetSellPriceRequirement(const ItemInfo& info, EnchantBitfields bits) {
    // Ten times the selling price, or twenty times if magic is attached already: a price of 150
    // makes 1500 or 3000.
    return {uint32_t(info.SellPrice) * (bits.GetMagicalAttach() ? 20 : 10)};
}

EnchantRequirement GetStateFeeRequirement(const ItemInfo& info) {
    for (const ActionInfo::State& state : info.States)
        if (state.params.contains(L"Fee")) return {GetStateFee(state)};
    return {};
}

EnchantRequirement GetLastStateFeeRequirement(const ItemInfo& info) {
    EnchantRequirement last;
    // Later fees overwrite earlier ones; without any, the fee stays 0.
    for (const ActionInfo::State& state : info.States)
        if (state.params.contains(L"Fee")) last.Fee = GetStateFee(state);
    return last;
}

uint32_t GetIdentifyFee(const ItemInfo& info, EnchantBitfields bits, Tables tables) {
    // The + 1 keeps the fee above zero at light level 0. Factor 20 at light level 2 and item level
    // 10 makes 20 * 3 * 10 = 600.
    return tables.GetRequirementFactorPerGrade(GetGrade(info)) * (bits.GetLightReinforcementLevel() + 1) *
           info.Limits.Level;
}

bool HasValidExpireTime(EnchantBitfields instance, const DateTime& time) {
    DateTime expiry = instance.GetExpireTime();
    // Year 0 means that no moment is set. The moment of expiry itself still counts as valid.
    return expiry.date.Year && !(expiry < time);
}

bool IsExpired(const DateTime::Date& today, EnchantBitfields instance) {
    if (HasValidExpireTime(instance, today)) return false;
    DateTime(today).Get(DateTime::Unit::Day, true); // throws for an invalid date
    // The last day itself is still usable; the item expires on the day after.
    return instance.GetExpireDate() < today;
}

}
