/*
 * Follows the player from one place to the next: over the chart of islands, the list of squares,
 * the menu and the votes of a party, through cinemas and results to the campfire, and into and out
 * of matches. It also covers the windows that open on the way, such as letters, hints, the news
 * sheet and the daily present. A test acts on windows and then looks at requests, the record of
 * where the client asked to go, or waits with Comes until the new place has arrived. Some tests
 * change shared data, the database or the configuration, and what they put back has to be put back
 * before the next step relies on it.
 */
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/core/Community.h"
#include "gui/flashlayer/CinemaPlayer.h"
#include "gui/stageguimodule/result/MissionResult.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Party.h"
#include "practice/stage/Match.h"
#include "practice/stage/Words.h"
#include "runtime/config/Config.h"
#include "tests/gui/adventure/AdventureTest.h"
#include "tests/support/Shown.h"

namespace Kesk::Tests {

using TravelTest = AdventureTest;
using VorxenUIForCEGUI::ExpectShown;
// The path ends in a slash so that a button's name can be added. It is a std::wstring because two
// wide literals can't be joined with +.
static const std::wstring Chart = L"MirvoStageSelectBase/GroupTab/Story/ScenarioTab/Episode1/";

TEST_F(TravelTest, LicencesOpenTheChart) {
    Enter(L"square", Newcomer());
    Click(At(L"MainSquareButton/JoinStage"));
    EXPECT_TRUE(gui->IsInputLocked());
    for (const wchar_t* closed : {L"KilnButton", L"SandbankButton", L"VaultsButton"})
        EXPECT_FALSE(At(Chart + closed).IsEnabled());
    // Given on the stage while the chart is open; after Run the Kiln's button has to work without
    // the chart being opened again.
    Me().AddLicense({Hash(L"NormalScenario"), 1});
    Run();
    Click(At(Chart + L"KilnButton"));
    Save(L"gate");
    ExpectShown(At(L"MirvoStageSelectBase"), "chart");
    ExpectShown(At(L"MirvoStageSelectPointButtonMenu"), "chart-menu");
    EXPECT_TRUE(At(L"MirvoStageSelectPointButtonMenu/LevelText").GetText().ends_with(L" : 4~9"));
    Click(At(L"MirvoStageSelectPointButtonMenu/CreateStage"));
    EXPECT_FALSE(IsShown(L"MirvoStageSelectPointButtonMenu"));
    Press(Event::F2);
    // Both limits of 4~9 belong to the range: 4 and 9 are written in yellow, 3 and 10 in the
    // warning colour. The level is set in the client's state alone.
    for (auto [level, fits] : {std::pair(uint16_t(3), false), {4, true}, {9, true}, {10, false}}) {
        state->player.level = level;
        Click(At(Chart + L"KilnButton"));
        EXPECT_EQ(VorxenUIForCEGUI::GetColor(At(L"MirvoStageSelectPointButtonMenu/LevelText")),
            fits ? 0xFFFFFF00 : 0xFFF26522)
            << level;
        // A click beside the menu closes it, so that the next round opens it anew with the new
        // level.
        Click({20, 700});
        EXPECT_FALSE(IsShown(L"MirvoStageSelectPointButtonMenu"));
    }
    Click(At(Chart + L"KilnButton"));
    Click(At(L"MirvoStageSelectPointButtonMenu/QuickJoin"));
    EXPECT_TRUE(Comes([&] { return std::ranges::count(requests, L"Stage 1"); }, 3));

    const View group = At(L"MirvoStageSelectBase/GroupTab").GetTabButton(0);
    EXPECT_TRUE(group.IsVisible());
    // Taken from the client's state alone. The chart reads the licences when it is opened again,
    // and a group without an open island loses its tab.
    state->player.stageLicenses.clear();
    Key(L"SelectStage");
    EXPECT_FALSE(group.IsVisible()) << "nothing in it is open";
}

TEST_F(TravelTest, APrivateRoomInADungeonNeedsAPossibleKey) {
    Enter();
    // Three characters are refused and four are accepted. The refused key is sent with Enter and
    // the accepted one with the button, so both ways are tried.
    for (const std::wstring key : {L"abc", L"abcd"}) {
        Key(L"SelectStage");
        Click(At(Chart + L"VaultsButton"));
        Click(Row(L"MirvoStageSelectDungeonsPopup/DungeonList.TListBox", 0, 24));
        Save(L"gate-dungeon");
        ExpectShown(At(L"MirvoStageSelectDungeonsPopup"), "chart-dungeon");
        EXPECT_NE(At(L"MirvoStageSelectDungeonsPopup/DescriptionDungeon.Text").GetText(), L"");
        Click(At(L"MirvoStageSelectDungeonsPopup/CreatePrivateRoom.Button"));
        Press(Event::Enter); // does nothing yet
        Type(key);
        Save(L"gate-key");
        if (key == L"abcd") {
            Click(At(L"SecretRoomCreateWindow/Create.Button"));
            // Leaves before the checks of the refusal, which are for the short key only.
            break;
        }
        Press(Event::Enter);
        EXPECT_EQ(GetBoxText(), Message(L"JoinPrivateStage_Error_WrongPassword"));
        Press(Event::Enter);
    }
    EXPECT_TRUE(Comes([&] { return std::ranges::count(requests, L"NewStage 0 abcd"); }, 3));
    // The same window without a key: joining asks for a stage, where the private room asked for a
    // new one.
    Key(L"SelectStage");
    Click(At(Chart + L"VaultsButton"));
    Click(At(L"MirvoStageSelectDungeonsPopup/Join.Button"));
    EXPECT_EQ(requests.back(), L"Stage 0");
}

TEST_F(TravelTest, TheMenuLeadsToAnotherSquare) {
    // The status decides: the square with 4 is refused below, the one with 2 is joined. The list
    // is filled before the player enters.
    screen.session.squares = {{.Name = L"Old Quay", .Status = 4}, {.Name = L"Upper Quay", .Status = 2}};
    Enter();
    Press(Event::Escape);
    Save(L"menu");
    ExpectShown(At(L"MenuPopup"), "menu");
    Click(At(L"MenuPopup/SquareSelectButton"));
    Click(Row(L"MainSquareSelect/ServerList", 0, 30));
    Press(Event::Down); // moves the hero, not the choice
    Save(L"squares");
    ExpectShown(At(L"MainSquareSelect"), "squares");
    Click(At(L"MainSquareSelect/JoinSquare"));
    EXPECT_EQ(GetBoxText(), Message(L"UnableToJoinSquare"));
    Press(Event::Enter);
    // The second click must not close the list again, since the next line picks a row from it.
    DoubleClick(Middle(At(L"MainSquareButton/JoinSquare")));
    Click(Row(L"MainSquareSelect/ServerList", 1, 30));
    Click(At(L"MainSquareSelect/JoinSquare"));
    EXPECT_TRUE(Comes([&] { return std::ranges::count(requests, L"Square Upper Quay"); }, 3));
    std::wstring opened;
    // Keeps the connections made in the loop until the test ends. Each handler copies its command,
    // as the loop variable is gone by the time a button is clicked.
    std::vector<std::shared_ptr<void>> heard;
    for (auto command : {L"PartyList", L"PvpChannelSelect", L"WebItemShop"})
        heard.push_back(gui->commands[command].Connect([&opened, command](const auto&) { opened += command; }));
    for (auto button :
        {L"MainSquareButton/PartyList", L"MainSquareButton/JoinPvP", L"MainSquareCashShopButton/OpenShopButton"})
        Click(At(button));
    EXPECT_EQ(opened, L"PartyListPvpChannelSelectWebItemShop");
    for (auto button : {L"MenuPopup/GameExitButton", L"MenuPopup/CharacterSelectButton"}) {
        gui->ProcessCommand(L"Menu");
        Run();
        Click(At(button));
        EXPECT_FALSE(IsShown(L"MenuPopup"));
        // Leaving the game is asked about first, and F2 declines; the way to the characters is
        // taken without a question.
        if (GetBoxText() == Message(L"Stage_Ask_GameExit")) Press(Event::F2);
        else EXPECT_EQ(requests.back(), L"Characters");
    }
}

// As the windows of the party tell of it.
struct PartyRoom : VorxenUIForCEGUI::IPartyGUI {
    bool IsJoined() const override { return joined; }
    bool IsReady() const override { return ready; }
    bool IsGameStartWaiting() const override { return starting; }
    // Agrees whenever the caller lets messages be shown and refuses when it asks silently.
    bool CanStartGame(bool showMessages) override { return showMessages; } // which tell him why not
    // The comma writes the call down first and then returns startable, so a refused start leaves
    // its trace too.
    bool PrepareStart(bool choosing) override { return done += choosing ? L"choose " : L"close ", startable; }
    void ShowRoomWindow(bool shown) override { done += shown ? L"show " : L"hide "; }
    void CancelReadyIfMember() override { done += L"wait "; }
    void SetKeepRoomOnStart() override { done += L"stay "; }

    bool joined = false, ready = false, starting = false, startable = false;
    std::wstring done;
};

TEST_F(TravelTest, WhoHasOtherThingsToDoStaysAndReadsWhy) {
    PartyRoom room;
    // Offers the room to the windows for the length of the test. It is declared after room and
    // therefore ends before it.
    VorxenUIForCEGUI::Serving<VorxenUIForCEGUI::IPartyGUI> serving{room};
    auto& hero = Newcomer();
    hero.Items.Add(Hash(L"StallPermit"));
    screen.session.squares = {{.Name = L"Upper Quay", .Status = 2}};
    Enter(L"square", hero);
    // Reads the message and closes the box, so that the next refusal is not mistaken for this one.
    auto expectBox = [&](const wchar_t* message) {
        EXPECT_EQ(GetBoxText(), Message(message));
        Press(Event::Enter);
    };
    auto refuses = [&](const wchar_t* command, const wchar_t* message) {
        gui->ProcessCommand(command);
        Run();
        expectBox(message);
    };
    state->doing.shopping = true;
    refuses(L"SelectStage", L"Shop_GameStart_JoinedStore");
    refuses(L"SelectPvP", L"PvPChannelSelect_Error_Shop");
    state->doing.shopping = false;

    gui->ProcessCommand(L"SelectStage");
    Run();
    // Joined only after the chart is open, because a party would already keep the chart from
    // opening, as is tried further down.
    room.joined = true;
    Click(At(L"MirvoStageSelectBase/PasswordJoinButton"));
    expectBox(L"JoinPrivateStage_Error_Party");
    room.joined = false;
    Click(At(L"MirvoStageSelectBase/PasswordJoinButton"));
    Type(L"ember");
    Press(Event::Enter);
    EXPECT_EQ(requests.back(), L"OpenStage ember");

    room.joined = true;
    refuses(L"SelectStage", L"ShowStageSelectPopup_Error_ImpossibleStartGame");
    refuses(L"SelectPvP", L"PvPChannelSelect_Error_Party");
    // Goes through the two flags by pointer to member, which hides the fixture's state inside the
    // loop. Each flag is cleared at the end of its round, so room.ready alone tells which message
    // is due.
    for (bool PartyRoom::*state : {&PartyRoom::ready, &PartyRoom::starting}) {
        room.*state = true;
        gui->ProcessCommand(L"SelectSquare");
        Run();
        Click(Row(L"MainSquareSelect/ServerList", 0, 30));
        Click(At(L"MainSquareSelect/JoinSquare"));
        expectBox(room.ready ? L"JoinSquare_Error_PartyReadyState" : L"JoinSquare_Error_GameStartWaiting");
        room.*state = false;
    }
    room.startable = true;
    room.done.clear();
    gui->ProcessCommand(L"SelectStage");
    Run();
    Click(At(Chart + L"StepsButton"));
    EXPECT_TRUE(IsShown(L"MirvoStageSelectPointButtonMenu/StartStage")) << "he leads his party there";
    Click(At(L"MirvoStageSelectBase/CloseButton"));
    EXPECT_FALSE(IsShown(L"MirvoStageSelectPointButtonMenu"));
    gui->ProcessCommand(L"SelectSquare");
    Run();
    Click(Row(L"MainSquareSelect/ServerList", 0, 30));
    Click(At(L"MainSquareSelect/JoinSquare"));
    EXPECT_EQ(requests.back(), L"Square Upper Quay");
    // In terms of PartyRoom: PrepareStart(true), ShowRoomWindow(true), PrepareStart(false),
    // CancelReadyIfMember and SetKeepRoomOnStart, and nothing besides. An added or repeated call
    // breaks the comparison.
    EXPECT_EQ(room.done, L"choose show close wait stay ");
    room.joined = false;

    // From here on his own stall is the reason. The party is left first, as its refusals would
    // otherwise come into play.
    Use(L"StallPermit");
    refuses(L"SelectStage", L"Shop_GameStart_JoinedStore");
    refuses(L"SelectSquare", L"Store_ChangeSquare_Impossible");
    refuses(L"SelectPvP", L"PvPChannelSelect_Error_PrivateStore");
    gui->ProcessCommand(L"Menu");
    Run();
    Click(At(L"MenuPopup/CharacterSelectButton"));
    expectBox(L"Store_GoLobby_Impossible");
}

TEST_F(TravelTest, TheChartPointsAtTheIslandOfThePlayerAndAfterAVictoryAtTheNext) {
    // True when the pointer hangs over the button: less than 40 pixels to either side and less
    // than 110 above, y growing downwards. With the button at (500, 400) a pointer at (520, 330)
    // gives (20, -70) and fits; one at (500, 420) lies below and doesn't. The chart is opened and
    // closed here, so each call sees it fresh.
    auto pointsAt = [&](const wchar_t* button) {
        Key(L"SelectStage");
        const Math::Vector2 way = Middle(At(L"MirvoStageSelectBase/StageSelectPointer")) - Middle(At(Chart + button));
        Click(At(L"MirvoStageSelectBase/CloseButton"));
        return std::abs(way.x) < 40 && way.y < 0 && way.y > -110;
    };
    // The island 000101 comes last on purpose, since the victory below is won there and has to
    // move the pointer from Steps to Kiln.
    for (auto [stage, button] :
        {std::pair(L"Sandbank", L"SandbankButton"), {L"000102", L"KilnButton"}, {L"000101", L"StepsButton"}}) {
        Enter(stage);
        EXPECT_TRUE(pointsAt(button)) << StringUtil::ToUtf8(stage);
    }
    Say(L".bring Tova");
    Win();
    ASSERT_TRUE(Comes([&] { return IsShown(L"MirvoVoteStageEndPopup"); }));
    EXPECT_TRUE(pointsAt(L"KilnButton"));
    // A proposal by the companion. While it stands, the button for the same goal stays usable and
    // the one for choosing another is closed.
    Tell(GUI::FromServer::VoteStart{state->objects.FindPlayer(L"Tova")->serial, GUI::Party::Proposal::MissionClear,
        {state->place.location.StageGroupHash, 1}});
    EXPECT_TRUE(At(L"MirvoVoteStageEndPopup/VoteNextStage.Button").IsEnabled()) << "he may ask for the same";
    EXPECT_FALSE(At(L"MirvoVoteStageEndPopup/ShowSelectStageDlg.Button").IsEnabled()) << "but for nothing else";
}

TEST_F(TravelTest, AClickTellsWhomItHits) {
    Enter();
    // Holds the latest click only, so it is read right after each one.
    GUI::WorldClick hit{};
    auto heard = gui->clicked.Connect([&](const GUI::WorldClick& click) { hit = click; });
    for (auto [npc, hasGuildOffice] : {std::pair(L"Clerk", true), {L"Merchant", false}}) {
        TalkTo(npc);
        EXPECT_EQ(hit.npc, Find(npc).serial);
        EXPECT_EQ(hit.guildOffice, hasGuildOffice);
    }
    // The point is 20 pixels below the top of the merchant. Pressing there and letting go 200 to
    // the right and 100 higher must not count as a click on him.
    const Math::Vector2 merchant = gui->ToScreen(Find(L"Merchant").serial, L"Head") + Math::Vector2{0, 20};
    Drag(merchant, merchant + Math::Vector2{200, -100});
    EXPECT_EQ(hit.npc, 0u) << "who lets go elsewhere means nobody";
}

TEST_F(TravelTest, FromTheCampfireOneGoesOnToTheNextIsland) {
    Enter(L"000101");
    Win();
    ASSERT_TRUE(Comes([&] { return IsShown(L"MirvoVoteStageEndPopup"); }));
    Run();
    VorxenUIForCEGUI::ExpectShown(At(L"MirvoVoteStageEndPopup"), "campfire");
    Key(L"SelectStage");
    Click(At(Chart + L"StepsButton"));
    // On an island the menu offers a change of stage in the place where the square offers to join
    // one.
    EXPECT_TRUE(IsShown(L"MirvoStageSelectPointButtonMenu/ChangeStage"));
    EXPECT_FALSE(IsShown(L"MirvoStageSelectPointButtonMenu/QuickJoin"));
    Click(At(L"MirvoStageSelectBase/CloseButton"));
    Click(At(L"MirvoVoteStageEndPopup/VoteNextStage.Button"));
    // Levels count from 0, so the island after the first has level 1. gui is tested first because
    // it can be empty during the change.
    EXPECT_TRUE(Comes([&] { return gui && state->place.location.Level == 1; }, 5));
}

TEST_F(TravelTest, OnAnIslandAPartyVotesWhereToGo) {
    using Vote = GUI::Party::Proposal;
    Enter(L"000101");
    auto choose = [&](const std::wstring& island, const wchar_t* way) {
        Key(L"SelectStage");
        Click(At(Chart + island));
        Click(At(way));
    };
    // Without companions there is nobody to vote, and the request goes out at once.
    choose(L"StepsButton", L"MirvoStageSelectPointButtonMenu/QuickJoin");
    EXPECT_EQ(requests.back(), L"NewStage 0 ") << "he is alone";

    Say(L".bring Nils"); // who is always against it
    // The list holds the others and not himself: one after Nils, two after Bram. A vote to expel
    // needs the second, who can decide about the first.
    ASSERT_TRUE(Comes([&] { return state->party.members.size() == 1; }));
    gui->ProcessCommand(L"Menu");
    Run();
    EXPECT_FALSE(At(L"MenuPopup/KickVoteButton").IsEnabled()) << "nobody is left to vote about him";
    Click(At(L"MenuPopup/StageSelectButton"));
    ExpectShown(At(L"MirvoStageSelectBase/MirvoStageSelectPartyList"), "chart-party");
    Click(At(L"MirvoStageSelectBase/CloseButton"));
    auto& places = Database::DatabaseInstance().stageGroupManager.StageGroups.Find(Hash(L"Vaults"))->Capacity;
    // Changes the capacity in the shared database to make it differ from this island's. The former
    // value is put back before the next proposal, which would be refused as well.
    const auto former = std::exchange(places, uint16_t(3));
    choose(L"VaultsButton", L"MirvoStageSelectDungeonsPopup/Join.Button");
    EXPECT_EQ(GetBoxText(), Message(L"Party_Vote_Faield_DifferentStageCapacity"));
    Press(Event::Enter);
    places = former;
    Vote asked;
    // Reads the proposals where they arrive, at the newest session of the stage. asked is declared
    // earlier and so outlives the handler.
    Kesk::Net::Bindings bindings(server.stage.GetSessions().back().GetParser());
    bindings.On<Vote>([&](const Vote& vote) { asked = vote; });
    choose(L"StepsButton", L"MirvoStageSelectPointButtonMenu/QuickJoin");
    // The island he stands on is asked for as a new stage, another one as a change of stage.
    EXPECT_TRUE(Comes([&] { return asked == Vote{Vote::CreateStage, {Hash(L"NormalScenario"), 0}}; }, 3));
    // Nils has to have voted it down first; the second proposal is made only when no vote is
    // running.
    ASSERT_TRUE(Comes([&] { return !state->doing.voting; }));
    choose(L"VaultsButton", L"MirvoStageSelectDungeonsPopup/Join.Button");
    EXPECT_TRUE(Comes([&] { return asked == Vote{Vote::ChangeStage, {Hash(L"Vaults"), 0}}; }, 3));

    Say(L".bring Bram");
    ASSERT_TRUE(Comes([&] { return state->party.members.size() == 2; }));
    bool kicks = false;
    auto heard = gui->commands[L"VoteKick"].Connect([&](const std::wstring&) { kicks = true; });
    gui->ProcessCommand(L"Menu");
    Run();
    Click(At(L"MenuPopup/KickVoteButton"));
    EXPECT_TRUE(kicks);
}

TEST_F(TravelTest, TheLastIslandOpensAndEndsWithACinema) {
    // Loaded before entering, so that the ambience of the island can be counted at all.
    screen.system.audio->LoadSoundGroup(L"Sounds/Stage.xml");
    Enter(L"000103");
    int titles = 0;
    // The title must wait for the cinema. It is counted from here and has to come exactly once,
    // after Escape.
    auto heard = state->mission.title.Connect([&](bool) { ++titles; });
    EXPECT_TRUE(state->doing.watchingCinema && gui->IsInputLocked());
    Run(2);
    Save(L"cinema-opening");
    auto hearsCrickets = [&] { return screen.system.audio->CountPlaying(L"Ambience.Crickets") > 0; };
    EXPECT_FALSE(hearsCrickets());
    // Escape ends the cinema and gives the keys back, but must not open the menu as well.
    Press(Event::Escape);
    EXPECT_TRUE(hearsCrickets());
    EXPECT_FALSE(state->doing.watchingCinema || gui->IsInputLocked() || IsShown(L"MenuPopup"));
    EXPECT_EQ(titles, 1) << "the island is named now";
    // The display type chooses the frame window by its number, and each event also asks for the
    // former one to be removed.
    for (int frame : {1, 2}) {
        gui->EventRaised({.DisplayType = frame, .DataPath = L"Dawn", .DeletePrevEvent = 1});
        Run(2);
        EXPECT_TRUE(VorxenUIForCEGUI::GetScreen().Find(Format(L"MirvoFlashFrameType%d", frame)).IsOnScreen());
        Save(Format(L"cinema-frame%d", frame));
    }

    Win();
    ASSERT_TRUE(IsShown(L"MissionResultWindow"));
    EXPECT_EQ(state->mission.statistics.kills, 9);
    EXPECT_GT(state->mission.GetRank(), 1) << "nine of them are no record";
    Run(4);
    Save(L"result");
    // Puts other statistics into the mission, writes the texts and restores the real ones, which
    // the rest of the test still needs.
    auto texts = [&](const GUI::Mission::Statistics& play) {
        const auto own = std::exchange(state->mission.statistics, play);
        auto written = GUI::GetResultTexts(*state);
        state->mission.statistics = own;
        return written;
    };
    // The 3723.5 seconds are 1 hour, 2 minutes and 3 seconds; the half is dropped, and minutes and
    // seconds get two digits. The 10206 of money are 1 * 10000 + 2 * 100 + 6, written as gold,
    // silver and copper and once more as a plain number. The experience from matches has no text
    // of its own here.
    const std::map<std::wstring, std::wstring> expected{{L"Class", L"0"}, {L"MissionRank", L"4"},
        {L"MissionSuccess", L"1"}, {L"MissionTitle", L"스테이지 클리어"}, {L"Money", L"1골드 2실버 6코퍼"},
        {L"_root.ComboValue.text", L"3"}, {L"_root.ExpValue.text", L"4"}, {L"_root.KillMonsterValue.text", L"2"},
        {L"_root.LifeValue.text", L"3"}, {L"_root.MoneyValue.text", L"10206"}, {L"_root.SecretMaxValue.text", L"1"},
        {L"_root.SecretSearchValue.text", L"7"}, {L"_root.TimeMinuteValue.text", L"02"},
        {L"_root.TimeSecondValue.text", L"03"}, {L"_root.TimeValue.text", L"1"}};
    EXPECT_EQ(
        texts({.kills = 2, .bestCombo = 3, .exp = 4, .pvpExp = 5, .money = 10206, .secrets = 7, .seconds = 3723.5f}),
        expected);
    // Nearly emptied so that the refill at the start of the ending can be seen.
    state->objects.FindPlayer(Me().serial)->SetMpRatio(0.1f);
    ASSERT_TRUE(Comes([&] { return state->doing.watchingCinema; }));
    EXPECT_EQ(state->objects.FindPlayer(Me().serial)->mpRatio, 1);
    Run(6);
    Save(L"cinema-ending");
    // The name is looked for on the whole screen, since the cinema is not part of the stage's own
    // windows.
    EXPECT_TRUE(Comes([&] { return bool(FindText(VorxenUIForCEGUI::GetScreen(), state->player.name)); }))
        << "it is about him";
    ASSERT_TRUE(Comes([&] { return IsShown(L"MirvoVoteStageEndPopup"); }));
    Run(3);
    EXPECT_FALSE(IsShown(L"MirvoFlashFrameType0")) << "the campfire plays once";
    // He has won, but no island follows this one.
    EXPECT_FALSE(IsShown(L"MirvoVoteStageEndPopup/VoteNextStage.Button"));
    EXPECT_EQ(screen.system.audio->CountPlaying(L"Ambience.Campfire"), 1);
    Save(L"campfire");
}

TEST_F(TravelTest, WhoComesAfterTheEndSeesHowItWentAndWhatIsOpenToHim) {
    // The island is played without a client until it is over; only then does the player enter and
    // have to be told what happened.
    auto island = OpenStage(L"000101");
    Practice::Player& first = island->Join(Newcomer(L"Bob"));
    island->Enter(first);
    Practice::SayWord(first, L".win");
    first.position = island->info.LocationCenters.at(0);
    // 120 steps of 0.1 make 12 of stage time. He is put on the first location's centre beforehand,
    // as the stage doesn't end for somebody who stands elsewhere.
    for (int step = 0; step < 120; ++step) island->Step(0.1f); // it takes who stays there
    ASSERT_TRUE(island->over);
    Enter(island, Newcomer());
    ASSERT_TRUE(Comes([&] { return IsShown(L"MissionResultWindow"); }));
    EXPECT_TRUE(state->mission.success);
    ASSERT_TRUE(Comes([&] { return IsShown(L"MirvoVoteStageEndPopup"); }));
    Run();
    // The victory he is shown was won without him and doesn't open the next island to him.
    EXPECT_FALSE(IsShown(L"MirvoVoteStageEndPopup/VoteNextStage.Button"));
    Save(L"campfire-latecomer");
}

TEST_F(TravelTest, WithoutTheStagesOwnCinemasThoseOfItsEventsPlay) {
    // The setting is shared by the whole program and is set back at the end. The checks in between
    // are EXPECT, which go on after a failure; an ASSERT would return and skip that.
    Config::ConfigInstance().Set(L"cinema", L"preload", L"0");
    Enter(L"000103");
    EXPECT_FALSE(state->doing.watchingCinema);
    gui->EventRaised({.DisplayType = 1, .DataPath = L"Dawn"});
    Run(0.5f);
    EXPECT_TRUE(VorxenUIForCEGUI::GetScreen().Find(L"MirvoFlashFrameType1").IsOnScreen());
    Config::ConfigInstance().Set(L"cinema", L"preload", L"1");
}

TEST_F(TravelTest, ACinemasMusicTakesThePlaceOfTheIslands) {
    // The cinema's music and the ambience come from different groups, and a sound has to be loaded
    // to be counted.
    for (auto group : {L"Stage", L"Music"}) screen.system.audio->LoadSoundGroup(Format(L"Sounds/%s.xml", group));
    Enter(L"000103");
    auto& cinemas = MirvoBase::DisplayDatabase::Instance().StageInfo.FlashObject;
    cinemas.at(L"Dawn").BGMId = L"Bgm.PvPLoading";
    cinemas.at(L"Dawn").Sounds = {L"Ambience.Campfire"};
    gui->EventRaised({.DataPath = L"Dawn", .DeletePrevEvent = 1});
    // The first round looks while the cinema plays, the second after Escape has ended it. true
    // compares as 1, so a sound that runs twice fails too, and the island's music is the exact
    // opposite.
    for (bool plays : {true, false}) {
        Run();
        for (auto sound : {L"Bgm.PvPLoading", L"Ambience.Campfire"})
            EXPECT_EQ(screen.system.audio->CountPlaying(sound), plays);
        EXPECT_EQ(screen.system.audio->CountPlaying(L"Bgm.Hushwood"), !plays);
        Press(Event::Escape);
    }
}

TEST_F(TravelTest, OnlyWhoHasWonTheLastIslandMayWatchTheEnding) {
    auto& hero = Veteran();
    // Takes him to the square each time with the same hero, whose victory is kept in the hero and
    // not in the client that is replaced.
    auto isOffered = [&] {
        Enter(L"square", hero);
        Key(L"SelectStage");
        return IsShown(L"MirvoStageSelectBase/GroupTab/Story/ScenarioEndingButton");
    };
    EXPECT_FALSE(isOffered());
    Enter(L"000103", hero);
    Win();
    ASSERT_TRUE(isOffered());
    EXPECT_TRUE(IsShown(L"MirvoStageSelectBase/StageSelectPointer")) << "at the last island";
    Click(At(L"MirvoStageSelectBase/GroupTab/Story/ScenarioEndingButton"));
    EXPECT_TRUE(state->doing.watchingCinema);
}

TEST_F(TravelTest, ACalendarBuysOnePresentADay) {
    auto& hero = Newcomer();
    hero.Items.Add(Hash(L"LanternCalendar"));
    // The date chooses the day's row, here row 0. The windows count from 1 and the row from 0, so
    // Slot1 shows potions and Slot2 the present.
    server.getToday = [] { return DateTime::Date{2026, 5, 31}; }; // a Sunday
    auto& items = Database::DatabaseInstance();
    auto& present = items.dailyItems[0][1];
    // Exactly one full stack, so the present fits into a single free slot.
    present.SlotCount = uint16_t(items.itemInfoManager.Retrieve(present.ItemHash)->MaxCnt);
    // The swords leave a single slot free, which is checked below because every number after it
    // depends on that.
    hero.Items.Add(Hash(L"IronSword"), 12);
    auto& potions = items.dailyItems[0][0];
    // One more than a stack holds. With a stack of 20 the 21 potions need two slots, one is free,
    // and the message must ask for 1 more.
    const auto three =
        std::exchange(potions.SlotCount, uint16_t(items.itemInfoManager.Retrieve(potions.ItemHash)->MaxCnt + 1));
    Enter(L"square", hero);
    ASSERT_EQ(state->inventory.GetEmptySlotCount(), 1);
    Click(At(L"DailyItemPresent/SlotBack/Slot1"));
    Click(At(L"DailyItemPresent/SelectButton"));
    EXPECT_EQ(GetBoxText(), Message(L"DailyItem_Error_NeedMoreInventorySlot", {{L"Runtime.NeedSlot", L"1"}}));
    Press(Event::Enter);
    // The usual number fits into one slot, so the second attempt gets past the check of space.
    potions.SlotCount = three;
    Click(At(L"DailyItemPresent/ExitButton"));
    const auto& calendar = *items.itemInfoManager.Retrieve(Hash(L"LanternCalendar"));
    EXPECT_EQ(
        GetBoxText(), Message(L"DailyItem_NotAcquiredItem",
                          {{L"Runtime.ItemName", VorxenUIForCEGUI::ClientLogic::Item::GetItemDisplayName(calendar)}}));
    Press(Event::Enter);
    Use(L"LanternCalendar");
    Click(At(L"DailyItemPresent/SelectButton"));
    EXPECT_EQ(GetBoxText(), Message(L"DailyItem_Error_NotSelectedItem"));
    Press(Event::Enter);
    Click(At(L"DailyItemPresent/SlotBack/Slot1"));
    Click(At(L"DailyItemPresent/SelectButton"));
    EXPECT_NE(GetBoxText(), Message(L"DailyItem_Error_NeedMoreInventorySlot", {{L"Runtime.NeedSlot", L"2"}}));
    // F2 declines the question, so nothing is taken and he can still choose the other slot.
    Press(Event::F2);
    Click(At(L"DailyItemPresent/SlotBack/Slot2"));
    Save(L"daily-present");
    ExpectShown(At(L"DailyItemPresent"), "daily-present");
    // Taken just before the choice: a full stack must use up one slot and no more.
    int free = state->inventory.GetEmptySlotCount();
    Click(At(L"DailyItemPresent/SelectButton"));
    Press(Event::F1);
    EXPECT_EQ(state->inventory.GetEmptySlotCount(), free - 1);
    auto isAdded = [](const std::wstring& line) { return line.ends_with(GUI::SystemChatText(L"Stage_AddItem")); };
    EXPECT_EQ(std::ranges::count_if(lines, isAdded), 1) << "only the present is new";
    Use(L"LanternCalendar");
    EXPECT_EQ(GetBoxText(), Message(L"DailyItem_Error_TodayAcquired"));
    Press(Event::Enter);
    // Only the date moves on. The window has to open by itself, without the calendar being used.
    server.getToday = [] { return DateTime::Date{2026, 6, 1}; };
    EXPECT_TRUE(Comes([&] { return IsShown(L"DailyItemPresent"); })) << "at midnight";
}

TEST_F(TravelTest, TheLetterOfANewLevelWaitsForTheNextSquare) {
    auto& hero = Newcomer();
    Enter(L"000101", hero);
    // The last entry of the letters, taken from the end so that the test holds when letters are
    // added.
    const auto& [level, letter] = *MirvoBase::DisplayDatabase::Instance().PlayGuide.Letters.rbegin();
    Tell(GUI::FromServer::LevelUp{state->player.serial, level, true});
    EXPECT_FALSE(IsShown(L"MirvoPlayGuide"));
    // The letter was held back on the island and has to be shown on arrival, with both its parts.
    Enter(L"square", hero);
    for (const std::wstring& text : {letter.Letter_LeadMessage, letter.Letter_DetailMessage})
        EXPECT_TRUE(FindText(At(L"MirvoPlayGuide"), Locale::LocalizeText(text)));
    ExpectShown(At(L"MirvoPlayGuide"), "letter");
}

TEST_F(TravelTest, WhoHasNoQuestTellsWhetherOneWillCome) {
    Enter();
    const auto& hints = MirvoBase::DisplayDatabase::Instance().PlayGuide.QuestMessage;
    using Quests = GUI::QuestSystem;
    // Two of the marks share a hint: a quest that comes later and one that comes with the next
    // level are both a matter of level. The mark travels as a number in the text of the command.
    for (auto [mark, hint] : {std::pair(Quests::NoMark, &hints.AlreadyDone),
             {Quests::Later, &hints.NotProprietyQuestLevel}, {Quests::NextLevel, &hints.NotProprietyQuestLevel}}) {
        gui->ProcessCommand(Format(L"QuestGuide %d", int(mark)));
        EXPECT_TRUE(FindText(At(L"MirvoPlayGuide"), Locale::LocalizeText(*hint))) << int(mark);
        // Closed each time, so that the next hint comes from a new window and the last check finds
        // none left over.
        Click(At(L"MirvoPlayGuide/OK.Btn"));
    }
    gui->ProcessCommand(Format(L"QuestGuide %d", int(Quests::Available)));
    EXPECT_FALSE(IsShown(L"MirvoPlayGuide")) << "he has one";
}

TEST_F(TravelTest, ANewsSheetOpensAtItsFirstPageAndStopsAtBothEnds) {
    auto& hero = Newcomer();
    hero.Items.Add(Hash(L"HarbourCrier"));
    Enter(L"square", hero);
    Use(L"HarbourCrier");
    // The first click to the left finds page 1 and stays there; two to the right reach page 3, and
    // a third changes nothing.
    for (auto [button, count] :
        {std::pair(L"Left", L"1/3"), {L"Right", L"2/3"}, {L"Right", L"3/3"}, {L"Right", L"3/3"}}) {
        Click(At(Format(L"MsgActivityWindow/%sArrowButton", button)));
        EXPECT_EQ(At(L"MsgActivityWindow/Count").GetText(), count);
        // The std::wstring is needed: count is a pointer to characters, and comparing it with a
        // literal would compare addresses.
        EXPECT_EQ(At(L"MsgActivityWindow/LeftArrowButton").IsEnabled(), count != std::wstring(L"1/3"));
        EXPECT_EQ(At(L"MsgActivityWindow/RightArrowButton").IsEnabled(), count != std::wstring(L"3/3"));
    }
    EXPECT_EQ(At(L"MsgActivityWindow/Msg/Text").GetText(), Locale::LocalizeText(L"$Item.HarbourCrier.Page3$"));
    Save(L"news-sheet");
    Click(At(L"MsgActivityWindow/Ok.Button"));
    EXPECT_FALSE(IsShown(L"MsgActivityWindow"));
    Use(L"HarbourCrier");
    // It was closed on page 3 and must not remember that.
    EXPECT_EQ(At(L"MsgActivityWindow/Count").GetText(), L"1/3");
}

TEST_F(TravelTest, TheChoicesAtTheEndOfAMatchLeadToItsLobby) {
    auto ring = OpenStage(L"Tidering");
    // The rules are set before anybody enters and belong to the stage from then on.
    ring->rules = std::make_unique<Practice::Match>(*ring, Practice::Match::Limits{}, std::set<std::wstring>());
    Enter(ring, Veteran(), {1});
    gui->ProcessCommand(L"Menu");
    Run();
    for (auto button :
        {L"StageSelectButton", L"KickVoteButton", L"SquareSelectButton", L"CharacterSelectButton", L"GameExitButton"})
        EXPECT_FALSE(At(L"MenuPopup").At(L'/' + std::wstring(button)).IsEnabled()) << "nobody leaves a running match";
    // Closes the result by hand without a match being played to its end, which brings up the
    // choices directly.
    state->mission.CloseResult();
    Run();
    EXPECT_TRUE(IsShown(L"MirvoVoteStageEndPopup/VoteRematch.Button"));
    EXPECT_FALSE(IsShown(L"MirvoVoteStageEndPopup/ShowSelectStageDlg.Button"));
    Click(At(L"MirvoVoteStageEndPopup/VoteGoToPvpLobby.Button"));
    EXPECT_TRUE(Comes([&] { return std::ranges::count(requests, L"PvpLobby"); }, 3));
}

TEST_F(TravelTest, WhoWatchesAMatchOrFightsInABattlegroundMayLeave) {
    // The same button serves both, with a text of its own for the spectator and the fighter.
    // Unlike the running match above, it takes them to the lobby at once.
    for (auto [ring, watches, way] :
        {std::tuple(L"Tidering", true, L"ExitSpectator"), {L"Breakwater", false, L"ExitBattleGround"}}) {
        Enter(ring, Veteran(), {.spectator = watches});
        gui->ProcessCommand(L"Menu");
        Run();
        const View exit = At(L"MenuPopup/GameExitButton");
        EXPECT_EQ(exit.GetText(), Locale::LocalizeText(Format(L"$UI.PvP.Button.PvP_%s$", way)));
        Click(exit);
        EXPECT_EQ(requests.back(), L"PvpLobby");
    }
}

// Needs neither stage nor windows. Class 0 gets its own movie; class 2 and class 6, which lies
// beyond the three entries, get the second. With one entry left class 6 gets that one, so a
// missing second must not be reached for.
TEST(CinemaTest, AClassWithoutAMovieOfItsOwnGetsTheSecondOrTheOnlyOne) {
    MirvoBase::Info::ClassCinemaInfo cinema;
    for (const wchar_t* file : {L"first", L"second", L""}) cinema.FlashForClass.emplace_back().FlashFile = file;
    for (auto [classType, file] : {std::pair(0, L"first"), {2, L"second"}, {6, L"second"}})
        EXPECT_EQ(GUI::ChooseVariant(cinema, classType).FlashFile, file);
    cinema.FlashForClass.resize(1);
    EXPECT_EQ(GUI::ChooseVariant(cinema, 6).FlashFile, L"first");
}

}
