/*
 * Plays out what a fallen hero is offered: a spare life, a coin, a bought revival, help for a
 * companion, or the loss of the stage. The word .die or a direct Kill brings the fall about, and
 * Run lets time pass between the steps. Which window must appear depends on the lives left, the
 * coins in the bag and whether a companion still stands. Results are read from the client's state,
 * its windows and chat lines and, for companions, from the stage's own players.
 */
#include "gui/clientlogic/Mission.h"
#include "tests/gui/adventure/AdventureTest.h"
#include "tests/support/Shown.h"

namespace Kesk::Tests {

using VorxenUIForCEGUI::ExpectShown;
using RevivalTest = AdventureTest;
constexpr auto Coin = L"VigilScantCoin";

TEST_F(RevivalTest, ASpareLifeIsOfferedWhereHeFell) {
    Enter(L"000101", Veteran(), {.lives = 2});
    Math::Vector3 fell = Me().position;
    Say(L".die");
    Run(3);
    Save(L"revive-life");
    ExpectShown(At(L"MirvoMessageRevival"), "revive-life");
    // At 70 from the place F1 leaves him dead and shows the hint; at 50 it spends one of his two
    // lives. The reach ends between the two, so both distances have to stay on their sides of it.
    Place(fell - Math::Vector3{70, 0, 0});
    Press(Event::F1);
    EXPECT_TRUE(state->player.dead && IsShown(L"GhostHint"));
    Save(L"revive-strayed");
    EXPECT_EQ(At(L"GhostHint/Text").GetText(), Locale::LocalizeText(L"$Adventure.GhostStrays$"));
    Place(fell - Math::Vector3{50, 0, 0});
    Press(Event::F1);
    EXPECT_FALSE(state->player.dead);
    EXPECT_EQ(state->player.lives, 1);
    EXPECT_FALSE(IsShown(L"MirvoMessageRevival") || IsShown(L"GhostHint"));
    // After Run(2) the foe still can't hurt him, after 2.5 more it can: the protection ends
    // somewhere between.
    Run(2);
    EXPECT_FALSE(Find(L"Murkle").CanHurt(Me()));
    Run(2.5f);
    EXPECT_TRUE(Find(L"Murkle").CanHurt(Me()));
    Place(fell - Math::Vector3{70, 0, 0});
    EXPECT_FALSE(IsShown(L"GhostHint")) << "he is none any more";
}

TEST_F(RevivalTest, WhoRisesByHimselfIsToldSoForAMoment) {
    Enter(L"Tidering");
    state->objects.PlayerDead(state->player.serial, true);
    Run();
    EXPECT_TRUE(IsShown(L"MirvoMessageRevival"));
    EXPECT_EQ(sounds.back(), L"ReviveCound");
    EXPECT_EQ(lines.back(), GUI::SystemChatText(L"Stage_PvpDead_ReSponeMessage"));
    Run(3);
    EXPECT_FALSE(IsShown(L"MirvoMessageRevival"));
}

TEST_F(RevivalTest, GivingUpEndsTheStageAndADuePresentFollowsTheResult) {
    auto& hero = Newcomer();
    hero.Items.Add(Hash(L"LanternCalendar"));
    Enter(L"000101", hero, {.lives = 0});
    Say(L".die");
    Press(Event::F2);
    // The present is looked for at the moment the result appears, when it must still be absent,
    // and only then waited for.
    ASSERT_TRUE(Comes([&] { return IsShown(L"MissionResultWindow"); }, 1));
    EXPECT_EQ(state->mission.GetRank(), 10) << "lost";
    EXPECT_FALSE(IsShown(L"DailyItemPresent"));
    EXPECT_TRUE(Comes([&] { return IsShown(L"DailyItemPresent"); }));
}

TEST_F(RevivalTest, ACoinGoesOnAgainAndAgain) {
    Enter(L"000101", Veteran(), {.lives = 0});
    int coins = Count(Coin);
    Say(L".die");
    Run(1.5f);
    Save(L"revive-continue");
    ExpectShown(At(L"ContinueDisplay"), "revive-continue");
    Click(At(L"ContinueDisplay/ReviveButton"));
    EXPECT_FALSE(state->player.dead);
    EXPECT_EQ(
        std::ranges::count(lines, state->player.name + GUI::SystemChatText(L"ChattingMessage_UserReviveUsingCoin")), 1);
    EXPECT_FALSE(IsShown(L"ReviveCountDown"));
    Say(L".die");
    // F5, if the codes of the function keys follow each other. It takes a coin without a click in
    // the window.
    Press(Event::F1 + 4);
    EXPECT_FALSE(state->player.dead);
    EXPECT_EQ(Count(Coin), coins - 2);

    // Two coins are spent by now. With 10 at first 8 are left, and taking 10 - 3 = 7 leaves the
    // single one needed below. He must start with at least three, or the unsigned number wraps
    // around.
    Me().TakeItems(Hash(Coin), uint32_t(coins - 3));
    Say(L".die");
    Run(1.5f);
    EXPECT_EQ(Count(Coin), 1);
    EXPECT_TRUE(IsShown(L"ContinueDisplay/ReviveButton")) << "the last one will do";
}

TEST_F(RevivalTest, WithACompanionStandingTheCoinIsOfferedOnce) {
    Enter(L"000101", Veteran(), {.lives = 0});
    // While Bob stands, the hero is offered MirvoMessageRevivalCoin and not ContinueDisplay.
    Me().stage.Enter(Me().stage.Join(Newcomer(L"Bob"), {.lives = 0}));
    Say(L".die");
    Run(1.5f);
    Save(L"revive-coin");
    ExpectShown(At(L"MirvoMessageRevivalCoin"), "revive-coin");
    Run(9);
    EXPECT_FALSE(IsShown(L"MirvoMessageRevivalCoin"));
    Press(Event::F1 + 4);
    ASSERT_FALSE(state->player.dead);

    Practice::Player& bob = *Me().stage.FindPlayer(L"Bob");
    bob.Kill();
    Run();
    Press(Event::F1 + 5);
    Click(At(L"ReviveParty/OkButton"));
    EXPECT_EQ(GetBoxText(), Message(L"Stage_NotSelectedDeathCharacter"));
    Press(Event::Enter);
    Press(Event::F1 + 5);
    Click(Row(L"ReviveParty/PartyListBox", 0, 34));
    Save(L"revive-party");
    ExpectShown(At(L"ReviveParty"), "revive-party");
    // F2 drops the list with Bob already chosen. Opened again it must have forgotten him, so that
    // OkButton brings the message and not a revival.
    Press(Event::F2);
    Press(Event::F1 + 5);
    Click(At(L"ReviveParty/OkButton"));
    EXPECT_EQ(GetBoxText(), Message(L"Stage_NotSelectedDeathCharacter")) << "each time he chooses anew";
    Press(Event::Enter);
    Press(Event::F1 + 5);
    Click(Row(L"ReviveParty/PartyListBox", 0, 34));
    Click(At(L"ReviveParty/OkButton"));
    EXPECT_TRUE(bob.IsAlive());

    Say(L".die");
    Run(1.5f);
    EXPECT_TRUE(IsShown(L"MirvoMessageRevivalCoin"));
    // Bob falls while the coin is on offer. With nobody standing ContinueDisplay takes over, and
    // the earlier box has to go.
    bob.Kill();
    Run();
    EXPECT_TRUE(IsShown(L"ContinueDisplay"));
    EXPECT_FALSE(IsShown(L"MirvoMessageRevivalCoin")) << "one box asks for the coin";
}

TEST_F(RevivalTest, WithACompanionStandingTheCoinMayBeRefused) {
    Enter(L"000101", Veteran(), {.lives = 0});
    Me().stage.Enter(Me().stage.Join(Newcomer(L"Bob"), {.lives = 0}));
    // Taking comes first because it leaves him alive for the next .die; a refusal leaves him dead.
    for (bool takes : {true, false}) {
        Say(L".die");
        Run(1.5f);
        const std::wstring owned = At(L"MirvoMessageRevivalCoin/CountText").GetText();
        Say(std::wstring(L".give ") + Coin + L" 1");
        EXPECT_NE(At(L"MirvoMessageRevivalCoin/CountText").GetText(), owned);
        Click(At(takes ? L"MirvoMessageRevivalCoin/OKButton" : L"MirvoMessageRevivalCoin/CancelButton"));
        EXPECT_EQ(state->player.dead, !takes);
        EXPECT_EQ(Me().gaveUp, !takes);
        EXPECT_FALSE(IsShown(L"MirvoMessageRevivalCoin") || IsShown(L"ReviveCountDown"));
    }
}

TEST_F(RevivalTest, WhoFellBeforeThePlayerCameIsRevivedToo) {
    auto island = OpenStage(L"000101");
    for (auto name : {L"Bob", L"Tim"}) island->Enter(island->Join(Newcomer(name), {.lives = 0}));
    Practice::Player& bob = *island->FindPlayer(L"Bob");
    bob.Kill();
    // Entered only after Bob's fall, so the client did not see it happen and has to learn of it
    // from the stage as it finds it. Tim is still alive.
    Enter(island, Veteran());
    Press(Event::F1 + 5);
    Click(Row(L"ReviveParty/PartyListBox", 0, 34));
    EXPECT_FALSE(IsShown(L"ReviveParty/Nobody"));
    Save(L"revive-fallen-before");
    Press(Event::F1);
    EXPECT_TRUE(bob.IsAlive());
    Run();
    Press(Event::F1 + 5);
    Save(L"revive-nobody");
    EXPECT_TRUE(IsShown(L"ReviveParty/Nobody"));
}

TEST_F(RevivalTest, ACoinThatTurnsUpMeanwhileWillDo) {
    Enter(L"000101", Newcomer(), {.lives = 0});
    Say(L".die");
    Run(1.5f);
    // The coin arrives while he lies dead, so the button must go by what he owns now and not by
    // what he had when he fell.
    Say(std::wstring(L".give ") + Coin + L" 1");
    ASSERT_TRUE(IsShown(L"CoinReviveAskBox"));
    Click(At(L"CoinReviveAskBox/UseButton"));
    EXPECT_FALSE(state->player.dead || IsShown(L"CoinReviveAskBox"));
    EXPECT_EQ(Count(Coin), 0);
}

TEST_F(RevivalTest, WithoutACoinOneRevivalCanBeBoughtThenTheStageIsLost) {
    Enter(L"000101", Newcomer(), {.lives = 0});
    Say(L".die");
    Run(1.5f);
    Save(L"revive-buy");
    ExpectShown(At(L"CoinReviveAskBox"), "revive-buy");
    EXPECT_FALSE(IsShown(L"ContinueDisplay")) << "it asks for a coin";
    // Leaving the place hides the box and F5 brings it back. Escape must then neither close it,
    // nor open the menu, nor count as giving up.
    Place(Me().position - Math::Vector3{70, 0, 0});
    EXPECT_FALSE(IsShown(L"CoinReviveAskBox"));
    Press(Event::F1 + 4);
    Click(At(L"CoinReviveAskBox/UseButton"));
    EXPECT_EQ(GetBoxText(), Message(L"Stage_Confirm_NotFoundCoinRevive"));
    Press(Event::Enter);
    Press(Event::Escape);
    EXPECT_TRUE(IsShown(L"CoinReviveAskBox") && !IsShown(L"MenuPopup") && !Me().gaveUp);
    Press(Event::F1);
    EXPECT_FALSE(state->player.dead);

    // The bought revival works once. At the second fall F1 is refused, and so is F5, both by
    // itself and after the Continue command.
    Say(L".die");
    Run(1);
    Press(Event::F1);
    EXPECT_EQ(GetBoxText(), Message(L"Stage_Failed_InstantCoinRevive"));
    Press(Event::Enter);
    EXPECT_EQ(At(L"GhostHint/Text").GetText(), Locale::LocalizeText(L"$Adventure.GhostHasNothing$"));
    for (bool asked : {false, true}) {
        if (asked) gui->ProcessCommand(L"Continue");
        Press(Event::F1 + 4);
        EXPECT_EQ(GetBoxText(), Message(L"Stage_NotExistReviveStone"));
        Press(Event::Enter);
    }
    // Emptied so that the comparison below covers the count-down alone.
    lines.clear();
    ASSERT_TRUE(Comes([&] { return IsShown(L"MissionResultWindow"); }));
    EXPECT_EQ(GetBoxText(), L"") << "no box outlasts the count-down";
    EXPECT_EQ(lines, std::vector<std::wstring>()) << "nobody used a coin";
    EXPECT_EQ(state->mission.GetRank(), 10);
    Run(4);
    Save(L"result-failed");
    const auto pixels = screen.GetPixels();
    // Looks for writing in a band 16 pixels high. A pixel is lit when its second-lowest byte
    // exceeds 180, as in 0xFF00C800, where it is 200; more than 10 lit ones make writing. Rows are
    // 1024 pixels wide, so x 700 in row 233 lies at 233 * 1024 + 700 = 239292.
    auto isWritten = [&](int left, int right, int middle) {
        int lit = 0;
        for (int y = middle - 8; y < middle + 8; ++y)
            for (int x = left; x < right; ++x) lit += (pixels[size_t(y * 1024 + x)] >> 8 & 255) > 180;
        return lit > 10;
    };
    EXPECT_TRUE(isWritten(400, 620, 165)) << "the title";
    EXPECT_TRUE(isWritten(300, 420, 355)) << "the hero";
    // The middles run 241, 269 and so on to 409, which makes seven rows.
    for (int middle = 241; middle < 420; middle += 28)
        EXPECT_TRUE(isWritten(700, 780, middle) && !isWritten(600, 700, middle)) << "a value, not its name";
    ASSERT_TRUE(Comes([&] { return IsShown(L"MirvoVoteStageEndPopup"); }));
    Run();
    EXPECT_TRUE(IsShown(L"MirvoVoteStageEndPopup/VoteRestartStage.Button"));
    EXPECT_FALSE(IsShown(L"MirvoVoteStageEndPopup/VoteNextStage.Button")) << "he hasn't won it yet";
    Save(L"campfire-defeat");
    ExpectShown(At(L"MirvoVoteStageEndPopup"), "campfire-defeat");
    // The second button's name differs from its command's, hence the pairs. The count starts anew
    // for each button.
    for (auto [button, command] : {std::pair(L"SelectStage", L"SelectStage"), {L"SquareSelect", L"SelectSquare"}}) {
        int times = 0;
        auto heard = gui->commands[command].Connect([&](const auto&) { ++times; });
        Click(At(Format(L"MirvoVoteStageEndPopup/Show%sDlg.Button", button)));
        EXPECT_EQ(times, 1);
        Press(Event::Escape);
    }
    Click(At(L"MirvoVoteStageEndPopup/VoteRestartStage.Button"));
    // The test of gui comes first because it can be empty while the stage is being replaced.
    EXPECT_TRUE(Comes([&] { return gui && !state->mission.ended; })) << "he tries again";
}

}
