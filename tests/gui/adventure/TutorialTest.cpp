/*
 * Plays the tutorial as a player would, with keys, clicks, chat lines and messages from the
 * server, and reads from the CEGUI windows which lesson is on the screen. Lessons are named by
 * their locale key, so no test quotes a text. Finished lessons and offered helps are kept by hero
 * name in one table of the display database. A test that skips the early lessons therefore marks
 * them as complete before its hero enters, and the tests use heroes of different names. Says
 * stands between the steps, because an answer counts for the lesson that is showing at that
 * moment.
 */
#include "gui/Tutorial/Tutorial.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/Tutorial/AddTutorial.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/QuestSystem.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Quests.h"
#include "net/protocol/stage/Trade.h"
#include "practice/stage/Mind.h"
#include "tests/gui/adventure/AdventureTest.h"
#include "tests/support/Shown.h"
#include "visuals/display/IStage.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/Window.h>

namespace Kesk::Tests {

// Many checks here are of absence, EXPECT_FALSE(Says(...)), and these spend their whole waiting
// time when they succeed. Keep their limits short.
struct TutorialTest : AdventureTest {
    TutorialTest() : AdventureTest(GUI::AddTutorial) {}

    // Waits until a box or balloon with this text has faded in.
    bool Says(const std::wstring& name, float within = 15) {
        // The key goes through the same localization as the window's text, so the comparison holds
        // in whatever language is loaded.
        std::wstring text = Locale::LocalizeText(L"$UI.Tutorial.BasicTutorial." + name + L"$");
        // Looks at the direct children of the root and tries the part /Text of each. The whole
        // text must match and be on screen, so a hidden box that still hangs in the tree doesn't
        // pass for a lesson.
        auto shows = [&](CEGUI::Window& window) {
            for (size_t i = 0; i < window.getChildCount(); ++i)
                if (View part = View(window.getChildAtIdx(i)).Find(L"/Text");
                    part.IsOnScreen() && part.GetText() == text)
                    return true;
            return false;
        };
        bool said = Comes([&] { return shows(*gui->GetRoot().Get()); }, within);
        // This time passes whether the text came or not, so even Says(name, 0) moves the game on
        // by 0.6 seconds. The result was settled before and isn't looked at again.
        Run(0.6f);
        return said;
    }

    // Neither waits nor asks whether the text is visible. StaysInFront and PointsAt use the result
    // at once, so let Says find the text first.
    View FindWords(const std::wstring& name) const {
        return VorxenUIForCEGUI::FindText(
            gui->GetRoot(), Locale::LocalizeText(L"$UI.Tutorial.BasicTutorial." + name + L"$"));
    }

    // Whether no window that is clicked covers it.
    bool StaysInFront(const std::wstring& name) const { return FindWords(name).Get()->getParent()->isAlwaysOnTop(); }

    // Whether a balloon stands over whom it speaks of.
    bool PointsAt(const wchar_t* npc, const std::wstring& name) {
        Math::Rect text = FindWords(name).GetArea();
        // The way leads from the middle of the text's lower edge to the head, and y grows
        // downwards. A text from x 300 to 400 with its bottom at 200 and a head at (360, 240) give
        // (10, 40), which passes. A head above the text gives a negative y and fails.
        Math::Vector2 way =
            gui->ToScreen(Find(npc).serial, L"Head") - Math::Vector2{(text.left + text.right) / 2, text.bottom};
        return std::abs(way.x) < 30 && way.y > 0 && way.y < 80;
    }

    // Holds the key until the hero has arrived, for 10 seconds at most. A failure is an EXPECT, so
    // the key is released even then and can't stay down for the steps that follow.
    void Walk(const std::wstring& key, const std::function<bool()>& arrived) {
        Key(key + L" pressed");
        EXPECT_TRUE(Comes(arrived, 10));
        Key(key + L" released");
        Run(0.4f);
    }

    // A reference, because the fixture is built before the test enters with its hero. A copy would
    // keep the name from before.
    const std::wstring& name = screen.session.hero.name;
    MirvoBase::Info::TutorialInfoTable& table = MirvoBase::DisplayDatabase::Instance().TutorialInfoTable;
};

// Goes from the welcome to the handed-in quest without marking a lesson beforehand, so it also
// checks that each lesson leads to the next. What the windows show is compared with the table and
// with the hero's own record at the end.
TEST_F(TutorialTest, ANewHeroIsLedThroughHisFirstQuest) {
    auto& hero = Newcomer(L"Nova");
    Enter(L"square", hero);
    ASSERT_TRUE(Says(L"Welcome"));
    Save(L"tutorial-welcome");
    Press(Event::F1);
    ASSERT_TRUE(Says(L"Walk"));
    Tap(L"R");
    ASSERT_TRUE(Says(L"Dash"));
    // One tap was enough for the lesson on walking; the dash takes two in a row.
    Tap(L"R");
    Tap(L"R");
    ASSERT_TRUE(Says(L"Islands"));

    Walk(L"U", [&] { return Me().position.z > 470; });
    Walk(L"L", [&] { return Me().position.x < 620; });
    ClickOn(L"Merchant");
    OpenNpcQuest(0);
    Click(At(L"QuestDetails/Accept.Button"));
    ASSERT_TRUE(Says(L"OpenStages", 2));
    Save(L"tutorial-stages");
    Click(At(L"MainSquareButton/JoinStage"));
    ASSERT_TRUE(Says(L"PickIsland"));
    Save(L"tutorial-chart");
    Click(At(L"MirvoStageSelectBase/GroupTab/Story/ScenarioTab/Episode1/StepsButton"));
    ASSERT_TRUE(Says(L"QuickJoin"));
    Click(At(L"MirvoStageSelectPointButtonMenu/QuickJoin"));
    // The click sends a request for the stage. The test looks for it among the requests and then
    // enters the island itself.
    ASSERT_TRUE(Comes([&] { return std::ranges::count(requests, L"Stage 0"); }, 3));

    Enter(L"000101", hero);
    ASSERT_TRUE(Says(L"Mission"));
    Save(L"tutorial-mission");
    ASSERT_TRUE(Says(L"Attack"));
    Walk(L"R", [&] { return Me().position.x > 400; });
    auto ready = [&] { return state->quests.GetQuest(Hash(L"JellyOnTheSteps"))->state == GUI::QuestSystem::Succeeded; };
    // Fights until the client's quest log says the quest has succeeded. The count of blows and the
    // check for life end the loop when that doesn't happen, and the ASSERT behind it then reports
    // it.
    for (int blow = 0; blow < 400 && !ready() && Me().IsAlive(); ++blow) {
        if (!Me().character.Quests.at(0).CurrentState && Me().character.Quests[0].Params[0] < 4) {
            auto actors = Me().stage.GetActors();
            // Takes the first living one in the stage's order, not the nearest.
            auto murkle = std::ranges::find_if(
                actors, [](auto* actor) { return actor->kind == Hash(L"Murkle") && actor->IsAlive(); });
            // With none alive the way is zero. The hero then taps L and strikes where he stands,
            // and the next round looks again.
            Math::Vector3 way = murkle == actors.end() ? Math::Vector3() : (*murkle)->position - Me().position;
            // Depth comes before width: a way of (100, 0, -50) gives D until z is within 30, and
            // then R.
            std::wstring key = std::abs(way.z) > 30 ? (way.z > 0 ? L"U" : L"D") : way.x > 0 ? L"R" : L"L";
            Key(key + L" pressed");
            // Beyond 70 the key is held for a while, up to 90 he strikes. So at 80 he does both,
            // and at 60 the key is let go at once before the blow.
            if (Math::Length(way) > 70) Run(0.2f);
            Key(key + L" released");
            if (Math::Length(way) <= 90) Tap(L"A");
        }
        Run(0.25f);
    }
    ASSERT_TRUE(ready());
    EXPECT_TRUE(table.IsTutorialComplete(name, table.Basic, 3));
    Win();
    ASSERT_TRUE(Says(L"Camp01b"));
    Save(L"tutorial-campfire");

    Enter(L"square", hero);
    // Compare the next test, where a hero of level 8 with 3000 in money does get this hint.
    EXPECT_FALSE(Says(L"ShopNear", 4)) << "without the money for a weapon";
    Run(1);
    // The window may or may not have come, so it is closed on condition; left open it could lie
    // over the merchant.
    if (IsShown(L"MirvoPlayGuide")) Click(At(L"MirvoPlayGuide/OK.Btn")); // the letter of a new level
    TalkTo(L"Merchant");
    OpenNpcQuest(0);
    Click(At(L"QuestDetails/Complete.Button"));
    EXPECT_EQ(hero.CompletedQuests[Hash(L"JellyOnTheSteps")], 1u);
    EXPECT_EQ(state->player.level, hero.Info.Level);
    for (int lesson : {0, 1, 2, 3, 6}) EXPECT_TRUE(table.IsTutorialComplete(name, table.Basic, lesson)) << lesson;
}

// One hero serves for both hints. He first has the level and the money for the shop, then is set
// back to level 1 and enters again to be led to a quest.
TEST_F(TutorialTest, TheHintsLeadToTheShopAndToAQuest) {
    for (int lesson : {0, 1}) table.SetTutorialComplete(L"Rhea", table.Basic, lesson);
    auto& hero = Newcomer(L"Rhea");
    hero.Info.Level = 8;
    hero.Money = 3000;
    Enter(L"square", hero);
    ASSERT_TRUE(Says(L"ShopNear"));
    // Follows the two commands that set and remove the guide, so an empty string means that no
    // arrow is shown.
    std::wstring arrow; // on the map
    auto shown = gui->commands[L"ShowGuide"].Connect([&](const std::wstring& place) { arrow = place; });
    auto removed = gui->commands[L"RemoveGuide"].Connect([&](const auto&) { arrow.clear(); });
    Click(At(L"MirvoTutorialMessagePopupTwoButton/LeftButton"));
    ASSERT_TRUE(Says(L"ShopArrow"));
    EXPECT_EQ(arrow, L"0 5 517 1036");
    Place({640, 0, 790});
    // From (640, 790) he goes left and then up, which brings him near 517 and 1036, the last two
    // numbers of the arrow.
    Walk(L"L", [&] { return Me().position.x < 530; });
    Walk(L"U", [&] { return Me().position.z > 950; });
    ASSERT_TRUE(Says(L"ShopStep"));
    Save(L"tutorial-shop");
    Tell(GUI::FromServer::EnterShop{state->player.serial, 1});
    ASSERT_TRUE(Says(L"ShopBuy"));
    EXPECT_TRUE(Comes([&] { return arrow.empty(); })) << "he has found it";
    Tell(GUI::FromServer::LeaveShop{state->player.serial});

    hero.Info.Level = 1;
    Enter(L"square", hero);
    Place(Find(L"Merchant").position - Math::Vector3{50, 0, 10});
    ASSERT_TRUE(Says(L"QuestNear"));
    Press(Event::Enter); // is for the chat
    Press(Event::F1);
    ASSERT_TRUE(Says(L"QuestClick"));
    EXPECT_TRUE(PointsAt(L"Merchant", L"QuestClick"));
    Save(L"tutorial-quest");
    Place(Find(L"Merchant").position - Math::Vector3{0, 0, 5}); // right in front of the merchant
    ClickOn(L"Merchant");
    ASSERT_TRUE(Says(L"QuestAccept"));
    OpenNpcQuest(0);
    Click(At(L"QuestDetails/Accept.Button"));
    ASSERT_TRUE(Says(L"QuestLog"));
    EXPECT_EQ(table.GetCreatedHelpTutorials(name), (std::vector{11, 15, 8, 7, 4}));

    Run(1);
    Click({760, 684});
    Save(L"tutorial-help");
    VorxenUIForCEGUI::ExpectShown(At(L"MirvoTutorialHelp"), "tutorial-help");
    Click(At(L"MirvoTutorialHelp/__auto_closebutton__"));
    Click({692, 684}, true); // the third from the right
    // Closing the help that was read and this click take 8 and 4 off the list. The others keep
    // their order.
    EXPECT_EQ(table.GetCreatedHelpTutorials(name), (std::vector{11, 15, 7}));
}

TEST_F(TutorialTest, WhoHasTakenAQuestIsNotAskedToTalk) {
    for (int lesson : {0, 1}) table.SetTutorialComplete(L"Moss", table.Basic, lesson);
    Enter(L"square", Newcomer(L"Moss"));
    Place(Find(L"Merchant").position - Math::Vector3{0, 0, 5});
    ASSERT_TRUE(Says(L"QuestNear"));
    // The merchant is clicked while the hint still waits for its answer, so the quest list is
    // already open when F1 accepts it.
    ClickOn(L"Merchant");
    Press(Event::F1);
    ASSERT_TRUE(Says(L"QuestClick"));
    OpenNpcQuest(0);
    Click(At(L"QuestDetails/Accept.Button"));
    EXPECT_TRUE(Says(L"QuestLog"));
    gui->ProcessCommand(L"QuestGuide 0");
    EXPECT_GT(At(L"MirvoPlayGuide").GetArea().left, At(L"NpcQuestListWindow").GetArea().right) << "his list is free";
}

TEST_F(TutorialTest, AGhostIsTaughtNothing) {
    Enter(L"000101", Newcomer(L"Wisp"));
    ASSERT_TRUE(Says(L"Attack", 20));
    Say(L".die");
    Run(1);
    // Waits longer than the lesson needs to fade, so one that came back to the dead hero would be
    // noticed too.
    EXPECT_FALSE(Says(L"Attack", 6));
    Press(Event::F1);
    EXPECT_TRUE(Says(L"Attack"));
}

TEST_F(TutorialTest, WhereNoDummyStandsTheFirstEnemyTeachesToStrike) {
    Enter(L"000102", Newcomer(L"Juno"));
    Me().stage.peaceful = true;
    Place(Find(L"Mudgrim").position - Math::Vector3{40, 0, 0});
    EXPECT_TRUE(Says(L"Enemy", 3));
}

// Tries both ends of a stage, won and lost, while the lesson on attacking is under way.
TEST_F(TutorialTest, NoLessonCoversTheResultOfAStage) {
    Enter(L"000101", Newcomer(L"Lily"));
    ASSERT_TRUE(Says(L"Attack", 20));
    Tell(GUI::FromServer::MissionClear{true, 60});
    Run(1); // it fades
    EXPECT_FALSE(Says(L"Attack", 0)) << "he has won";

    // Without lives left, F2 after the death leads to the result window instead of back into the
    // stage.
    Enter(L"000101", Newcomer(L"Moth"), {.lives = 0});
    ASSERT_TRUE(Says(L"Attack", 20));
    Say(L".die");
    Press(Event::F2);
    ASSERT_TRUE(Comes([&] { return IsShown(L"MissionResultWindow"); }));
    Run(1); // the lesson that was under way fades
    EXPECT_FALSE(Says(L"Attack", 6));
}

TEST_F(TutorialTest, TheLastIslandTeachesTheComboTheDownAttackAndTheBag) {
    auto& hero = Newcomer(L"Tess");
    hero.Info.Level = 9;
    Enter(L"000103", hero);
    Press(Event::Escape);
    ASSERT_TRUE(Says(L"Combo"));
    Press(Event::F1);
    ASSERT_TRUE(Says(L"ComboStart"));
    Tap(L"A");
    ASSERT_TRUE(Says(L"ComboChain"));
    for (int blow = 0; blow < 6; ++blow) Tap(L"A"), Run(0.1f);
    ASSERT_TRUE(Says(L"ComboDone"));
    Run(5);

    Say(L".give MurkleJelly 1");
    ASSERT_TRUE(Says(L"Bag"));
    Save(L"tutorial-bag");
    Run(7);

    Practice::Actor& hound = Find(L"Tidehound");
    // Without its mind the hound doesn't act by itself, so it stays at the 50 units where it is
    // put, and what happens to it comes from the hero's blows. Report follows the changes, so that
    // the client learns of them.
    hound.mind.reset();
    hound.status.maxHp = 1000;
    hound.position = Me().position + Math::Vector3{50, 0, 0};
    hound.Report();
    Run(1);
    EXPECT_FALSE(Says(L"DownAttack", 0)) << "it stands";
    Tap(L"B");
    ASSERT_TRUE(Says(L"DownAttack", 2));
    EXPECT_TRUE(PointsAt(L"Tidehound", L"DownAttack"));
    Save(L"tutorial-down");
    auto countMarkers = [this] {
        return gui->scene.GetScene().CountEffects(L"Display/Effect/SpaceBarPoint/SpaceBarPoint.xml");
    };
    EXPECT_EQ(countMarkers(), 1);
    bool isHit = false;
    // Connected before the key is tapped, so the hit can't be missed. The |= keeps the flag set
    // when a later hit strikes somebody else.
    auto heard = state->objects.hit.Connect([&](const auto& hit) { isHit |= hit.target.serial == hound.serial; });
    Tap(L"DOWNATTCK");
    ASSERT_TRUE(Comes([&] { return isHit; }, 3));
    Run(0.02f);
    EXPECT_EQ(countMarkers(), 0);
    EXPECT_FALSE(Says(L"DownAttack", 0)) << "it follows nobody any more";
    EXPECT_TRUE(Comes([&] { return table.IsTutorialComplete(name, table.Basic, 4); }, 3));
}

TEST_F(TutorialTest, WhoOpensTheChartByHimselfIsToldToPickAnIsland) {
    // Lesson 1 is left open on purpose: it is the one that speaks of the islands.
    table.SetTutorialComplete(L"Cato", table.Basic, 0);
    Enter(L"square", Newcomer(L"Cato"));
    ASSERT_TRUE(Says(L"Islands"));
    EXPECT_FALSE(StaysInFront(L"Islands"));
    Key(L"SelectStage");
    EXPECT_TRUE(Says(L"PickIsland", 1));
    EXPECT_TRUE(StaysInFront(L"PickIsland")) << "it points into the chart";
    Press(Event::Escape);
    EXPECT_FALSE(Says(L"PickIsland", 0)) << "he doesn't want to";
}

TEST_F(TutorialTest, ANewLevelTeachesToLearnASkillHoweverEarlyItsWindowOpens) {
    for (auto [name, isEarly] : {std::pair(L"Ada", true), {L"Ben", false}}) {
        for (int lesson : {0, 1}) table.SetTutorialComplete(name, table.Basic, lesson);
        Enter(L"square", Newcomer(name));
        Tell(GUI::FromServer::LevelUp{state->player.serial, 2, true});
        ASSERT_TRUE(Says(L"LevelUp", 1));
        // For Ada the || skips Says, so no time is spent waiting and her window opens before
        // OpenSkills is asked for. Ben waits for that text first.
        EXPECT_TRUE(isEarly || Says(L"OpenSkills", 4));
        Key(L"MagicInfo");
        EXPECT_TRUE(Says(L"LearnSkill", 1));
    }
}

TEST_F(TutorialTest, EachKindOfThingThatIsFoundHasItsHelp) {
    Enter(L"000101", Newcomer(L"Finch"));
    std::vector<int> former = table.GetCreatedHelpTutorials(name);
    // The order matters, as each item is measured against the list the former ones left. The staff
    // comes after the sword and the second potion after the first, and neither adds a help.
    for (auto [item, isNew] : {std::pair(L"MurkleJelly", false), {L"HealingPotion", true}, {L"TideChest", true},
             {L"IronSword", true}, {L"YewStaff", false}, {L"MagicPotion", false}}) {
        Say(std::wstring(L".give ") + item + L" 1");
        std::vector<int> helps = table.GetCreatedHelpTutorials(name);
        EXPECT_EQ(helps.size(), former.size() + isNew) << StringUtil::ToUtf8(item);
        former = helps;
    }
    EXPECT_TRUE(Says(L"Help01b", 0)) << "what the first button is for";
    gui->EventRaised({.Type = 10, .DisplayType = 1});
    EXPECT_FALSE(Says(L"Help01b", 0)) << "not over the fight with a boss";
}

TEST_F(TutorialTest, AHelpThatComesLiesBehindTheWindowInUse) {
    Enter(L"000101", Newcomer(L"Siskin"));
    Key(L"MagicInfo");
    // Moves the window over the point (760, 684), where the help's button lies, so the same click
    // first meets the window and later the button.
    At(L"MirvoSkillPopup").SetPosition(660, 584);
    Say(L".give HealingPotion 1");
    Run(2);
    Click({760, 684});
    EXPECT_FALSE(IsShown(L"MirvoTutorialHelp"));
    Key(L"MagicInfo");
    Run(0.5f); // no double click
    Click({760, 684});
    EXPECT_TRUE(IsShown(L"MirvoTutorialHelp"));
}

TEST_F(TutorialTest, WhateverIsNewHasItsHelp) {
    auto& hero = Newcomer(L"Lark");
    struct Case {
        const char* what;
        std::function<void()> happens;
        std::vector<int> helps;
    };
    // Compares just what a case adds, in the order it was added. A help that is already on the
    // list is filtered out, so the cases build on one another and can't be reordered freely.
    auto expect = [&](std::initializer_list<Case> cases) {
        for (const auto& [what, happens, helps] : cases) {
            const std::vector<int> former = table.GetCreatedHelpTutorials(name);
            happens();
            std::vector<int> offered = table.GetCreatedHelpTutorials(name);
            std::erase_if(offered, [&](int help) { return std::ranges::count(former, help); });
            EXPECT_EQ(offered, helps) << what;
        }
    };
    auto visit = [&](int shop) {
        // The shop is captured by value, because the returned function runs after visit has ended.
        return [this, shop] {
            Tell(GUI::FromServer::EnterShop{state->player.serial, shop});
            Tell(GUI::FromServer::LeaveShop{state->player.serial});
        };
    };
    auto rise = [&] { Tell(GUI::FromServer::LevelUp{state->player.serial, uint16_t(state->player.level + 1), true}); };
    Enter(L"square", hero);
    expect({{"the bank", visit(0), {9, 7}}, {"armour", visit(3), {8}}, {"supplies", visit(4), {}},
        {"a trade", [&] { Tell(GUI::FromServer::RequestTrade{state->objects.FindPlayer(L"Tova")->serial}); }, {17}}});
    Enter(L"000101", hero);
    expect({{"a level", rise, {12}}, {"a companion", [&] { Say(L".bring Tova"), Run(0.2f); }, {20}},
        {"the campfire", [&] { state->mission.title(true); }, {19}}});

    // Searches by the beginning of the name, since several windows of a kind can lie under the
    // root at once.
    auto find = [&](const wchar_t* name) {
        std::vector<View> found;
        for (size_t i = 0; i < gui->GetRoot().Get()->getChildCount(); ++i)
            if (View window = gui->GetRoot().Get()->getChildAtIdx(i);
                window.IsVisible() && window.GetProperty(L"Name").starts_with(name))
                found.push_back(window);
        return found;
    };
    // Without this check the loop below would pass when there is no flash at all.
    EXPECT_FALSE(find(L"AnimationFlash").empty());
    for (View flash : find(L"AnimationFlash")) EXPECT_NEAR(Middle(flash).x, 692, 10) << "where its button comes";
    Run(2);
    // The cases above have offered seven helps, but no more than three get a button. The newest,
    // on the campfire, is the one at x 692.
    EXPECT_EQ(find(L"TutorialHelpButton").size(), 3u) << "the newest";
    Click({692, 684});
    EXPECT_EQ(At(L"MirvoTutorialHelp/Count").GetText(), L"1/2");
    Click(At(L"MirvoTutorialHelp/RightArrowButton"));
    EXPECT_EQ(At(L"MirvoTutorialHelp/Page/Text").GetText(),
        Locale::LocalizeText(L"$UI.Tutorial.HelpTutorial.Campfire.Text2$"));
    EXPECT_FALSE(At(L"MirvoTutorialHelp/RightArrowButton").IsEnabled());
    Click(At(L"MirvoTutorialHelp/LeftArrowButton"));
    EXPECT_EQ(At(L"MirvoTutorialHelp/Count").GetText(), L"1/2");
    gui->EventRaised({.Type = 10, .DisplayType = 1});
    Run();
    EXPECT_FALSE(At(L"MirvoTutorialHelp").IsVisible());
    EXPECT_TRUE(find(L"TutorialHelpButton").empty()) << "nothing lies over the fight with a boss";
}

TEST_F(TutorialTest, AHintThatIsRefusedOrNotNeededDoesNotComeAgain) {
    for (const wchar_t* hero : {L"Jay", L"Robin"})
        for (int lesson : {0, 1}) table.SetTutorialComplete(hero, table.Basic, lesson);
    Enter(L"square", Newcomer(L"Jay"));
    Place(Find(L"Merchant").position - Math::Vector3{50, 0, 10});
    ASSERT_TRUE(Says(L"QuestNear"));
    // The quest's state comes from the server, without a talk to the merchant, and that alone has
    // to withdraw the hint.
    Tell(GUI::FromServer::Quest::ChangeState{Hash(L"NetsToMend"), GUI::QuestSystem::Working});
    Run(1);
    EXPECT_FALSE(Says(L"QuestNear", 2)) << "he has found a quest himself";

    Enter(L"square", Newcomer(L"Robin"));
    Place(Find(L"Merchant").position - Math::Vector3{50, 0, 10});
    ASSERT_TRUE(Says(L"QuestNear"));
    Press(Event::F2);
    Run(1);
    // QuestClick is what F1 would have led to, so a refusal must bring neither text.
    for (auto text : {L"QuestNear", L"QuestClick"}) EXPECT_FALSE(Says(text, 2));
}

// Runs GUI::Tutorial directly on a record made by hand, without texts or buttons, so the calls to
// Update, Next and Stop are the test's own.
TEST_F(TutorialTest, ASceneOfMoviesOnlyEndsAndUnlocksTheInput) {
    Enter();
    MirvoBase::Info::Tutorial record;
    record.TutorialScenes.resize(2);
    for (auto& scene : record.TutorialScenes) {
        scene.Lock = scene.MoveDlg = true;
        scene.FlashInfos.push_back(
            {.FlashPath = L"Flash/Tutorial/Pointer.swf", .ShowTime = -1, .Size = {52, 64}, .HorzAlignment = 0});
    }
    record.TutorialScenes[1].ShowTime = 0.15f;
    View page = &MirvoCEGUI::GetWindowGroup(L"Lesson");
    GUI::Tutorial lesson(record, *gui, page);
    EXPECT_EQ(lesson.Update(0.1f), lesson.Running);
    lesson.SetPosition(Math::Vector2{300, 200});
    // The movie's corner goes to the given point and its size does the rest: 300 + 52 = 352 and
    // 200 + 64 = 264.
    EXPECT_EQ(page.At(L"AnimationFlash").GetArea(), (Math::Rect{300, 200, 352, 264}));
    lesson.SetPosition({});
    EXPECT_FALSE(page.At(L"AnimationFlash").IsVisible()) << "what it follows is out of sight";
    // The second call comes before the second scene has appeared and must not skip it: the lesson
    // still runs in the loop below.
    lesson.Next();
    lesson.Next();
    // ShowTime delays the second scene by 0.15. After the first 0.1 it isn't there and the input
    // is free; after 0.2 it is, and its Lock holds.
    for (bool shown : {false, true}) {
        EXPECT_EQ(lesson.Update(0.1f), lesson.Running);
        EXPECT_EQ(gui->IsInputLocked(), shown) << "it has its time";
    }
    lesson.Next();
    EXPECT_EQ(lesson.Update(0.1f), lesson.Finished);
    EXPECT_FALSE(gui->IsInputLocked());

    GUI::Tutorial stopped(record, *gui, gui->GetRoot());
    stopped.Update(0.1f);
    // The lock is checked before the next Update, so Stop has to release it by itself.
    stopped.Stop();
    EXPECT_FALSE(gui->IsInputLocked());
    EXPECT_EQ(stopped.Update(0.1f), stopped.Finished);
}

}
