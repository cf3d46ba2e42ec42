/*
 * Checks what tooltips say and where they stand. The first test collects lines, shows them under
 * an owner's number and measures the windows it finds by their text. The others call the helpers
 * that decode texts, split money, pick fonts and read the numbers of a skill from the database,
 * without looking at the screen.
 */
#include "gui/core/ToolTip.h"
#include "Info/InfoDatabase.h"
#include "gui/core/SkillToolTip.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Shown.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

class ToolTipTest : public Tests::GuiTest {};

TEST_F(ToolTipTest, ShowsLinesInColumns) {
    ToolTipLines lines;
    // An empty text adds no line, and the result says so.
    EXPECT_FALSE(AddToolTipLine(lines, 1, 0, L"Item_Name", L""));
    // The number before the font chooses the column: 0 spans both, while 1 and 2 stand side by
    // side in one row.
    AddToolTipLine(lines, 1, 0, L"Item_Name_EquipUnique", L"Lantern Spear");
    AddToolTipLine(lines, 1, 1, L"Item_Type", L"Spear");
    AddToolTipLine(lines, 2, 2, L"Item_LimitLabel", L"Level 13\nLancer");
    AddToolTipLine(lines, 1, 0, L"Item_AddStatus", L"\nAttack 48 - 61\nStrength +6");
    AddToolTipLine(lines, 1, 0, L"NotUse_Item_Description",
        L"\nA light burns in its head. Whoever carries it is never quite alone in the fog.");
    ToolTip tip;
    screen.MoveMouse(400, 300);
    tip.Show(6, lines, 180);
    tip.Show(7, lines, 220); // from thing to thing
    screen.Run(0.1f);
    screen.Save(L"tooltip");
    // Looked up anew at each call, so it follows the box through the next Show.
    auto getBox = [] { return View(FindText(GetScreen(), L"Lantern Spear").Get()->getParent()); };
    ExpectShown(getBox(), "tooltip");
    EXPECT_GT(getBox().GetArea().top, 300) << "below the mouse";
    auto top = [](const wchar_t* text) { return FindText(GetScreen(), text).GetArea().top; };
    EXPECT_GT(top(L"Spear"), top(L"Lantern Spear") + 10);
    EXPECT_EQ(top(L"Level 13\nLancer"), top(L"Spear"));
    EXPECT_GT(top(L"\nAttack 48 - 61\nStrength +6"), top(L"Spear") + 20) << "below both columns";
    auto width = [](const wchar_t* text) { return FindText(GetScreen(), text).GetSize().x; };
    EXPECT_EQ(width(L"Lantern Spear"), 2 * width(L"Spear")) << "a column has half of it";
    // So near the lower right corner the box has no room below the mouse or to the right of it.
    screen.MoveMouse(1000, 740);
    tip.Show(7, lines, 220);
    EXPECT_LT(getBox().GetArea().bottom, 740) << "or above it, where there is room";
    EXPECT_LE(getBox().GetArea().right, 1024);
    // Only the owner can hide it: 8 changes nothing, 7 does, and then the owner is 0.
    tip.Hide(8);
    EXPECT_EQ(tip.GetOwner(), 7u);
    tip.Hide(7);
    EXPECT_EQ(tip.GetOwner(), 0u);
}

TEST_F(ToolTipTest, WritesTextsAndMoney) {
    // |n breaks the line and || is one bar; the x goes together with its bar, and so does the bar
    // at the very end.
    EXPECT_EQ(DecodeToolTipText(L"one|ntwo||three|xfour|"), L"one\ntwo|threefour");
    // A hundred copper make a silver and a hundred silver a gold: 1234567 is 123, 45 and 67.
    Money money = SplitMoney(1234567);
    EXPECT_EQ(std::tuple(money.gold, money.silver, money.copper), std::tuple(123u, 45, 67));
    Database::Info::ItemInfo item;
    item.ItemType = Database::Info::ItemInfo::Equipment;
    item.EquipLv = 2;
    EXPECT_EQ(GetItemlabelFont(&item), L"Item_Name_EquipUnique");
    item.EquipLv = 9;
    EXPECT_EQ(GetItemlabelFont(&item), L"Item_Name");
    // EquipLv is still 9, so here the type decides.
    item.ItemType = Database::Info::ItemInfo::Jewel;
    EXPECT_EQ(GetItemlabelFont(&item), L"Item_Name_Jewel");
}

TEST_F(ToolTipTest, ReadsSkillsFromTheirActions) {
    auto& skills = Database::DatabaseInstance().skillInfoManager;
    auto get = [&](const wchar_t* className, const wchar_t* group, int level, Constants::ClassType type) {
        return SkillToolTip(*skills.FindSkillGroup(className, group), uint8_t(level), type);
    };
    SkillToolTip fire = get(L"Dod", L"Fireball", 2, Constants::ClassType(3));
    EXPECT_EQ(fire.GetRequiredLevel(), 6);
    EXPECT_EQ(fire.GetHitCount(), 1);
    ASSERT_TRUE(fire.GetProjectileInfo());
    // The level picks the projectile: level 2 of the group finds Fireball2.
    EXPECT_EQ(fire.GetProjectileInfo()->Name.text, L"Fireball2");
    EXPECT_GT(fire.GetEffectValue(), 0);
    EXPECT_GT(fire.GetTotalPlayTime(), fire.GetEffectValue());
    EXPECT_EQ(SkillToolTip::GetNameKind(*skills.FindSkillGroup(L"Dod", L"Mend")), 1);

    SkillToolTip slash = get(L"Duz", L"Slash", 1, Constants::ClassType(0));
    EXPECT_FLOAT_EQ(slash.GetEffectValue(), 0.32f);
    EXPECT_EQ(slash.GetHitCount(), 0);
    // Levels 0 and 6 have nothing to play, and asking for them gives 0.
    for (int level : {0, 6}) EXPECT_EQ(get(L"Duz", L"Slash", level, Constants::ClassType(0)).GetTotalPlayTime(), 0);
}

}
