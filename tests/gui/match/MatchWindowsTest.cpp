/*
 * Follows a team match through its windows, from the wait box over score, praise and revival to
 * the result and the vote on what comes next. A practice server plays the match; its messages, or
 * ones injected with Tell, change the client's state, and the tests then read windows, effects,
 * sounds and pixels. The usual order is Open for the stage and its three residents, Join for the
 * hero, Fell for kills and AwaitResult for the end. Tests that enter without Open leave the
 * fixture's stage and fighter pointers null.
 */
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"
#include "gui/stageguimodule/match/AddMatch.h"
#include "gui/stageguimodule/match/PvpResultPopup.h"
#include "gui/stageguimodule/result/AddResult.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Match.h"
#include "net/protocol/stage/Objects.h"
#include "practice/stage/Match.h"
#include "stagerenderer/Object.h"
#include "stagerenderer/StageRenderer.h"
#include "tests/screen/Pixels.h"
#include "tests/stage/StageTest.h"
#include "tests/support/Language.h"
#include "tests/support/Shown.h"
#include "visuals/display/IStage.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Gives the same image for whatever guild is asked about, so the saved pictures do not depend on
// guild data.
struct Marks : IGuildGUI {
    std::wstring GetGuildMarkImage(int) const override { return L"Mirvo/glyph-letter"; }
};

// The veteran Warden and Tova in blue, against Bram and Nils. The residents stand still; blows are the test's.
class MatchWindowsTest : public Tests::StageTest {
protected:
    // The language is fixed because the tests compare words on screen, such as "Victory" and
    // "Total : 2".
    MatchWindowsTest() : StageTest({AddMatch, AddResult}) { Tests::SetLanguage(L"English"); }

    // Puts Practice::Match in place as the rules before anybody arrives. The limits are the goal
    // in kills, then the time: {2, 300} ends with the second kill, {9, 3} by the clock. The order
    // of arrival matters, since the spectator's list shows Tova, Bram and Nils in this order.
    void Open(const wchar_t* stageId, Practice::Match::Limits limits = {}) {
        stage = OpenStage(stageId);
        stage->rules = std::make_unique<Practice::Match>(*stage, limits, std::set<std::wstring>());
        tova = &stage->Bring(Practice::Tova, {Match::Blue});
        bram = &stage->Bring(Practice::Bram, {Match::Red});
        nils = &stage->Bring(Practice::Nils, {Match::Red});
        // Set anew in each frame, so the residents stay peaceful however long a test runs.
        eachFrame = [this](float) { stage->peaceful = true; };
    }

    // Needs Open first. It waits until the client, not just the server, knows of the start and of
    // three fighters; "at least" lets the same check serve a hero who fights and one who watches.
    // A failed ASSERT leaves this helper but not the calling test.
    void Join(Practice::Seat seat = {Match::Blue}) {
        Enter(stage, Veteran(), seat);
        ASSERT_TRUE(Comes([&] { return state->match.started && state->match.fighters.size() >= 3; }));
        Run();
    }

    // The victim may still be down from the last blow, so his return is awaited first; this lets a
    // loop fell Bram and Nils by turns. A fighter passed as his own killer dies by his own hand.
    void Fell(Practice::Player& victim, Practice::Player& killer) {
        ASSERT_TRUE(Comes([&] { return victim.IsAlive(); }));
        victim.Kill(&killer);
        Run();
    }

    // As "06:03".
    std::wstring ReadPoints() const {
        // Each digit is a window of its own, and the last character of its image name is the
        // figure it shows. Units the display lacks are skipped, so a death match reads "06:03"
        // with two digits a side and a battleground "001:000" with three.
        View display = At(state->place.IsBattleGround() ? L"PvpPointDisplayBattleGround" : L"PvpPointDisplay");
        std::wstring read;
        for (const wchar_t* team : {L"/BlueTeamScore", L"/RedTeamScore"}) {
            for (int unit : {100, 10, 1})
                if (View digit = display.At(team).Find(Format(L"/Score%dUnit", unit)))
                    read += digit.GetProperty(L"Image").back();
            read += L':';
        }
        // The loop puts a colon after both teams; the last one is cut off.
        return read.substr(0, read.size() - 1);
    }

    std::wstring ReadVerdict(const std::wstring& team) const {
        return At(L"PvPResult/Sheet/Back.Image/" + team + L"TeamResult/Text").GetText();
    }

    // From the spectator's list, whose first line is the free camera.
    void Follow(int line) {
        Click(At(L"SpectatorMainSideBar/ComboBox/__auto_button__"));
        Math::Rect list = At(L"SpectatorMainSideBar/ComboBox/__auto_droplist__").GetArea();
        Click({list.left + 40, list.top + 16 + 24 * float(line)});
    }

    int CountEffects(const std::wstring& effect) const { return gui->scene.GetScene().CountEffects(effect); }

    // The result, with the hero in the pose that fits: he has no other one here.
    void AwaitResult(bool cheers) {
        // The file of the pose that does not fit is emptied while the result comes up, so a hero
        // who cheers at a defeat would have no animation. The database is shared by the whole
        // process, hence the copy that is put back afterwards.
        auto& poses = MirvoBase::DisplayDatabase::Instance().CharacterInfos.at(Constants::Duz);
        const auto both = poses;
        (cheers ? poses.MissionClearFailedAnimationFile : poses.MissionClearSuccessAnimationFile).clear();
        ASSERT_TRUE(Comes([&] { return At(L"PvPResult/Sheet").IsOnScreen(); }));
        poses = both;
        const View hero = At(L"PvPResult/Sheet/Character/VT");
        // Draws the hero's place with him and without him. If both pictures were equal, he would
        // not be visible on the sheet at all, which a check of the window alone would miss.
        auto look = [&](bool shown) {
            hero.SetVisible(shown);
            for (int frame = 0; frame < 2; ++frame) Draw();
            return Tests::ReadPixels(screen, hero.GetArea());
        };
        EXPECT_TRUE(look(true) != look(false));
        // The operands of != may be evaluated in either order, so the hero could have been left
        // hidden.
        hero.SetVisible(true);
    }

    // Whether its movie writes some numbers below the board, not their long names.
    bool TellsOfExperience() {
        // Looks at a strip 14 pixels high and takes it as written when more than 10 pixels have a
        // second-lowest byte above 200. Numbers must light up the right strip, while the left one,
        // where long names would reach, stays dark.
        auto isWritten = [&](float left, float right) {
            return std::ranges::count_if(Tests::ReadPixels(screen, {left, 660, right, 674}),
                       [](uint32_t pixel) { return (pixel >> 8 & 255) > 200; }) > 10;
        };
        return isWritten(740, 900) && !isWritten(685, 715);
    }

    Marks marks;
    // Declared after marks, so it is built from a finished object and destroyed before it.
    Serving<IGuildGUI> guild{marks};
    std::shared_ptr<Practice::Stage> stage;
    // Set by Open. They point at players of the stage, so one who was removed must not be used
    // through them again.
    Practice::Player *tova = nullptr, *bram = nullptr, *nils = nullptr;
};

TEST_F(MatchWindowsTest, ADeathMatchGoesOnUntilATeamHasNoLivesLeft) {
    Open(L"Tidering");
    Join();
    EXPECT_FALSE(At(L"PvPWaitBox").IsVisible());
    // Two fighters a side with three lives each make 6. Bram and Nils then cost red two lives, and
    // Tova's own death costs blue one: 05:04.
    EXPECT_EQ(ReadPoints(), L"06:06");
    Tests::LogLines log;
    Fell(*bram, Me());
    EXPECT_FALSE(At(L"KillImpactDisplay").IsVisible());
    Fell(*nils, Me());
    EXPECT_TRUE(At(L"KillImpactDisplay").IsVisible());
    EXPECT_EQ(log.Count(L"DoubleKill.swf"), 1);
    Fell(*tova, *tova);
    EXPECT_EQ(ReadPoints(), L"05:04");
    Run(0.3f);
    Save(L"match-double-kill");

    gui->ProcessCommand(L"Tab");
    Run();
    // Counts kills, Bram and Nils; Tova's death by his own hand adds nothing to either.
    EXPECT_EQ(At(L"PvPState/BlueTeam/Total").GetText(), L"Total : 2");
    Save(L"match-board");
    ExpectShown(At(L"PvPState"), "match-board");
    // These are the hero's kills three to six: the third is the triple, and the fourth, fifth and
    // sixth each show the ultra movie. The double stays at one, and Tova's death in between does
    // not break the row. Red's six lives are then spent, which ends the match.
    for (auto* foe : {bram, nils, bram, nils}) Fell(*foe, Me());
    for (auto [movie, times] : {std::pair(L"DoubleKill.swf", 1), {L"TripleKill.swf", 1}, {L"UltraKill.swf", 3}})
        EXPECT_EQ(log.Count(movie), times);
    EXPECT_FALSE(At(L"PvPState").IsVisible()) << "though Tab is still held";

    AwaitResult(true);
    EXPECT_TRUE(At(L"PvpPointDisplay").Get()->isInFront(*At(L"PvPResult").Get())) << "the score stays in sight";
    Run(0.5f);
    EXPECT_EQ(ReadPoints(), L"05:00");
    EXPECT_EQ(ReadVerdict(L"Blue"), L"Victory");
    Tell(FromServer::XpGain{0, int32_t(Me().serial), 10});
    EXPECT_EQ(At(L"PvPResult/Sheet/Character/GoldRewardRate/Cooper").GetText(), L"60") << "as on the board beside it";
    Save(L"match-victory");
    ExpectShown(At(L"PvPResult"), "match-victory");
    EXPECT_TRUE(TellsOfExperience());
    const View rate = At(L"PvPResult/Sheet/Character/GoldRewardRate");
    // With two digits the percent sign has to close up to the second, within 10 pixels, instead of
    // leaving a gap.
    EXPECT_NEAR(rate.At(L"/Percent").GetArea().left, rate.At(L"/Digit2").GetArea().right, 10) << "74 %";
    Click(At(L"PvPResult/Sheet/Out.Button"));
    Save(L"match-what-next");
    ExpectShown(At(L"MirvoVoteStageEndPopup"), "match-what-next");
    // The board can still be called up over the vote, and letting go of the key closes it again.
    for (auto [command, isShown] : {std::pair(L"Tab", true), {L"TabReleased", false}}) {
        gui->ProcessCommand(command);
        EXPECT_EQ(At(L"PvPState").IsVisible(), isShown);
    }
    Click(At(L"MirvoVoteStageEndPopup/VoteRematch.Button"));
    // The rematch loads a stage anew, and gui can be null meanwhile, so it is tested before the
    // state is looked at.
    ASSERT_TRUE(Comes([&] { return gui && !state->mission.ended && state->match.started; })) << "Nils was outvoted";
    // Blue has two fighters with three lives again, red has Bram's three alone.
    EXPECT_EQ(ReadPoints(), L"06:03") << "and has gone";
    EXPECT_FALSE(At(L"MirvoVoteStageEndPopup").IsVisible());
}

TEST_F(MatchWindowsTest, InABattlegroundTheFallenComeBackUntilTheGoalIsReached) {
    Open(L"Breakwater", {2, 300});
    Join({Match::Red});
    Fell(Me(), *tova);
    // Here the score counts kills, not lives left. The hero is red this time, so his death gives
    // blue, read first, its point.
    EXPECT_EQ(ReadPoints(), L"001:000");
    EXPECT_EQ(lines.back(), SystemChatText(L"Stage_PvpDead_ReSponeMessage"));
    Run(2.4f);
    EXPECT_TRUE(At(L"PvpBattleGroundRevivalMessage").IsVisible());
    for (auto [sound, times] : {std::pair(L"CoinRebirthWindow", 1), {L"CoinRebirthCountDown", 3}})
        EXPECT_EQ(std::ranges::count(sounds, sound), times);
    Save(L"match-countdown");
    EXPECT_TRUE(Comes([&] { return !state->player.dead; }));
    EXPECT_FALSE(At(L"PvpBattleGroundRevivalMessage").IsVisible());

    Fell(Me(), *tova);
    AwaitResult(false);
    // The second kill reached the goal, so the dead hero is not promised a return.
    EXPECT_FALSE(At(L"PvpBattleGroundRevivalMessage").IsVisible());
    EXPECT_EQ(ReadVerdict(L"Red"), L"Defeat");
    state->mission.statistics.pvpExp = 3;
    // The rate follows from the value beside it, 10 of 40 being 25 %, while the room's own figure
    // is the 3 set above.
    EXPECT_EQ(
        GetPvpExpTexts(*state), (std::map<std::wstring, std::wstring>{{L"_root.PvpExpRate.text", L"25"},
                                    {L"_root.PvpExpValue.text", L"10/40"}, {L"_root.PvpRoomExpValue.text", L"3"}}));
    // Once the result is up, neither a fighter's leaving nor a late death may change it: the score
    // stays 002:000, and the board keeps the two kills of Tova, who is gone.
    stage->Remove(*tova);
    Tell(FromServer::Pvp::PlayerDie{bram->serial, 0});
    EXPECT_EQ(ReadPoints(), L"002:000") << "frozen";
    EXPECT_EQ(At(L"PvPResult/Sheet/Back.Image/Board/PvPState/BlueTeam/Total").GetText(), L"Total : 2") << "Tova's";
    Save(L"match-defeat");
    ExpectShown(At(L"PvpPointDisplayBattleGround"), "match-defeat");
    // Nobody clicks the Out button here; the vote has to open by itself.
    ASSERT_TRUE(Comes([&] { return At(L"MirvoVoteStageEndPopup").IsVisible(); }, 30))
        << "the movie's end leads on, too";
    Click(At(L"MirvoVoteStageEndPopup/VoteGoToPvpLobby.Button"));
    EXPECT_EQ(requests, std::vector<std::wstring>{L"PvpLobby"});
}

TEST_F(MatchWindowsTest, AVictoryOverNobodySaysWhy) {
    Open(L"Tidering");
    Join();
    // With no opponent left the match ends at once in a win, without a single kill.
    for (auto* foe : {bram, nils}) stage->Remove(*foe);
    AwaitResult(true);
    View board = At(L"PvPResult/Sheet/Back.Image/Board/PvPState");
    EXPECT_TRUE(board.At(L"RedTeam/Gone").IsVisible());
    EXPECT_FALSE(board.At(L"BlueTeam/Gone").IsVisible());
    Save(L"match-deserted");
    ExpectShown(At(L"PvPResult"), "match-deserted");

    const View place = At(L"PvPResult/Sheet/Character/VT");
    // The lambda owns the hero and keeps him between calls, so the second call dresses the same
    // one again from the changed state. Only the equipment differs between the two pictures.
    auto look = [&, hero = ResultHero()]() mutable {
        CreateHero(hero, *state, place, true);
        for (int frame = 0; frame < 2; ++frame) Draw();
        return Tests::ReadPixels(screen, place.GetArea());
    };
    const auto dressed = look();
    state->player.equipment.clear();
    EXPECT_TRUE(look() != dressed) << "he stands there in his gear";
}

TEST_F(MatchWindowsTest, ADrawHasNoWreaths) {
    // Nobody strikes, so the goal of 9 is out of reach and the time limit of 3 ends the match at
    // nil all. The hero does not cheer at a draw, hence the false below.
    Open(L"Breakwater", {9, 3});
    Join();
    AwaitResult(false);
    for (auto team : {L"Blue", L"Red"}) EXPECT_EQ(ReadVerdict(team), L"Draw");
    Save(L"match-draw");
    ExpectShown(At(L"PvPResult"), "match-draw");
}

TEST_F(MatchWindowsTest, ALatecomerSeesTheScoreAndCarriesAnItem) {
    Open(L"Breakwater");
    // The server runs on its own here, before the hero enters, so the match is under way and has
    // its first kill. The client can know the 001:000 only from what it is told on joining.
    server.Step(0.1f);
    server.Step(4);
    bram->Kill(tova);
    Join();
    EXPECT_EQ(ReadPoints(), L"001:000");
    EXPECT_FALSE(gui->IsInputLocked());
    EXPECT_EQ(At(L"PvpPointDisplayBattleGround/Label").GetText(), L"Kills") << "without a goal";
    // Team 1 is blue and team 2 red; 7 is padded to 007.
    Tell(FromServer::Pvp::NotifyBattleGroundInfo{{{1, 120}, {2, 7}}, 100});
    EXPECT_EQ(ReadPoints(), L"120:007");

    // The popup can be dragged about, and the effect on the hero lasts exactly as long as he
    // carries the item: one after acquiring, none after dropping.
    Tell(FromServer::AcquirePvPItem{{Me().serial, StringUtil::Hash(L"RingSalve")}});
    Drag(Middle(At(L"PvpItemPopup")), {300, 300});
    EXPECT_NEAR(Middle(At(L"PvpItemPopup")).x, 300, 1);
    Hover(At(L"PvpItemPopup/Slot"));
    Save(L"match-item");
    ExpectShown(At(L"PvpItemPopup"), "match-item");
    EXPECT_EQ(CountEffects(L"Display/Effect/States.xml|Carrying"), 1);
    Tell(FromServer::DropPvPItem{Me().serial});
    EXPECT_EQ(CountEffects(L"Display/Effect/States.xml|Carrying"), 0);
    state->objects.PlayerDead(Me().serial, true); // and no message from the server
    // The client counts by itself: the message is still there at 9.8 seconds and gone at 10.3, so
    // it ends at about ten.
    Run(9.8f);
    EXPECT_TRUE(At(L"PvpBattleGroundRevivalMessage").IsVisible());
    Run(0.5f);
    EXPECT_FALSE(At(L"PvpBattleGroundRevivalMessage").IsVisible()) << "it counts to the end";
}

TEST_F(MatchWindowsTest, ALatecomerSeesWhoIsOut) {
    Open(L"Tidering");
    Join();
    for (int deaths : {2, 3}) {
        Tell(FromServer::Pvp::MatchResultInfo{{{bram->serial, deaths}}, {}});
        // Two deaths leave him in the match, the third puts him out. The comparison yields 0 or 1,
        // so exactly one effect is expected, not just some.
        EXPECT_EQ(CountEffects(L"Scene/effects/effects.xml|dies"), deaths > 2) << "he has two lives more";
    }
}

TEST_F(MatchWindowsTest, ADownAttackIsPraisedWhateverTheClass) {
    Open(L"Tidering");
    Enter(stage, Veteran(Constants::Zazaz), {Match::Blue});
    ASSERT_TRUE(Comes([&] { return state->match.started && gui->scene.HasObject(bram->serial); }));
    // The health falls in both cases, from 0.9 to 0.8 in the second, so both are blows by the
    // hero; what differs is the action he is in when the message arrives.
    for (auto [action, hp, isPraised] : {std::tuple{L"Stand", 0.9f, false}, {L"DownAtk", 0.8f, true}}) {
        gui->scene.ChangeAction(Me().serial, StringUtil::Hash(action), Me().position, {1, 0, 0}, 0);
        Tell(FromServer::ChangeStatus{bram->serial, bram->position, {1, 0, 0}, hp, 1, Me().serial});
        EXPECT_EQ(At(L"KillImpactDisplay").IsVisible(), isPraised);
    }
    Run(0.3f);
    Save(L"match-down-attack");
    // Back to standing, or the blows below could be praised as down attacks. The three seconds let
    // the earlier praise vanish, as the first blow expects the display hidden.
    gui->scene.ChangeAction(Me().serial, StringUtil::Hash(L"Stand"), Me().position, {1, 0, 0}, 0);
    Run(3);
    for (int blow = 1; blow <= 10; ++blow) {
        // No frame runs between the blows, so all ten fall within the same second.
        state->objects.hit(Hit{*state->objects.FindPlayer(bram->serial), -10, 0, Me().serial, 0, 0});
        EXPECT_EQ(At(L"KillImpactDisplay").IsVisible(), blow == 10) << "and ten blows in a second are";
    }
    Run(3);
    const uint32_t me = Me().serial, other = bram->serial;
    // Each tuple names the saved one, then the saver. Being saved earns the hero nothing, and
    // neither does saving himself.
    for (auto [saved, saver, isPraised] : {std::tuple(me, other, false), {other, me, true}, {me, me, false}}) {
        Tell(FromServer::Pvp::PlayerSave{saved, saver});
        EXPECT_EQ(At(L"KillImpactDisplay").IsVisible(), isPraised) << "who saves another is, too";
    }
}

TEST_F(MatchWindowsTest, AStabCountsFromBehindOnly) {
    Open(L"Tidering");
    Enter(stage, Veteran(Constants::Dod), {Match::Blue});
    ASSERT_TRUE(Comes([&] { return state->match.started && gui->scene.HasObject(bram->serial); }));
    auto& hero = const_cast<Mirvo::StageRenderer::Object&>(*gui->scene.FindObject(Me().serial));
    // A copy of the running action, renamed to the stab, so the test needs no real skill to be
    // played.
    Database::Info::ActionInfo stab = *hero.actionInfo;
    stab.actionName.text = L"Skill05_1";
    // The hero looks along x. A victim facing along z stands sideways to him, with a dot product
    // of 0, and does not count; at {0.7, 0, 0.7} it is 0.7, so he shows his back.
    for (auto [facing, isPraised] : {std::pair{Math::Vector3{0, 0, 1}, false}, {{0.7f, 0, 0.7f}, true}}) {
        hero.direction = {1, 0, 0};
        gui->scene.ChangeAction(bram->serial, StringUtil::Hash(L"Stand"), bram->position, facing, 0);
        // The copy is in place for the hit alone. The hero's own action returns before another
        // frame is drawn and before the copy goes out of scope.
        const auto* own = std::exchange(hero.actionInfo, &stab);
        state->objects.hit(Hit{*state->objects.FindPlayer(bram->serial), -10, 0, Me().serial, 0, 0});
        hero.actionInfo = own;
        EXPECT_EQ(At(L"KillImpactDisplay").IsVisible(), isPraised);
    }
    Run(0.3f);
    Save(L"match-back-stab");
}

// Enters without Open, so no fighters are brought. The call to get ready removes the box, yet
// input stays locked after it.
TEST_F(MatchWindowsTest, TheWaitBoxStaysUntilTheServerCallsTheFighters) {
    Enter(OpenStage(L"Tidering"), Veteran(), {Match::Blue});
    Run(0.5f);
    EXPECT_TRUE(At(L"PvPWaitBox").IsVisible());
    EXPECT_TRUE(gui->IsInputLocked());
    Save(L"match-wait");
    Tell(FromServer::PlayEvent{FromServer::PlayEvent::GetReady});
    EXPECT_FALSE(At(L"PvPWaitBox").IsVisible());
    EXPECT_TRUE(gui->IsInputLocked());
}

TEST_F(MatchWindowsTest, ASpectatorChoosesWhomToFollow) {
    Open(L"Breakwater", {1, 300});
    Join({255, true});
    Match& match = state->match;
    EXPECT_FALSE(gui->GetRoot().Find(L"PvpItemPopup").IsOnScreen()) << "he has nothing to use";
    View choice = At(L"SpectatorMainSideBar/ComboBox");
    EXPECT_EQ(choice.GetText(), L"[Blue] Tova");
    // The choice wraps round at the end of the list, so one step forward from Tova lands on Nils.
    Click(At(L"SpectatorMainSideBar/RotateChaseCamForward.Button"));
    EXPECT_EQ(match.spectatorTarget, nils->serial) << "from the first to the last";
    Click(At(L"SpectatorMainSideBar/RotateChaseCamBackward.Button"));
    EXPECT_EQ(match.spectatorTarget, tova->serial) << "and back";
    Follow(2);
    EXPECT_EQ(match.spectatorTarget, bram->serial);
    // While someone is followed, the party shows his side: with Bram chosen that is Nils, without
    // Bram himself.
    ASSERT_EQ(state->party.members.size(), 1);
    EXPECT_EQ(state->party.members[0].name, L"Nils") << "his team mate";
    bram->position.x += 40;
    bram->Report();
    Run(1);
    EXPECT_NEAR(gui->ToScreen(bram->position).x, 512, 250);
    EXPECT_NEAR(match.cameraPosition.x, bram->position.x, 2) << "it goes with him";
    Click(At(L"SpectatorInformation/Bar/Button"));
    EXPECT_EQ(At(L"SpectatorInformation/Bar/Text").GetText(), L"1");
    Save(L"match-spectator");
    ExpectShown(At(L"SpectatorInformation"), "match-spectators");
    ExpectShown(At(L"SpectatorMainSideBar"), "match-spectator");
    Click(At(L"SpectatorInformation/Bar/Button"));
    EXPECT_FALSE(FindText(At(L"SpectatorInformation"), L"Aldric"));
    // The names are completed by the format below to "MessengerButton" and "ExitSpectator.Button".
    // Each click must send its command exactly once.
    for (auto [button, command] : {std::pair(L"Messenger", L"Community"), {L"ExitSpectator.", L"Menu"}}) {
        int times = 0;
        auto heard = gui->commands[command].Connect([&](const auto&) { ++times; });
        Click(At(Format(L"SpectatorMainSideBar/%sButton", button)));
        EXPECT_EQ(times, 1);
    }

    // Moving the camera by key lets go of the player: the choice changes to the free camera, the
    // party empties, and Bram slides to the right on screen as the view moves left.
    float before = gui->ToScreen(bram->position).x;
    Key(L"L pressed");
    Run(3);
    Key(L"L released");
    EXPECT_EQ(choice.GetText(), L"Free camera");
    EXPECT_GT(gui->ToScreen(bram->position).x, before + 100);
    EXPECT_TRUE(state->party.members.empty());
    // The first point is taken, the second lies outside and is ignored as a whole, so the camera
    // stays at 150, 150.
    for (const wchar_t* point : {L"150 150", L"-500 400"})
        gui->ProcessCommand(std::wstring(L"SpectatorCamera ") + point);
    EXPECT_EQ(match.cameraPosition, (Math::Vector3{150, 0, 150})) << "not into the margin";
    // Following a player can bring the camera into the margin. A move from 20 to 30 leads inward
    // and must be allowed, or the free camera would be stuck there.
    match.cameraPosition.x = 20; // as behind a player at the edge
    gui->ProcessCommand(L"SpectatorCamera 30 150");
    EXPECT_EQ(match.cameraPosition.x, 30) << "but out of it";

    gui->clicked({.button = Event::LeftButton, .player = tova->serial});
    EXPECT_EQ(match.spectatorTarget, tova->serial);
    Follow(3);
    stage->Remove(*nils);
    Run();
    EXPECT_EQ(choice.GetText(), L"[Red] Bram") << "the one before him who left";
    Fell(*tova, *bram);
    // AwaitResult will not do here, as it compares pictures of a hero whom a spectator's sheet
    // does not show.
    ASSERT_TRUE(Comes([&] { return At(L"PvPResult/Sheet").IsOnScreen(); }));
    Run();
    EXPECT_EQ(ReadVerdict(L"Red"), L"Victory");
    EXPECT_FALSE(At(L"PvPResult/Sheet/Character").IsVisible()) << "he had no hero there";
    EXPECT_NEAR(Middle(At(L"PvPResult/Sheet/Back.Image")).x, 512, 1) << "and the rest stands in the middle";
    Run(1);
    Save(L"match-spectator-result");
    EXPECT_FALSE(TellsOfExperience());
    ExpectShown(At(L"PvPResult"), "match-spectator-result");
    // A spectator has no vote on a rematch, so the button leads straight to the lobby.
    Click(At(L"PvPResult/Sheet/Out.Button"));
    EXPECT_EQ(requests, std::vector<std::wstring>{L"PvpLobby"});
}

TEST_F(MatchWindowsTest, TheCameraIsFreeUntilSomebodyComes) {
    Enter(OpenStage(L"Tidering"), Veteran(), {255, true});
    Run(0.5f);
    EXPECT_FALSE(GUIManager::Instance().IsLoadingShown());
    EXPECT_EQ(state->match.cameraPosition, state->place.info->CameraPosition);
    auto look = [&] { return gui->scene.GetScene().GetCamera().GetTarget().x; };
    float start = look();
    Key(L"L pressed");
    Run(1);
    Key(L"L released");
    // The camera covers about 120 units to the left in one second.
    EXPECT_NEAR(look(), start - 120, 15);

    // The fixture's stage is null here, since Open was not called, so the hero's own stage is
    // used. The first to arrive is followed without any choice being made.
    Practice::Player& comes = Me().stage.Bring(Practice::Tova, {Match::Blue});
    ASSERT_TRUE(Comes([&] { return state->objects.FindPlayer(comes.serial); }));
    Run();
    EXPECT_EQ(state->match.spectatorTarget, comes.serial);
    EXPECT_NEAR(look(), comes.position.x, 15);
    // The mark comes from one of two files, and their sum is checked, whichever was used.
    auto marked = [&](const wchar_t* file) {
        return CountEffects(std::wstring(L"Display/Effect/PartySelect/") + file);
    };
    EXPECT_EQ(marked(L"PartySelect.xml") + marked(L"PartySelect_1.xml"), 0) << "nobody's opponent";

    Me().stage.Bring(Practice::Bram, {Match::Blue});
    Practice::Player& last = Me().stage.Bring(Practice::Nils, {Match::Red});
    ASSERT_TRUE(Comes([&] { return state->objects.FindPlayer(last.serial); }));
    Run();
    EXPECT_EQ(marked(L"PartySelect.xml") + marked(L"PartySelect_1.xml"), 1) << "of three, the red one";

    comes.position.x += 40;
    // A second introduction of a known player must neither lose the camera nor double the marks.
    comes.Introduce(Me()); // once more
    Run(0.5f);
    EXPECT_NEAR(look(), comes.position.x, 15);
    EXPECT_EQ(marked(L"PartySelect.xml") + marked(L"PartySelect_1.xml"), 1);
    // Each tap moves on to another way of marking: from the one opponent to nobody, then to all
    // three players.
    for (int teams : {0, 3}) {
        Tap(L"DOWNATTCK");
        EXPECT_EQ(marked(L"PartySelect.xml") + marked(L"PartySelect_1.xml"), teams);
    }
    EXPECT_EQ(At(L"SpectatorMainSideBar/ComboBox").CountChoices(), 4) << "with the free camera";
}

}
