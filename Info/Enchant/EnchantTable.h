/*
 * Holds the numbers behind enchanting as plain records whose Fields hand the members to f under
 * their data names, so that one list serves both reading the data and writing the caches.
 * InfoDatabase::Transfer fills EnchantTableManager one file at a time, and from then on its const
 * look-ups pick out single values. The vectors take whatever lengths the data give them, so an
 * index has to be checked against the very vector it is used on.
 */
#pragma once

#include "Info/ItemInfo.h"
#include "base/RandomByPortion.h"

namespace Kesk::Vorxen::Database::Enchant {

struct RequiredItem {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Enchant::RequiredItem";
    uint32_t ItemHash = 0;
    uint16_t RequireCount = 0;

    // Compares hash and count together, so two requirements for the same item with counts 1 and 2
    // are not equal.
    bool operator==(const RequiredItem&) const = default;

    void Fields(auto& f) {
        f(L"ItemHash", ItemHash);
        f(L"RequireCount", RequireCount);
    }
};

// What a bought option of cash equipment gives.
struct CashEnchantInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Enchant::CashEnchantInfo";
    std::vector<Info::ActionInfo::State> States;
    std::vector<Info::StateBundleInfo::Condition> StateBundleConditions;

    // Both lists may be absent, so an option can give states, bundles, both or nothing; an empty
    // list is a normal value.
    void Fields(auto& f) {
        f.Optional(L"States", States);
        f.Optional(L"StateBundleConditions", StateBundleConditions);
    }
};

// The chances by level; a catalyst chooses its set by the hash, 0 is the set without one.
struct ProbabilityInfo {
    static constexpr auto TypeName = L"ProbabilityInfo";
    uint32_t Hash = 0;
    // Three vectors with separate lengths. Nothing here ties them together, so a level that is
    // valid for one need not be valid for the others.
    std::vector<float> DestroyTable, SuccessTable, GradeDownTable;

    void Fields(auto& f) {
        f(L"Hash", Hash);
        f(L"DestroyTable", DestroyTable);
        f(L"SuccessTable", SuccessTable);
        f(L"GradeDownTable", GradeDownTable);
    }
};

struct ReinforcementTable {
    // The name is a literal and doesn't follow the C++ scope: it places the type inside
    // EnchantTableManager although it is declared beside it. Moving or renaming the struct leaves
    // this text as it was.
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Enchant::EnchantTableManager::ReinforcementTable";
    std::vector<ProbabilityInfo> Probability;
    std::vector<std::vector<std::vector<Math::Vector3>>> Table; // by item level, reinforcement - 1 and part

    void Fields(auto& f) {
        f(L"Probability", Probability);
        f(L"Table", Table);
    }
};

// The manager's member and the element in the data are both called Identify, so a search for this
// type's name doesn't find them.
struct ItendifyTable {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Enchant::EnchantTableManager::ItendifyTable";
    std::vector<float> StatusTypeProbability, GradeProbability;
    // RetrieveIdentifyValue takes its arguments in this same order. The inner vectors may differ
    // in length, so each step needs its own range check.
    std::vector<std::vector<std::vector<float>>> Table; // by item level, target type and grade

    void Fields(auto& f) {
        f(L"StatusTypeProbability", StatusTypeProbability);
        f(L"GradeProbability", GradeProbability);
        f(L"Table", Table);
    }
};

struct LightReinforcementTable {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Enchant::EnchantTableManager::LightReinforcementTable";
    std::vector<ProbabilityInfo> Probability;

    void Fields(auto& f) { f(L"Probability", Probability); }
};

// A scroll with the bundles that it can attach.
struct MagicalAttachInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Enchant::EnchantTableManager::MagicalAttachInfo";
    uint32_t Hash = 0;
    std::vector<RequiredItem> Requirements;
    // Whole bundles kept by value, not hashes into StateBundleInfoManager; a change to a bundle
    // there doesn't reach these.
    std::vector<Info::StateBundleInfo> StateBundles;

    void Fields(auto& f) {
        f(L"Hash", Hash);
        f(L"Requirements", Requirements);
        f(L"StateBundles", StateBundles);
    }
};

struct MagicalAttachTable {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Enchant::EnchantTableManager::MagicalAttachTable";
    std::vector<MagicalAttachInfo> ScrollList;

    void Fields(auto& f) { f(L"ScrollList", ScrollList); }
};

struct ExtractionTable {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Enchant::EnchantTableManager::ExtractionTable";
    std::vector<float> Probability;
    std::vector<std::vector<uint16_t>> CountPerLevel, CountPerReinforcement;

    void Fields(auto& f) {
        f(L"Probability", Probability);
        f(L"CountPerLevel", CountPerLevel);
        f(L"CountPerReinforcement", CountPerReinforcement);
    }
};

struct CatalystTable {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Enchant::EnchantTableManager::CatalystTable";
    // ProbabilityTableHash is matched with ProbabilityInfo::Hash, so its default of 0 stands for
    // the set without a catalyst.
    uint32_t ItemHash = 0, ProbabilityTableHash = 0;
    std::vector<float> ProbabilityPerCnt, ProbabilityPerLevel;

    void Fields(auto& f) {
        f(L"ItemHash", ItemHash);
        f(L"ProbabilityTableHash", ProbabilityTableHash);
        f(L"ProbabilityPerCnt", ProbabilityPerCnt);
        f(L"ProbabilityPerLevel", ProbabilityPerLevel);
    }
};

// What the fees and counts of the enchant operations are made of.
struct RequirementTable {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Enchant::EnchantTableManager::RequirementTable";
    std::vector<uint32_t> GradeFactor, ReinforcementFactor, LightReinforcementFactor;
    std::vector<uint16_t> MineralCntPerLevel, JewelCntPerLevel; // by item level

    void Fields(auto& f) {
        f(L"GradeFactor", GradeFactor);
        f(L"ReinforcementFactor", ReinforcementFactor);
        f(L"LightReinforcementFactor", LightReinforcementFactor);
        f(L"MineralCntPerLevel", MineralCntPerLevel);
        f(L"JewelCntPerLevel", JewelCntPerLevel);
    }
};

struct AlchemyTable {
    static constexpr auto TypeName = L"AlchemyTable";
    uint32_t Fee = 0;
    float SuccessRate = 0;
    std::vector<RequiredItem> Requirements;
    // The outer index is one outcome, the inner list the items of that outcome. Portions goes with
    // the outer index, so an outcome added here needs its portion too.
    std::vector<std::vector<RequiredItem>> Results;
    RandomByPortion Portions; // of the results

    void Fields(auto& f) {
        f(L"Fee", Fee);
        f(L"SuccessRate", SuccessRate);
        f(L"Requirements", Requirements);
        f(L"Results", Results);
        f(L"Portions", Portions);
    }
};

// The tables that the rules of enchanting need.
struct EnchantTableManager {
    // Each member has its own load.File call in InfoDatabase::Transfer. A table added here without
    // such a call stays empty.
    ReinforcementTable Reinforcement;
    ItendifyTable Identify;
    LightReinforcementTable LightReinforcement;
    MagicalAttachTable MagicalAttach;
    ExtractionTable Extraction;
    std::vector<CatalystTable> Catalysts;
    RequirementTable Requirement;
    std::map<uint32_t, AlchemyTable> alchemy;                     // by the item's hash
    std::vector<std::map<uint32_t, CashEnchantInfo>> CashEnchant; // one map for each of an item's two indexes

    // What the tables don't hold is logged and answered with 0 or, for a factor, with -1.
    float RetrieveIdentifyValue(int level, int type, int grade) const;
    // Reinforcement counts from 1 while the table counts from 0: reinforcement 3 is the entry 2 of
    // its level. A zero vector can mean a missing entry as well as a stored zero.
    Math::Vector3 RetrieveReinforceValue(int level, int reinforcement, int part) const;
    // The result is unsigned, so the -1 for a missing factor arrives as 4294967295. Compare before
    // calculating: doubled, it wraps to 4294967294 and no longer looks like an error.
    uint32_t GetRequirementFactorPerGrade(int grade) const;
    uint32_t GetRequirementFactorPerReinforcement(int level) const;
    uint32_t GetRequirementFactorPerLightReinforcement(int level) const;

    // Null where absent.
    std::pair<const CashEnchantInfo*, const CashEnchantInfo*> GetCashEnchantInfo(
        uint32_t index1, uint32_t index2) const;
    // Gives a pointer into the map alchemy, whose entries keep their addresses while others are
    // added; the manager stays the owner.
    const AlchemyTable* RetrieveAlchemyTable(const Info::ItemInfo& item) const;
};

}
