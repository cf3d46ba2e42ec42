/*
 * Checks how packed enchantment bits turn into item states, what operations on an item cost, how
 * table lookups answer indexes outside their ranges, and when a packed end date has passed. Bits,
 * MakeTables and MakeItem supply the input, with table values small enough to recognise in a
 * result. Describe flattens the added states to one line of text, so a comparison covers their
 * order as well as their values.
 */
#include "Info/Enchant/Enchant.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

using namespace Vorxen::Database;
using namespace Vorxen::Database::Enchant;
using Info::ActionInfo, Info::ItemInfo, Info::StateInfo;

// Reinforcement starts at bit 25, light at bit 22 and the flag for options at bit 21. Options take
// seven bits apiece from bit 0 up, so three fill bits 0 to 20 and a fourth would run into the
// flag. Light has room for 0 to 7 before it spills into reinforcement.
static EnchantBitfields Bits(
    int reinforcement, int light = 0, std::initializer_list<EnchantBitfields::IdentifyOption> options = {}) {
    uint64_t value = uint64_t(reinforcement) << 25 | uint64_t(light) << 22 | uint64_t(options.size() > 0) << 21;
    int bit = 0;
    for (auto [type, grade] : options) {
        // The type takes the low four bits and the grade the three above: {12, 7} gives 12 + 112 =
        // 124, and {1, 1} behind it gives 17 << 7 = 2176.
        value |= uint64_t(type | grade << 4) << bit;
        bit += 7;
    }
    return value;
}

static EnchantTableManager MakeTables() {
    EnchantTableManager tables;
    tables.Identify.Table.assign(99, std::vector(13, std::vector<float>{1, 2, 3, 4, 5, 6, 7, 8, 9}));
    tables.Reinforcement.Table.assign(100, std::vector(10, std::vector(6, Math::Vector3{10, 20, 30})));
    // Level 50 keeps four of its ten rows, which lets the tests tell a short table from an index
    // that is out of range for the whole table.
    tables.Reinforcement.Table[50].resize(4);
    tables.Requirement = {
        {10, 20}, {1, 2, 3}, {5, 6, 7, 8, 9}, std::vector<uint16_t>(100, 4), std::vector<uint16_t>(50, 6)};
    tables.alchemy[StringUtil::Hash(L"Ore")] = {77, 1, {{5, 2}}};
    return tables;
}

static ItemInfo MakeItem(int part, int level = 20, std::vector<ActionInfo::State> states = {}) {
    ItemInfo item;
    item.Id = L"Ore";
    item.MaxCnt = 1;
    item.EquipParts = part;
    item.EquipLv = 1;
    item.SellPrice = 30;
    item.Limits.Level = level;
    item.States = std::move(states);
    return item;
}

static ActionInfo::State Stat(const wchar_t* category) { return {{StateInfo::INCSTAT, {{L"category", category}}}}; }
static ActionInfo::State Resist(const wchar_t* type) { return {{StateInfo::RESIST, {{L"type", type}}}}; }

// The states that were added, as "marker name value" with a "!" where the value doesn't fill the gauge.
static std::wstring Describe(const ItemInfo& item, size_t first) {
    // Starting at first leaves out the states the item had before enchanting. A missing bFill
    // reads as true, so the mark needs an explicit false.
    std::wstring text;
    for (size_t i = first; i < item.States.size(); ++i) {
        const auto& params = item.States[i].params;
        bool resist = item.States[i].type == StateInfo::RESIST;
        text += Format(L"%s %s%s %g%s, ", params.text(L"marker"), resist ? L"resist" : L"",
            params.text(resist ? L"type" : L"category"), params.num(resist ? L"amount" : L"value"),
            params.flag(L"bFill") ? L"" : L"!");
    }
    return text;
}

TEST(Enchant, AddsTheStatesOfAnItem) {
    struct Case {
        ItemInfo item;
        EnchantBitfields bits;
        const wchar_t* states;
    };
    EnchantTableManager tables = MakeTables();
    // When options are flagged, the light field counts the options to apply: 1 with two options
    // yields just the first, and 7 with three yields the three. Option type 14 lies beyond the 13
    // types in the table and adds nothing, nor does reinforcement 5 at level 50, which has four
    // rows. A level of 0x10000 + 20 is looked up as 20.
    for (const auto& [item, bits, states] : std::vector<Case>{
             {MakeItem(0), Bits(0), L""},
             {MakeItem(0), Bits(3), L"reinforcement ATKMAX 10!, reinforcement ATKMIN 10!, "},
             {MakeItem(0), Bits(4), L"reinforcement ATKMAX 10!, reinforcement ATKMIN 10!, reinforcement STR 20!, "},
             {MakeItem(2), Bits(7), L"reinforcement STR 30!, reinforcement INT 20!, reinforcement DEF 10!, "},
             {MakeItem(6), Bits(7), L""},
             {MakeItem(0, 50), Bits(5), L""},
             {MakeItem(0, 0x10000 + 20), Bits(1), L"reinforcement ATKMAX 10!, reinforcement ATKMIN 10!, "},
             {MakeItem(0, 1, {Stat(L"ATKMAX"), Stat(L"ATKMIN")}), Bits(0, 2),
                 L"lightReinforcement ATKMAX 4!, lightReinforcement ATKMIN 4!, "},
             {MakeItem(0, 1, {Stat(L"STR"), Resist(L"1"), Resist(L"3"), Stat(L"LUCK")}), Bits(0, 1),
                 L"lightReinforcement STR 2!, lightReinforcement resist3 1, "},
             {MakeItem(0, 1, {Stat(L"DEF")}), Bits(0, 3), L"lightReinforcement DEF 21!, "},
             {MakeItem(0), Bits(0, 1, {{12, 7}, {1, 1}}), L"identify resist3 8!, "},
             {MakeItem(0), Bits(0, 2, {{0, 0}, {14, 1}}), L"identify ATKMAX 1!, identify ATKMIN 1!, "},
             {MakeItem(0), Bits(0, 7, {{4, 1}, {5, 1}, {6, 1}}),
                 L"identify VIT 2!, identify DEF 2!, identify MAXHP 2!, "},
         })
        EXPECT_EQ(Describe(MakeEnchantedItemInfo(item, bits, tables), item.States.size()), states);
}

TEST(Enchant, TellsWhatOperationsCost) {
    EnchantTableManager tables = MakeTables();
    struct Case {
        const char* what;
        EnchantRequirement found;
        uint32_t fee;
        std::vector<RequiredItem> items;
    };
    ItemInfo item = MakeItem(0), high = MakeItem(0, 60), higher = MakeItem(0, 100), rare = MakeItem(0);
    rare.EquipLv = 2;
    ItemInfo marked = MakeItem(0, 256 + 20); // above the low byte stands something else
    marked.EquipLv = 256 + 1;
    ItemInfo restoring =
        MakeItem(0, 1, {{{StateInfo::NOLOGIC, {{L"Fee", L"30"}}}}, {}, {{StateInfo::NOLOGIC, {{L"Fee", L"0x10"}}}}});
    // A reinforcement fee multiplies the factor for the step, the factor for EquipLv and the
    // level: 3 * 20 * 20 at reinforcement 2. A factor missing from its table counts as
    // uint32_t(-1) and the product wraps, so that times 400 is 4294966896; a missing count becomes
    // 65535. The marked item finds its factors and count by the low bytes, yet its fee uses the
    // full level, 276.
    for (const auto& [what, found, fee, items] : std::vector<Case>{
             {"reinforcement", GetReinforcementRequirement(item, Bits(2), tables), 3 * 20 * 20, {{2542204, 4}}},
             {"its table ends", GetReinforcementRequirement(item, Bits(3), tables), uint32_t(-1) * 400, {{2542204, 4}}},
             {"unknown grade", GetReinforcementRequirement(rare, Bits(0), tables), uint32_t(-1) * 20, {{2542204, 4}}},
             {"above level 99", GetReinforcementRequirement(higher, Bits(0), tables), 2000, {{2542204, 65535}}},
             {"marked", GetReinforcementRequirement(marked, Bits(2), tables), 3 * 20 * 276, {{2542204, 4}}},
             {"light", GetLightReinforcementRequirement(item, Bits(0, 1), tables), 6 * 400, {{28137202, 6}}},
             {"the last jewel", GetLightReinforcementRequirement(item, Bits(0, 4), tables), 9 * 400, {{28137204, 6}}},
             {"counts end", GetLightReinforcementRequirement(high, Bits(0), tables), 5 * 1200, {{28137201, 65535}}},
             {"appraisal", {GetIdentifyFee(item, Bits(0, 2), tables)}, 20 * 3 * 20, {}},
             {"magic", GetSellPriceRequirement(item, 0), 300, {}},
             {"more magic", GetSellPriceRequirement(item, 1ull << 37), 600, {}},
             {"restoring", GetStateFeeRequirement(restoring), 30, {}},
             {"restoring, last", GetLastStateFeeRequirement(restoring), 16, {}},
             {"restoring nothing", GetLastStateFeeRequirement(item), 0, {}},
             {"alchemy", GetAlchemyRequirement(item, tables), 77, {{5, 2}}},
             {"no recipe", GetAlchemyRequirement({}, tables), 0, {}},
         }) {
        EXPECT_EQ(found.Fee, fee) << what;
        EXPECT_EQ(found.RequiredItems, items) << what;
    }
}

TEST(Enchant, AnswersRangeErrorsWithNothing) {
    EnchantTableManager tables = MakeTables();
    EXPECT_EQ(tables.RetrieveIdentifyValue(98, 12, 8), 9);
    EXPECT_EQ(tables.RetrieveReinforceValue(99, 9, 5), (Math::Vector3{10, 20, 30}));
    tables.CashEnchant = {{{1, {}}}};
    EXPECT_TRUE(tables.GetCashEnchantInfo(1, 1).first);
    EXPECT_FALSE(tables.GetCashEnchantInfo(1, 1).second);

    // The lookups above use the highest valid indexes; the five range errors below go one past an
    // end.
    LogLines log;
    EXPECT_EQ(tables.RetrieveIdentifyValue(99, 0, 0), 0);
    EXPECT_EQ(tables.RetrieveIdentifyValue(0, 13, 0), 0);
    EXPECT_EQ(tables.RetrieveIdentifyValue(0, 0, 9), 0);
    EXPECT_EQ(tables.RetrieveReinforceValue(100, 0, 0), Math::Vector3());
    EXPECT_EQ(tables.RetrieveReinforceValue(0, 0, 6), Math::Vector3());
    EXPECT_EQ(log.Count(L"Wrong range. ["), 5);
    // Row 4 is within the ten rows a level may have, but level 50 has four, so a different message
    // names the three indexes.
    EXPECT_EQ(tables.RetrieveReinforceValue(50, 4, 0), Math::Vector3());
    EXPECT_EQ(log.Count(L"Not enough table values. [50/4/0]"), 1);
}

TEST(Enchant, KnowsExpiredItems) {
    // The year takes bits 0 to 11, the month starts at 12, the day at 16 and the hour at 21.
    auto moment = [](uint64_t year, uint64_t month, uint64_t day, uint64_t hour) {
        return year | month << 12 | day << 16 | hour << 21;
    };
    // This date lies higher in the same 64 bits, with the year from bit 38, the day from 49 and
    // the month from 54, so both kinds fit in one value.
    auto lastDay = [](uint64_t year, uint64_t month, uint64_t day) { return year << 38 | day << 49 | month << 54; };
    DateTime::Date today{2012, 6, 15};
    EXPECT_FALSE(IsExpired(today, moment(2012, 6, 15, 1)));
    EXPECT_TRUE(IsExpired(today, moment(2012, 6, 14, 23)));
    EXPECT_FALSE(IsExpired(today, lastDay(2012, 6, 15)));
    EXPECT_FALSE(IsExpired(today, lastDay(2012, 7, 1)));
    EXPECT_TRUE(IsExpired(today, lastDay(2012, 6, 14)));
    EXPECT_TRUE(IsExpired(today, lastDay(2011, 12, 31)));
    // The moment has passed but the last day hasn't, and the last day decides.
    EXPECT_FALSE(IsExpired(today, moment(2012, 6, 1, 0) | lastDay(2012, 6, 20)));
    EXPECT_THROW(IsExpired({2012, 13, 1}, lastDay(2012, 1, 1)), DateTimeException);
}

}
