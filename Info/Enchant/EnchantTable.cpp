/*
 * Looks up enchanting values and cost factors in tables that may be shorter than expected. Indexes
 * are tested before use, and a miss gives a fallback: zero for values, UINT32_MAX for factors,
 * null for records. Values and factors also log the miss, while the record lookups stay silent.
 */
#include "Info/Enchant/EnchantTable.h"

#include "base/Find.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::Database::Enchant {

// The value in nested lists, or null when one of them is too short.
template <class T> static const T* At(const T& value) { return &value; }

// Takes one index off per call until none is left and the overload above returns the address.
// At(table, 5, 2, 1) reaches table[5][2][1], or null at the first list that is too short.
template <class List, class... Rest> static auto At(const List& list, size_t index, Rest... rest) {
    return index < list.size() ? At(list[index], rest...) : nullptr;
}

static uint32_t GetFactor(const std::vector<uint32_t>& factors, int index, LogFormat problem) {
    // The cast turns a negative index into a huge one, so a single comparison covers both ends.
    if (size_t(index) < factors.size()) return factors[index];
    Log(Level::Info, problem, index);
    return UINT32_MAX;
}

float EnchantTableManager::RetrieveIdentifyValue(int level, int type, int grade) const {
    // The limits hold even if the table is longer. A negative level passes here but fails in At,
    // where it becomes a huge size_t.
    bool inRange = level < 99 && type >= 0 && type <= 12 && grade <= 8;
    if (const float* value = inRange ? At(Identify.Table, level, type, grade) : nullptr) return *value;
    Log(Level::Info, L"[EnchantTableManager::RetrieveIdentifyValue] Wrong range. [%d/%d/%d]", level, type, grade);
    return 0;
}

Math::Vector3 EnchantTableManager::RetrieveReinforceValue(int level, int reinforcement, int part) const {
    // Arguments out of range and a table that is too short get messages of their own, but both
    // return a zero vector, which raises nothing.
    if (level > 99 || reinforcement > 9 || Constants::IsNonReinforcedPart(part))
        Log(Level::Info, L"[EnchantTableManager::RetrieveReinforceValue] Wrong range. [%d/%d/%d]", level, reinforcement,
            part);
    else if (const Math::Vector3* value = At(Reinforcement.Table, level, reinforcement, part)) return *value;
    else
        Log(Level::Info, L"[EnchantTableManager::RetrieveReinforceValue] Not enough table values. [%d/%d/%d]", level,
            reinforcement, part);
    return {};
}

uint32_t EnchantTableManager::GetRequirementFactorPerGrade(int grade) const {
    return GetFactor(
        Requirement.GradeFactor, grade, L"[EnchantTableManager::GetRequirementFactorPerGrade] wrong grade range. [%d]");
}

uint32_t EnchantTableManager::GetRequirementFactorPerReinforcement(int level) const {
    return GetFactor(Requirement.ReinforcementFactor, level,
        L"[EnchantTableManager::GetRequirementFactorPerReinforcement] wrong level range. [%d]");
}

uint32_t EnchantTableManager::GetRequirementFactorPerLightReinforcement(int level) const {
    return GetFactor(Requirement.LightReinforcementFactor, level,
        L"[EnchantTableManager::GetRequirementFactorPerLightReinforcement] wrong light level range. [%d]");
}

std::pair<const CashEnchantInfo*, const CashEnchantInfo*> EnchantTableManager::GetCashEnchantInfo(
    uint32_t index1, uint32_t index2) const {
    // The first index belongs to map 0 and the second to map 1. They are looked up independently,
    // so one half of the pair can be null without the other.
    auto find = [&](size_t map, uint32_t index) {
        return map < CashEnchant.size() ? Find(CashEnchant[map], index) : nullptr;
    };
    return {find(0, index1), find(1, index2)};
}

const AlchemyTable* EnchantTableManager::RetrieveAlchemyTable(const Info::ItemInfo& item) const {
    // Null when the item has no recipe; callers must test for it.
    return Find(alchemy, item.Id.hash);
}

}
