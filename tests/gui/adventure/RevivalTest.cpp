#include "gui/clientlogic/Mission.h"
#include "tests/gui/adventure/AdventureTest.h"

namespace Kesk::Tests {

using RevivalTest = AdventureTest;
constexpr auto Coin = L"VigilScantCoin";

TEST_F(RevivalTest, ASpareLifeIsOfferedWhereHeFell) {
    Enter(L"000101", Veteran(), {.lives = 2});
    Math::Vector3 fell = Me().position;
    Say(L".die");
    Run(3);
    Save(L"revive-life");
    Place(fell - Math::Vector3{70, 0, 0});
    Press(Event::F1);
    EXPECT_TRUE(state->player.dead);
    Place(fell - Math::Vector3{50, 0, 0});
    Press(Event::F1);
    EXPECT_FALSE(state->player.dead);
    EXPECT_EQ(state->player.lives, 1);
    EXPECT_FALSE(IsShown(L"MirvoMessageRevival"));
}

TEST_F(RevivalTest, ACoinGoesOnAgainAndAgain) {
    Enter(L"000101", Veteran(), {.lives = 0});
    int coins = Count(Coin);
    Say(L".die");
    Run(1.5f);
    Save(L"revive-continue");
    Click(At(L"ContinueDisplay/ReviveButton"));
    EXPECT_FALSE(state->player.dead);
    EXPECT_FALSE(IsShown(L"ReviveCountDown"));
    Say(L".die");
    Press(Event::F1 + 4);
    EXPECT_FALSE(state->player.dead);
    EXPECT_EQ(Count(Coin), coins - 2);
}

TEST_F(RevivalTest, WithACompanionStandingTheCoinIsOfferedOnce) {
    Enter(L"000101", Veteran(), {.lives = 0});
    Me().stage.Enter(Me().stage.Join(Newcomer(L"Bob"), {.lives = 0}));
    Say(L".die");
    Run(1.5f);
    Save(L"revive-coin");
    EXPECT_TRUE(IsShown(L"MirvoMessageRevivalCoin"));
    Run(9);
    EXPECT_FALSE(IsShown(L"MirvoMessageRevivalCoin"));
    Press(Event::F1 + 4);
    ASSERT_FALSE(state->player.dead);

    Practice::Player& bob = *Me().stage.FindPlayer(L"Bob");
    bob.Kill();
    Run();
    Press(Event::F1 + 5);
    Click(Row(L"ReviveParty/PartyListBox", 0, 34));
    Save(L"revive-party");
    Click(At(L"ReviveParty/OkButton"));
    EXPECT_TRUE(bob.IsAlive());
}

TEST_F(RevivalTest, WithoutACoinOneRevivalCanBeBoughtThenTheStageIsLost) {
    Enter(L"000101", Newcomer(), {.lives = 0});
    Say(L".die");
    Run(1.5f);
    EXPECT_EQ(GetBoxText(), Message(L"Stage_Ask_InstantCoinRevive"));
    Save(L"revive-buy");
    Press(Event::F1);
    EXPECT_FALSE(state->player.dead);

    Say(L".die");
    Press(Event::F1);
    EXPECT_EQ(GetBoxText(), Message(L"Stage_Failed_InstantCoinRevive"));
    EXPECT_FALSE(state->link.IsWaiting());
    Press(Event::Enter);
    ASSERT_TRUE(Comes([&] { return IsShown(L"MissionResultWindow"); }));
    EXPECT_EQ(state->mission.GetRank(), 10);
    Run(4);
    Save(L"result-failed");
    ASSERT_TRUE(Comes([&] { return IsShown(L"MirvoVoteStageEndPopup"); }));
    Run();
    EXPECT_TRUE(IsShown(L"MirvoVoteStageEndPopup/VoteRestartStage.Button"));
    EXPECT_FALSE(IsShown(L"MirvoVoteStageEndPopup/VoteNextStage.Button"));
}

}
