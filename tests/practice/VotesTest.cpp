#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Objects.h"
#include "net/protocol/stage/Party.h"
#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {
namespace {

using VotesTest = TopicTest;
const StageLocation Next{Hash(IslandGroup), 1};

TEST_F(VotesTest, APlayerAloneGoesOnAtOnce) {
    Player& ori = Enter(Hero());
    auto& results = Record<FromServer::VoteResult>(ori);
    ori.Request(ToServer::RequestVoting{7, Next});
    EXPECT_EQ(results.size(), 1);
    ASSERT_TRUE(ori.onward);
    EXPECT_EQ(ori.onward->stage->location, Next);
}

TEST_F(VotesTest, HalfIsNotEnoughAndAVoteEndsWithWhoAskedForIt) {
    Player &ori = Enter(Hero()), &una = Enter(Hero(L"Una"));
    auto& results = Record<FromServer::VoteResult>(una);
    ori.Request(ToServer::RequestVoting{4, Next});
    ori.Request(ToServer::Vote{1});
    una.Request(ToServer::Vote{0});
    ori.Request(ToServer::RequestVoting{4, Next});
    stage->Remove(ori);
    EXPECT_EQ(results.size(), 2);
    EXPECT_FALSE(una.onward);
}

TEST_F(VotesTest, ANewRoomTakesThePartyAlong) {
    Player& ori = Enter(Hero());
    stage->Bring(Tova);
    auto& moves = Record<FromServer::StageMove>(ori);
    ori.Request(ToServer::RequestVoting{5, Next, L"ember"});
    server.Step(1);
    EXPECT_EQ(moves.size(), 1);
    ASSERT_TRUE(server.FindStage(L"ember"));
    EXPECT_TRUE(server.FindStage(L"ember")->FindPlayer(L"Tova"));
}

// A rematch's loading page names nobody who is said to have gone.
TEST_F(VotesTest, WhoMovesOnWithTheOthersHasNotLeftThem) {
    Player &ori = Enter(Hero()), &una = Enter(Hero(L"Una"));
    auto& gone = Record<FromServer::DestroyObject>(una);
    stage->MoveOn(Next);
    stage->Remove(ori);
    EXPECT_TRUE(gone.empty());
}

TEST_F(VotesTest, AResidentWhoIsThereFirstWaitsWithTheFight) {
    auto island = server.OpenStage(Next, L"ember");
    Player& tova = island->Bring(Tova);
    Actor& monster = *island->Spawn(L"Murkle", tova.position + Math::Vector3{40, 0, 0}, Seat::Monsters);
    for (int i = 0; i < 100; ++i) server.Step(0.05f);
    EXPECT_TRUE(tova.hp == 1 && monster.hp == 1);
}

TEST_F(VotesTest, AResidentFightsOnlyNearHerParty) {
    Player& ori = Enter(Hero());
    Player& tova = stage->Bring(Tova);
    for (int i = 0; i < 600; ++i) server.Step(0.05f);
    EXPECT_LT(Math::Length(tova.position - ori.position), 450);
}

}
}
