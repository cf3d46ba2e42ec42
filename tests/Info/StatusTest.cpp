/*
 * Checks how base stats, item states and bundle states combine into final values, regeneration
 * entries and monster health. Calculate wraps plain lists of states in one item and one bundle and
 * applies them to Row, so the expected numbers follow from Row's values.
 */
#include "Info/Status.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Database::Info {

using State = StateBundleInfo::State;

static State Increase(const wchar_t* category, const wchar_t* value, const wchar_t* type = L"AMOUNT") {
    return {StateInfo::INCSTAT, {{L"category", category}, {L"value", value}, {L"type", type}}};
}

constexpr StatusInfo Row{.Level = 20, .Str = 100, .Int = 10, .Dex = 80, .Vit = 30, .Hp = 1000, .Mp = 200};

static StatusValues Calculate(const std::vector<State>& worn, const std::vector<State>& buffed, bool alive = true) {
    ItemInfo item;
    for (const State& state : worn) item.States.push_back({state});
    StateBundleInfo bundle{.states = buffed};
    const EquippedItem equipment[] = {{&item}};
    const StateBundleInfo* bundles[] = {&bundle};
    return CalculatePlayerStatus(Row, equipment, bundles, alive);
}

TEST(Status, AddsAmountsFirstAndThenAllRatesTogether) {
    const struct {
        const char* what;
        std::vector<State> worn, buffed;
        Stat StatusValues::*stat;
        float value, fromEquipment, fromBundles;
    } cases[] = {
        {"two rates and an amount", {Increase(L"STR", L"0.1", L"RATE"), Increase(L"STR", L"5")},
            {Increase(L"STR", L"0.1", L"RATE")}, &StatusValues::Str, 126, 15.5f, 10.5f},
        {"attack from the capped strength", {Increase(L"STR", L"520")}, {}, &StatusValues::attackMin, 166.66667f, 0, 0},
        {"dexterity in the most attack", {Increase(L"ATKMAX", L"7")}, {}, &StatusValues::attackMax, 50.33333f, 7, 0},
        {"vitality by the level's factor", {}, {Increase(L"VIT", L"10"), Increase(L"MAXHP", L"0.5", L"RATE")},
            &StatusValues::maxHp, 1590, 0, 530},
        {"weakened armour", {Increase(L"DEF", L"80"), {StateInfo::MAGICAMR, {{L"defence", L"20"}}}},
            {{StateInfo::WEAKEN, {{L"lowerRate", L"0.3"}}}}, &StatusValues::defence, 70, 100, -30},
        {"an unknown category", {Increase(L"str", L"9")}, {}, &StatusValues::Str, 100, 0, 0},
    };
    // Amounts come before rates, and rates are added, not compounded: (100 + 5) * 1.2 = 126, of
    // which the item gave 5 + 10.5. Strength 620 counts as 500, a third of which is 166.67. Ten
    // vitality at level 20 make 60 health, so (1000 + 60) * 1.5 = 1590; the 530 credited to the
    // bundle leaves out those 60.
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        Stat stat = Calculate(row.worn, row.buffed).*row.stat;
        EXPECT_NEAR(stat.value, row.value, 0.001);
        EXPECT_NEAR(stat.contribution[FromEquipment], row.fromEquipment, 0.001);
        EXPECT_NEAR(stat.contribution[FromBundles], row.fromBundles, 0.001);
    }
}

TEST(Status, TheDeadRegenerateOnlyWhereTheStateSaysSo) {
    auto regen = [](Parameters params) { return State{StateInfo::REGENHP, params}; };
    std::vector<State> states = {regen({{L"speed", L"1"}}), regen({{L"speed", L"2"}, {L"regenWhenZero", L"False"}}),
        regen({{L"speed", L"3"}, {L"regenWhenZero", L"1"}}), {StateInfo::MAGICAMR, {{L"regen", L"4"}}}};
    // Alive, the four states give an entry apiece; dead, just the one with an explicit true
    // remains, so a missing regenWhenZero counts as false here.
    EXPECT_EQ(Calculate({}, states).hpRegenList.size(), 4u);
    auto dead = Calculate({}, states, false).hpRegenList;
    ASSERT_EQ(dead.size(), 1u);
    EXPECT_EQ(dead[0].value, 3);
}

TEST(Status, ItemsAndBundlesRegenerateByPointsOrByParts) {
    for (bool byParts : {false, true}) {
        const wchar_t* type = byParts ? L"RATE" : L"AMOUNT";
        // An item keeps the kind in speed and the number in value, while a bundle keeps the kind
        // in type and the number in speed.
        const auto values = Calculate({{StateInfo::REGENHP, {{L"speed", type}, {L"value", L"2"}}}},
            {{StateInfo::REGENMP, {{L"type", type}, {L"speed", L"3"}}}});
        for (auto [entry, value] : {std::pair{values.hpRegenList.at(0), 2}, {values.mpRegenList.at(0), 3}}) {
            EXPECT_EQ(entry.value, value);
            EXPECT_EQ(entry.isRate, byParts);
        }
    }
}

TEST(Status, DamageOverTimeTicksByWholeIntervalsOfAtLeastSomeTime) {
    RegenEntry poison = Calculate({}, {{StateInfo::DOT, {{L"dps", L"10"}, {L"interval", L"0"}}}}).hpRegenList.at(0);
    float ratio = 1;
    // An interval of 0 acts as one second: 2.5 seconds make two ticks of 10, a fifth of 100, and
    // 0.5 is carried over. Another 0.4 is still short of a second, and 0.2 more completes it. The
    // entry keeps that remainder, so the three calls depend on their order.
    EXPECT_TRUE(poison.Tick(ratio, 100, 2.5f));
    EXPECT_FLOAT_EQ(ratio, 0.8f);
    EXPECT_FALSE(poison.Tick(ratio, 100, 0.4f));
    EXPECT_TRUE(poison.Tick(ratio, 0, 0.2f));
    EXPECT_FLOAT_EQ(ratio, 0.8f) << "without a maximum";
}

TEST(Status, MonstersGrowWithTheParty) {
    NonPlayerInfo npc;
    // Two more members add 200, but a party of nine gets 1700 rather than 1800, so growth stops at
    // eight.
    for (auto [size, hp] : {std::pair{1, 1000}, {3, 1200}, {9, 1700}})
        EXPECT_NEAR(CalculateNpcStatus(Row, npc, {}, true, size).maxHp.value, hp, 0.01);
    npc.States.push_back({{StateInfo::REGENHP, {{L"type", L"AMOUNT"}, {L"speed", L"7"}}}});
    EXPECT_EQ(GetNpcRegen(npc).value, 7);
}

}
