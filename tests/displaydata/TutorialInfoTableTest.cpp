/*
 * Checks the record of tutorials that a character has completed or been offered, and the look-ups
 * of tutorial data. The first test takes the record through a save, a load into a second table and
 * the removal of the character, so what it reads there has come from storage. The second fills a
 * table by hand and shows that failed look-ups are logged and leave the table as it was.
 */
#include "displaydata/TutorialInfoTable.h"

#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

using Vorxen::MirvoBase::Info::TutorialInfoTable;
using enum TutorialInfoTable::Kind;

TEST(TutorialInfoTable, RemembersWhatEachCharacterHasSeen) {
    TemporaryFolder folder;
    TutorialInfoTable table;
    // Nothing has been saved in the new folder yet, so the history starts out empty.
    table.LoadTutorialCompleteTable();
    const std::wstring ana = L"Ana";
    EXPECT_TRUE(table.IsHelpHistoryEmpty(ana));

    for (int help : {4, 4, 5}) table.AddCreatedHelpTutorial(ana, help);
    table.SetTutorialComplete(ana, Basic, 7);
    // Completing a help tutorial takes one offer of it away: 4, 4, 5 becomes 4, 5.
    table.SetTutorialComplete(ana, Help, 4);
    table.SetTutorialComplete(ana, Combo, 5); // leaves the help of this number
    table.SaveTutorialCompleteTable();

    TutorialInfoTable loaded;
    loaded.LoadTutorialCompleteTable();
    EXPECT_TRUE(loaded.IsTutorialComplete(ana, Basic, 7));
    EXPECT_TRUE(loaded.IsTutorialComplete(ana, Basic, -4)) << "the same as 7";
    EXPECT_FALSE(loaded.IsTutorialComplete(ana, Basic, 4));
    EXPECT_FALSE(loaded.IsTutorialComplete(ana, Help, 3));
    EXPECT_EQ(loaded.GetCreatedHelpTutorials(ana), (std::vector{4, 5})) << "4 was offered twice and read once";
    EXPECT_FALSE(loaded.IsHelpHistoryEmpty(ana));

    loaded.AddCreatedHelpTutorial(ana, 6);
    // An offer is enough for a help tutorial to count as complete. The kinds are kept apart, so
    // the basic tutorial 6 stays open.
    EXPECT_TRUE(loaded.IsTutorialComplete(ana, Help, 6)) << "offered";
    EXPECT_FALSE(loaded.IsTutorialComplete(ana, Basic, 6));

    EXPECT_FALSE(loaded.IsTutorialComplete(L"Ben", Basic, 7));
    loaded.ForgetCharacter(ana);
    // There is no save in between, so this shows that the character is gone from the stored record
    // too, not just from memory.
    loaded.LoadTutorialCompleteTable();
    EXPECT_TRUE(loaded.IsHelpHistoryEmpty(ana));
    EXPECT_FALSE(loaded.IsTutorialComplete(ana, Basic, 7));
}

TEST(TutorialInfoTable, LookUpsAddNothing) {
    TutorialInfoTable table;
    table.TutorialInfos[3].Level = 8;
    table.ComboTutorialInfos[0][2].Level = 9;
    EXPECT_EQ(table.GetTutorialLevel(Basic, 3), 8);
    // The combo tutorials are kept by class and then by index, yet the level is found from the
    // index alone. An unknown index or the wrong kind gives level 0.
    EXPECT_EQ(table.GetTutorialLevel(Combo, 2), 9);
    EXPECT_EQ(table.GetTutorialLevel(Help, 3), 0);
    EXPECT_EQ(table.GetTutorialLevel(Basic, 4), 0);

    LogLines log;
    EXPECT_FALSE(table.GetBasicTutorialInfo(4));
    EXPECT_FALSE(table.GetComboTutorialInfo(0, 1));
    // Class 1 has no entries at all, which is logged differently from a missing index within a
    // known class.
    EXPECT_FALSE(table.GetComboTutorialInfo(1, 2));
    EXPECT_EQ(log.Count(L"There is not Tutorial :: Index:4"), 1);
    EXPECT_EQ(log.Count(L"There is not ComboTutorial :: Class:0, Index:1 "), 1);
    EXPECT_EQ(log.Count(L"There is not ComboTutorial :: Class:1"), 1);
    // One basic tutorial and one class, as filled in above. A look-up with operator[] would have
    // added index 4 or class 1.
    EXPECT_EQ(table.TutorialInfos.size() + table.ComboTutorialInfos.size(), 2u);

    Vorxen::MirvoBase::Info::HelpTutorial help{.Infos = {{L"Title", L"Text"}}};
    // Page 1 is past the end and page -1 before the start. Both read as empty text.
    EXPECT_EQ(help.GetPageTitle(0) + help.GetPageText(0) + help.GetPageText(1) + help.GetPageTitle(-1), L"TitleText");
}

}
