/*
 * Plays quests through their windows, from the offer over the log and the tracker to the reward,
 * and checks the client's state and the hero's record against each other. A test usually writes
 * quests, items and completed quests into the hero's record, enters the stage and then clicks as a
 * player would. The record has to be filled before Enter, since that is what the hero comes in
 * with. Some steps compare a window with a stored picture, so the clicks before them also decide
 * what it shows.
 */
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/stageguimodule/quests/QuestGlobal.h"
#include "net/protocol/stage/Display.h"
#include "runtime/audio/IAudio.h"
#include "tests/gui/adventure/AdventureTest.h"
#include "tests/support/Language.h"
#include "tests/support/Shown.h"
#include "visuals/display/IStage.h"

namespace Kesk::Tests {

using GUI::QuestSystem;
using QuestWindowsTest = AdventureTest;

// Its rows are 22 high and include the headings, so the first quest under the first heading is row
// 1.
constexpr auto QuestLog = L"QuestList/TabControl/Quests/MyQuestList.TListBox";

TEST_F(QuestWindowsTest, HandsInWithAChosenReward) {
    auto& hero = Veteran();
    hero.CompletedQuests = {
        {Hash(L"JellyOnTheSteps"), 1}, {Hash(L"ReedsAndThorns"), 1}, {Hash(L"EmbersForTheSmith"), 1}};
    // The first quest is ready to be handed in and the second is not. HarbourKey is what the first
    // one takes from the hero at the end.
    hero.Quests = {{Hash(L"TheLockedKiln"), 1, {1}}, {Hash(L"NetsToMend"), 0, {1}}};
    hero.Items.Add(Hash(L"HarbourKey"));
    // Loaded before entering, because the interface's sounds are counted below.
    screen.system.audio->LoadSoundGroup(L"Sounds/Interface.xml");
    Enter();
    const auto& scene = gui->scene.GetScene();
    auto countMarks = [&](const wchar_t* mark) {
        return scene.CountEffects(Format(L"Display/Effect/Mark/NPC_Mark/%s.xml", mark));
    };
    // Counts the mark effects in the scene itself. The green one must be gone once the quest has
    // been handed in.
    for (auto [mark, npcs] : {std::pair(L"QuGreen", 1), {L"ExGreen", 0}, {L"QuGray", 1}, {L"ExRed", 0}, {L"ExGray", 0}})
        EXPECT_EQ(countMarks(mark), npcs) << StringUtil::ToUtf8(mark);
    ClickOn(L"Smith");
    EXPECT_FALSE(IsShown(L"NpcQuestListWindow")) << "from afar";
    // Farther away than TalkTo would stand, and still the click opens the list.
    Place(Find(L"Smith").position - Math::Vector3{40, 0, 150});
    ClickOn(L"Smith");
    EXPECT_TRUE(IsShown(L"NpcQuestListWindow")) << "the figures touch in the picture";
    TalkTo(L"Smith");
    OpenNpcQuest(0);
    ASSERT_TRUE(IsShown(L"QuestDetails/Complete.Button"));
    EXPECT_EQ(At(L"QuestDetails/Info/Story").GetText(), Locale::LocalizeText(L"$Quest.TheLockedKiln.End$"));
    EXPECT_EQ(GetColor(At(L"QuestDetails/CurState.Text")), 0xFFFFFF00) << "it can be handed in";
    // Without a chosen reward the quest is not completed: a box says so, and Enter closes it.
    Click(At(L"QuestDetails/Complete.Button"));
    EXPECT_EQ(GetBoxText(), Message(L"Stage_CompleteQuest_Failed_NotSelectRewardItem"));
    Press(Event::Enter);

    Run(); // the choices have scrolled into view
    Math::Rect choices = At(L"QuestDetails/Info/Choices").GetArea();
    Click({choices.left + 66, choices.top + 24});
    Say(L".give HealingPotion 1"); // the refill keeps the choice
    Key(L"MissionInfo");
    Click(Row(QuestLog, 1, 22));
    Save(L"quests");
    ExpectShown(At(L"QuestList"), "quest-list");
    ExpectShown(At(L"NpcQuestListWindow"), "quest-npc");
    const std::wstring done = state->quests.GetQuest(Hash(L"TheLockedKiln"))->GetTitle();
    // Ends with the entry for all, so the list shows the quest again for the steps that follow.
    for (auto [filter, isListed] :
        {std::pair(1, false), {2, true}, {3, false}, {0, true}}) { // under way, ready, failed, all
        Click(At(L"NpcQuestListWindow/List.ComboBox/__auto_button__"));
        const Math::Rect list = At(L"NpcQuestListWindow/List.ComboBox/__auto_droplist__").GetArea();
        // The entries are 24 high and the first one's middle lies 16 below the top: entry 2 is
        // clicked at 16 + 48 = 64.
        Click({list.left + 40, list.top + 16 + 24 * float(filter)});
        EXPECT_EQ(bool(FindText(At(L"NpcQuestListWindow/QuestList.ItemListBox"), done)), isListed) << filter;
    }
    ExpectShown(At(L"QuestDetails"), "quests");
    for (const wchar_t* part : {L"ExpIcon", L"Gold", L"GoldCoin"})
        EXPECT_EQ(At(L"QuestDetails/Info/Reward").At(part).GetAlpha(), 1) << "it is given";
    // Read before handing in, so that the 1500 can be checked as a difference, first in the
    // client's state and then against the hero's record.
    uint32_t money = state->player.money;
    // Sounds of windows opened earlier may still be playing, so one more is expected rather than
    // exactly one.
    const int pages = screen.system.audio->CountPlaying(L"Quest.Quest_Window");
    Click(At(L"QuestDetails/Complete.Button"));
    EXPECT_EQ(screen.system.audio->CountPlaying(L"Quest.Quest_Success"), 1);
    EXPECT_EQ(screen.system.audio->CountPlaying(L"Quest.Quest_Window"), pages + 1);
    EXPECT_EQ(scene.CountEffects(L"Display/Effect/Congratulation/Congratulation.xml"), 1);
    EXPECT_EQ(countMarks(L"QuGreen"), 0) << "nothing more to hand in";
    EXPECT_EQ(Count(L"LanternGloves"), 1);
    EXPECT_EQ(Count(L"HarbourKey"), 0);
    EXPECT_EQ(state->player.money, money + 1500);
    EXPECT_EQ(state->player.money, hero.Money);
    EXPECT_FALSE(IsShown(L"QuestDetails"));

    // The completed quest has left the log, so row 1 is now a quest that can be repeated.
    Click(Row(QuestLog, 1, 22));
    Click(At(L"QuestList/Detail.Button"));
    EXPECT_EQ(At(L"QuestDetails/Repeatable.Text").GetText(), GUI::LabelText(L"QuestGlobal_RepeatQuest"));

    Place({850, 0, 320});
    EXPECT_FALSE(IsShown(L"NpcQuestListWindow") || IsShown(L"QuestDetails")) << "walked away";
}

TEST_F(QuestWindowsTest, WhoHandsInIsOfferedTheNextOfAChainUnlessHeReadsAnother) {
    auto& hero = Veteran();
    // Sets the hero back and enters again, so each part below starts alike: EmbersForTheSmith is
    // ready, its three embers are in the bag, and handing it in opens the way to TheLockedKiln.
    auto handIn = [&] {
        hero.CompletedQuests = {{Hash(L"JellyOnTheSteps"), 1}, {Hash(L"ReedsAndThorns"), 1}};
        hero.Quests = {{Hash(L"EmbersForTheSmith"), 1}, {Hash(L"NetsToMend"), 0, {1}}};
        hero.Items.Add(Hash(L"KilnEmber"), 3);
        Enter();
        TalkTo(L"Smith");
        OpenNpcQuest(0);
        Click(At(L"QuestDetails/Complete.Button"));
        EXPECT_FALSE(IsShown(L"QuestDetails"));
    };
    auto reads = [&](const wchar_t* title) {
        return IsShown(L"QuestDetails") && At(L"QuestDetails/Info/Name").GetText() == Locale::LocalizeText(title);
    };
    handIn();
    // The next quest is not offered at once; it takes a moment for the window to open again.
    Run(1.5f);
    EXPECT_TRUE(reads(L"$Quest.TheLockedKiln.Title$"));
    Save(L"quest-chain");

    // Opens another quest's details within that moment. The offer must not replace what is being
    // read.
    handIn();
    Key(L"MissionInfo");
    Click(Row(QuestLog, 1, 22));
    Click(At(L"QuestList/Detail.Button"));
    Run(1.5f);
    EXPECT_TRUE(reads(L"$Quest.NetsToMend.Title$")) << "the next one doesn't take its place";

    handIn();
    auto& texts = MirvoBase::DisplayDatabase::Instance().Quests;
    // Copied before it is removed, so the entry can be put back. The database is shared, and
    // without the entry later tests would miss this quest's texts.
    auto lost = *texts.Find(Hash(L"TheLockedKiln"));
    texts.Remove(Hash(L"TheLockedKiln"));
    // The offer now finds no texts for the quest and has to end in a message instead of a window.
    Run(1.5f);
    EXPECT_EQ(GetBoxText(), GUI::SystemChatText(L"Stage_WrongQuestInfo"));
    Press(Event::Enter);
    Run(0.5f);
    EXPECT_EQ(GetBoxText(), L"") << "once is enough";
    texts.Put(Hash(L"TheLockedKiln"), std::move(lost));
}

TEST_F(QuestWindowsTest, ASixthTickTakesTheOldestOffTheTracker) {
    const wchar_t* names[] = {
        L"JellyOnTheSteps", L"ReedsAndThorns", L"EmbersForTheSmith", L"TheLockedKiln", L"SilenceInTheWood"};
    for (const wchar_t* name : names) Veteran().Quests.push_back({Hash(name)});
    Veteran().Quests.push_back({Hash(L"NetsToMend")});
    auto& ticked = screen.session.hero.tickedQuests;
    Enter();
    EXPECT_FALSE(IsShown(L"QuestProgressDlg"));
    Key(L"MissionInfo");
    // The order of the headings depends on the language. With the errands first, the rows are
    // heading, NetsToMend, heading and the five others; otherwise the second heading comes at row
    // 6, before NetsToMend.
    bool errandFirst =
        Locale::LocalizeText(L"$QuestCategory.Errands$") < Locale::LocalizeText(L"$QuestCategory.Islands$");
    const std::wstring first = state->quests.GetQuest(Hash(errandFirst ? L"NetsToMend" : names[0]))->GetTitle();
    // The first click on the heading folds its quests away, the second brings them back.
    for (bool listed : {false, true}) {
        Click(Row(QuestLog, 0, 22, listed ? 120 : 80)); // at one place they would be a double click
        EXPECT_EQ(bool(FindText(At(QuestLog), first)), listed) << "its heading folds it";
    }
    EXPECT_NE(View(FindText(At(QuestLog), first).Get()->getParent()).GetProperty(L"TooltipText"), L"") << "the reward";
    uint32_t oldest = 0;
    for (int row = 1; row < 8; ++row) {
        // At 18 from the left the click hits the tick box. Seven rows without the heading make six
        // ticks.
        if (row != (errandFirst ? 2 : 6)) Click(Row(QuestLog, row, 22, 18)); // but for the second heading
        // Remembered right after the first tick, since the sixth one must push out exactly this
        // quest.
        if (row == 1) oldest = ticked.at(0);
        Run(0.5f);
    }
    ASSERT_EQ(ticked.size(), 5u);
    EXPECT_FALSE(std::ranges::count(ticked, oldest));

    // The quest clicked last is still selected. F1 confirms that it is given up, which takes it
    // from the six quests and also from the five ticks.
    Click(At(L"QuestList/Detail.Button"));
    Click(At(L"QuestDetails/DropQuest.Button"));
    Press(Event::F1);
    EXPECT_EQ(Veteran().Quests.size(), 5u);
    EXPECT_EQ(ticked.size(), 4u);

    Press(Event::Escape);
    Hover(At(L"QuestProgressDlg"));
    Run(0.5f);
    Save(L"quest-tracker");
    ExpectShown(At(L"QuestProgressDlg"), "quest-tracker");
    EXPECT_NE(At(L"QuestProgressDlg/Quest0").GetProperty(L"TooltipText"), L"") << "the reward";
    uint32_t second = ticked[1];
    // A right click takes a quest off the tracker. Three of four are left, numbered from 0, so
    // Quest3 has to disappear.
    RightClick(At(L"QuestProgressDlg/Quest1"));
    EXPECT_FALSE(std::ranges::count(ticked, second));
    EXPECT_FALSE(IsShown(L"QuestProgressDlg/Quest3")) << "three are left";
    // Closing the tracker removes all ticks instead of only hiding the window.
    Click(At(L"QuestProgressDlg/Close"));
    EXPECT_TRUE(ticked.empty());
    EXPECT_FALSE(IsShown(L"QuestProgressDlg"));
}

TEST_F(QuestWindowsTest, ALetterBeginsAQuestThatEndsAtTheBank) {
    auto& hero = Newcomer();
    hero.Items.Add(Hash(L"SoakedLetter"));
    Enter(L"square", hero);
    // With WrongStatus the details can be read, but the quest can't be accepted.
    Tell(GUI::FromServer::Quest::ShowDetailWindow{Hash(L"NetsToMend"), QuestSystem::WrongStatus});
    EXPECT_FALSE(At(L"QuestDetails/Accept.Button").IsEnabled()) << "he reads only what it is about";
    Press(Event::Enter);
    // Using the letter must open the offer without an error box.
    Use(L"SoakedLetter");
    EXPECT_EQ(GetBoxText(), L"");
    Run();
    ExpectShown(At(L"QuestDetails"), "quest-offer");
    for (auto [part, color] : {std::pair(L"CurState.Text", 0xFFFFFFFF), {L"Info/Objectives", 0xFFFFFF00}})
        EXPECT_EQ(GetColor(At(std::wstring(L"QuestDetails/") + part)), color) << "he may take it";
    Click(At(L"QuestDetails/Accept.Button"));
    // The letter is already in the bag, so the quest can be handed in at the bank as soon as it is
    // accepted.
    EXPECT_EQ(state->quests.CalculateQuestMark(Hash(L"Banker")), QuestSystem::HandIn);
    // A second use while the quest is under way only brings a message.
    Use(L"SoakedLetter");
    EXPECT_EQ(GetBoxText(), Message(L"AlreadyWorking"));
    Press(Event::Enter);

    std::wstring guide;
    // Keeps the last mark that the guide was told, as a number in text form. It stays valid for
    // both talks below.
    auto heard = gui->commands[L"QuestGuide"].Connect([&](const std::wstring& mark) { guide = mark; });
    TalkTo(L"Banker");
    EXPECT_EQ(guide, std::to_wstring(QuestSystem::HandIn)) << "what a newcomer is told about it";
    OpenNpcQuest(0);
    Click(At(L"QuestDetails/Complete.Button"));
    // Handing in takes the letter and gives the calendar.
    EXPECT_EQ(Count(L"SoakedLetter"), 0);
    EXPECT_EQ(Count(L"LanternCalendar"), 1);
    Save(L"play-guide");
    TalkTo(L"Herald");
    EXPECT_EQ(guide, std::to_wstring(QuestSystem::NoMark));
    EXPECT_FALSE(IsShown(L"NpcQuestListWindow")) << "he has nothing for a newcomer";
}

TEST_F(QuestWindowsTest, AWardWhoFallsFailsTheQuest) {
    Veteran().Quests = {{Hash(L"LostAtLowTide")}};
    Enter(L"Sandbank");
    Save(L"sandbank");
    // The quest depends on this actor's survival.
    Find(L"Apprentice").Kill();
    Run(3);
    // Winning the stage and gaining experience afterwards must not turn the failed quest into a
    // completed one.
    Say(L".win");
    Say(L".xp 9000");
    Run(3);
    EXPECT_EQ(state->quests.GetQuest(Hash(L"LostAtLowTide"))->state, QuestSystem::Failed);
}

TEST_F(QuestWindowsTest, AFailedQuestIsGivenUp) {
    Veteran().Quests = {{Hash(L"LostAtLowTide"), QuestSystem::Failed, {2, 1}}};
    Enter();
    Key(L"MissionInfo");
    // Nothing is selected in the log yet, so the button answers with a message instead of the
    // details.
    Click(At(L"QuestList/Detail.Button"));
    EXPECT_EQ(GetBoxText(), Message(L"Stage_NotSelectQuest"));
    Press(Event::Enter);
    DoubleClick(Row(QuestLog, 1, 22));
    Save(L"quest-failed");
    ExpectShown(At(L"QuestDetails"), "quest-failed-details");
    ExpectShown(At(L"QuestList"), "quest-failed");
    Click(At(L"QuestDetails/Close.Button"));
    EXPECT_FALSE(IsShown(L"QuestDetails"));
    // Closing the details keeps the selection, so the button now opens them again.
    Click(At(L"QuestList/Detail.Button"));
    EXPECT_EQ(GetColor(At(L"QuestDetails/CurState.Text")), 0xFFFF3300);
    Click(At(L"QuestList/TabControl").GetTabButton(1));
    EXPECT_EQ(At(L"QuestList/TabControl/Mission/MissionText.Text").GetText(),
        Locale::LocalizeText(state->place.info->MissionDescription));
    // A mission notice during the play replaces the place's own description, even while the tab is
    // open.
    state->notices.message(GUI::FromServer::DisplayText::Mission, L"Find the way out");
    EXPECT_EQ(At(L"QuestList/TabControl/Mission/MissionText.Text").GetText(), L"Find the way out");
    EXPECT_FALSE(IsShown(L"QuestDetails/Accept.Button"));
    Click(At(L"QuestDetails/DropQuest.Button"));
    // Confirms the question whether to give the quest up; a failed quest can be dropped like any
    // other.
    Press(Event::F1);
    EXPECT_TRUE(Veteran().Quests.empty());
}

TEST_F(QuestWindowsTest, AQuestNamesAllThatItAsksForAndGives) {
    // The expected texts are English. The language is set back at the end, since it would
    // otherwise stay for the tests that follow.
    SetLanguage(L"English");
    Enter(L"square", Newcomer());
    QuestSystem::Record record;
    // The two objectives match the params 9 and 0 by position. Nine defeats of four are shown as 4
    // / 4, and the one to protect has no count. Names come from the display data, so Apprentice
    // reads Pim.
    record.Objectives = {{L"DefeatNpcs", {.Targets = {Hash(L"Murkle")}, .Count = 4}},
        {L"ProtectNpc", {.Targets = {Hash(L"Apprentice")}, .Count = 1}}};
    // A hundred of each coin make one of the next: 12345 is 1 gold, 23 silver and 45 copper. A
    // newcomer has no embers, hence 0 / 3.
    record.CompleteCondition = {
        .Level = 7, .PvpLevel = 2, .Life = 3, .Money = 12345, .Items = {{Hash(L"KilnEmber"), 3}}};
    // A single item is named without a number, five potions with [5]. The embers, whose last field
    // is true, are left out of the text, and experience is named without its amount.
    record.CompleteReward = {.Exp = 450,
        .Money = 800,
        .Items = {{Hash(L"BrassRing"), 1}, {Hash(L"HealingPotion"), 5}, {Hash(L"KilnEmber"), 3, 0, true}},
        .SelectableItems = {{Hash(L"LanternHelm"), 1}}};
    // Only points to the record, which therefore has to outlive it.
    const QuestSystem::QuestInfo quest{.info = &record, .state = QuestSystem::Working, .params = {9, 0}};
    auto name = [](const wchar_t* item) {
        return VorxenUIForCEGUI::ClientLogic::Item::GetItemDisplayName(
            *VorxenUIForCEGUI::ClientLogic::Item::GetItemInfo(Hash(item)));
    };
    EXPECT_EQ(GUI::GetQuestObjectiveText(quest, state->inventory),
        L"[Murkle] 4 / 4\n[Pim] must survive\n[" + name(L"KilnEmber") +
            L"] 0 / 3\nReach level [7]\nReach PvP level [2]\nLives to keep (3)\n"
            L"Money needed (1[gold] 23[silver] 45[copper])\n");
    EXPECT_EQ(GUI::GetQuestRewardText(quest), L"[Reward]\n" + name(L"BrassRing") + L"\n" + name(L"HealingPotion") +
                                                  L"[5]\n\n[Choose one]\n" + name(L"LanternHelm") +
                                                  L"\n\n0[gold] 8[silver] 0[copper]\n\nExperience");
    SetLanguage(L"Korean");
}

}
