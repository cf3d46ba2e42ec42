/*
 * Switches state bundles on and off in Logic and writes down, through its listener, which of them
 * begin and end for the local player. A bundle's sort decides what it displaces: one of equal
 * category, the oldest of its group, or nothing. The object has to be added before a change to it
 * counts.
 */
#include "gui/clientlogic/ClientLogic.h"
#include "base/StringUtil.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::ClientLogic {

static StateBundleInfo Bundle(const wchar_t* name, uint8_t sort, const wchar_t* category) {
    StateBundleInfo bundle;
    bundle.name = name;
    bundle.sort = sort;
    bundle.categoryName = category;
    return bundle;
}

class ClientLogicTest : public testing::Test {
protected:
    static constexpr uint32_t Player = 7;

    ClientLogicTest() {
        logic.SetListener([this](uint32_t serial, const StateBundleInfo& bundle, int level) {
            if (serial == Player) heard += bundle.name.text + (level ? L"+ " : L"- ");
        });
        logic.AddObject(Player);
        logic.SetLocalPlayerSerial(Player);
    }

    // What is heard while these become active one after the other.
    std::wstring Activate(const std::vector<StateBundleInfo>& bundles) {
        heard.clear();
        // Adding the object anew drops what the case before left active, and does so unheard.
        // Without this, b and c of the first case would still take up places in the second.
        logic.AddObject(Player);
        for (const StateBundleInfo& bundle : bundles) logic.StateChange(Player, bundle, 1);
        return heard;
    }

    Logic logic;
    std::wstring heard;
};

TEST_F(ClientLogicTest, ReplacesTheSameCategoryOrTheOldest) {
    // c shares x with a, so a ends before c begins, and b stays. In the next case no category is
    // shared, but sort 0 is full with three, so d ends the oldest.
    EXPECT_EQ(Activate({Bundle(L"a", 0, L"x"), Bundle(L"b", 0, L"y"), Bundle(L"c", 0, L"x")}), L"a+ b+ a- c+ ");
    EXPECT_EQ(Activate({Bundle(L"a", 0, L"1"), Bundle(L"b", 0, L"2"), Bundle(L"c", 0, L"3"), Bundle(L"d", 0, L"4")}),
        L"a+ b+ c+ a- d+ ");
    EXPECT_EQ(Activate({Bundle(L"a", 3, L"1"), Bundle(L"b", 3, L"2")}), L"a+ a- b+ ") << "one at a time";
    EXPECT_EQ(Activate({Bundle(L"a", 4, L"x"), Bundle(L"b", 4, L"x")}), L"a+ b+ ") << "without limit";
    EXPECT_EQ(Activate({Bundle(L"a", 0, L"x"), Bundle(L"b", 1, L"x")}), L"a+ b+ ") << "groups don't touch";
}

TEST_F(ClientLogicTest, EndsOnlyWhatIsActive) {
    StateBundleInfo bundle = Bundle(L"a", 0, L"x");
    logic.StateChange(Player, bundle, 0);
    // The first end, for a bundle that is not active, stays unheard. Level 2 begins it just as
    // level 1 would.
    logic.StateChange(Player, bundle, 2);
    logic.StateChange(Player, bundle, 0);
    logic.StateChange(99, bundle, 1);
    EXPECT_EQ(heard, L"a+ a- ");
}

TEST_F(ClientLogicTest, LocksSkillsWhileTransformed) {
    StateBundleInfo hare = Bundle(L"hare", 0, L"x"), boar = Bundle(L"boar", 1, L"x");
    // By their sorts the two could stand side by side, as "groups don't touch" shows. The MORPH
    // state they share makes the second end the first.
    hare.states.push_back({.type = Database::Info::StateInfo::MORPH});
    boar.states = hare.states;
    logic.StateChange(Player, hare, 1);
    logic.StateChange(Player, boar, 1);
    EXPECT_EQ(heard, L"hare+ hare- boar+ ") << "one shape at a time";
    EXPECT_TRUE(logic.IsLocalPlayerUseSkillLocked());
    logic.StateChange(Player, boar, 0);
    EXPECT_FALSE(logic.IsLocalPlayerUseSkillLocked());
    // The lock must still be answerable when the player's object is gone.
    logic.RemoveObject(Player);
    EXPECT_FALSE(logic.IsLocalPlayerUseSkillLocked());
}

}
