/*
 * Checks how a party votes on moving on, opening a room, throwing somebody out or playing a
 * rematch. RequestVoting starts a vote and Vote answers it; the outcome shows in a player's onward
 * or dismissed and in the recorded VoteStart, VoteResult and Error messages. Votes may be settled
 * within a request, while what follows from somebody leaving is looked at after a server.Step.
 */
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Objects.h"
#include "net/protocol/stage/Party.h"
#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {
namespace {

using enum ToServer::RequestVoting::Kind;

const StageLocation First{Hash(IslandGroup), 0}, Next{Hash(IslandGroup), 1};

class VotesTest : public TopicTest {
protected:
    // One who may go to the second island.
    Character& Guide() {
        Character& guide = Hero();
        guide.AddLicense(Next);
        return guide;
    }
};

TEST_F(VotesTest, APlayerAloneGoesOnAtOnce) {
    Player& ori = Enter(Guide());
    auto& results = Record<FromServer::VoteResult>(ori);
    ori.Request(ToServer::RequestVoting{MissionClear, Next});
    EXPECT_EQ(results.size(), 1);
    ASSERT_TRUE(ori.onward);
    EXPECT_EQ(ori.onward->stage->location, Next);
}

TEST_F(VotesTest, HalfIsNotEnoughAndAVoteEndsWithWhoAskedForIt) {
    Player &ori = Enter(Hero()), &una = Enter(Hero(L"Una"));
    auto& results = Record<FromServer::VoteResult>(una);
    ori.Request(ToServer::RequestVoting{ChangeStage, Next});
    ori.Request(ToServer::Vote{1});
    una.Request(ToServer::Vote{0});
    // The first vote has failed with one for and one against. This second one ends undecided as
    // Ori leaves, so Una has heard two results and the last one holds no yes.
    ori.Request(ToServer::RequestVoting{ChangeStage, Next});
    stage->Remove(ori);
    EXPECT_EQ(results.size(), 2);
    EXPECT_EQ(results.back().yes, 0) << "nothing is decided";
    EXPECT_FALSE(una.onward);
    Player &wim = Enter(Hero(L"Wim")), &bo = Enter(Hero(L"Bo"));
    // Una, Wim and Bo are there, but Bo leaves without a vote. Una's own voice must not be enough
    // to throw Wim out.
    una.Request(ToServer::RequestVoting{Kick, {}, L"Wim"});
    stage->Remove(bo);
    server.Step(0.1f);
    EXPECT_FALSE(wim.dismissed) << "by one voice";
}

TEST_F(VotesTest, ANewRoomTakesThePartyAlong) {
    Player& ori = Enter(Guide());
    stage->Bring(Tova);
    // Both the companion and the ban belong to the old stage and have to be carried over to the
    // room that the vote opens.
    stage->banned = {L"Wim"};
    auto& moves = Record<FromServer::StageMove>(ori);
    ori.Request(ToServer::RequestVoting{CreateStage, Next, L"ember"});
    server.Step(1);
    EXPECT_EQ(moves.size(), 1);
    ASSERT_TRUE(server.FindStage(L"ember"));
    EXPECT_TRUE(server.FindStage(L"ember")->FindPlayer(L"Tova"));
    EXPECT_TRUE(server.FindStage(L"ember")->banned.contains(L"Wim"));
}

// Tova may go everywhere, but leads nobody there.
TEST_F(VotesTest, AnIslandIsOpenToAllWhoGoWithOneWhoMayEnterIt) {
    Player& ori = Enter(Hero());
    stage->Bring(Tova);
    auto& errors = Record<FromServer::Error>(ori);
    ori.Request(ToServer::RequestVoting{MissionClear, Next});
    server.Step(1);
    EXPECT_EQ(errors.size(), 1);
    EXPECT_FALSE(ori.onward);
    // Now somebody in the party holds the licence. It needn't be the one who asks: Ori, refused a
    // moment ago, gets his vote.
    Player& una = Enter(Hero(L"Una"));
    una.character.AddLicense(Next);
    ori.Request(ToServer::RequestVoting{MissionClear, Next});
    una.Request(ToServer::Vote{1});
    server.Step(1);
    EXPECT_TRUE(ori.onward);
}

TEST_F(VotesTest, WhoAsksForTheSameAgreesAndWhoLeavesIsNotWaitedFor) {
    Player &ori = Enter(Guide()), &una = Enter(Hero(L"Una")), &wim = Enter(Hero(L"Wim"));
    auto& errors = Record<FromServer::Error>(una);
    ori.Request(ToServer::RequestVoting{MissionClear, Next});
    // Asking for another place while a vote runs is an error; asking for the same place is a yes.
    // Two of three have agreed then, but Wim's answer is still awaited, and only his leaving
    // settles the matter.
    una.Request(ToServer::RequestVoting{MissionClear, First});
    EXPECT_EQ(errors.size(), 1);
    una.Request(ToServer::RequestVoting{MissionClear, Next});
    EXPECT_EQ(errors.size(), 1);
    EXPECT_FALSE(ori.onward);
    stage->Remove(wim);
    server.Step(0.1f);
    EXPECT_TRUE(ori.onward && una.onward);
}

// The clients' bars end after fifteen seconds.
TEST_F(VotesTest, AnAnswerInTheLastMomentCounts) {
    Player &ori = Enter(Guide()), &una = Enter(Hero(L"Una"));
    ori.Request(ToServer::RequestVoting{MissionClear, Next});
    // Half a second past the end of the bars, so the server has to keep a vote open longer than
    // the clients show it.
    server.Step(15.5f);
    una.Request(ToServer::Vote{1});
    EXPECT_TRUE(ori.onward);
}

TEST_F(VotesTest, WhoIsVotedOutHasNoVoteAndDoesNotComeBack) {
    Player &ori = Enter(Guide()), &una = Enter(Hero(L"Una")), &wim = Enter(Hero(L"Wim"));
    auto &asked = Record<FromServer::VoteStart>(wim), &others = Record<FromServer::VoteStart>(una);
    auto& results = Record<FromServer::VoteResult>(wim);
    ori.Request(ToServer::RequestVoting{Kick, {}, L"Wim"});
    // Wim can't start a vote of his own against the one about him, nor is he told of that one
    // while it runs. Start and result reach him together, once he is dismissed.
    wim.Request(ToServer::RequestVoting{MissionClear, First});
    EXPECT_TRUE(asked.empty());
    EXPECT_EQ(others.size(), 1);
    una.Request(ToServer::Vote{1});
    ASSERT_TRUE(wim.dismissed);
    EXPECT_TRUE(asked.size() == 1 && results.size() == 1) << "he reads why he has to go";
    stage->Remove(wim);
    // With a player's name given, the search passes over stages that have banned him: Una is led
    // back to this one and Wim is not.
    EXPECT_EQ(server.FindStage(First, L"", L"Una"), stage);
    EXPECT_NE(server.FindStage(First, L"", L"Wim"), stage);
    ori.Request(ToServer::RequestVoting{MissionClear, Next});
    una.Request(ToServer::Vote{1});
    ASSERT_TRUE(ori.onward);
    EXPECT_TRUE(ori.onward->stage->banned.contains(L"Wim"));
}

TEST_F(VotesTest, ARematchLeavesOutWhoDoesNotWantItAndNeedsBothTeams) {
    stage = server.OpenStage({Hash(L"Tidering"), 0});
    auto enter = [&](const wchar_t* name, uint16_t team) -> Player& {
        Player& player = stage->Join(Hero(name), {team});
        stage->Enter(player);
        return player;
    };
    Player &ori = enter(L"Ori", 1), &una = enter(L"Una", 2), &wim = enter(L"Wim", 2);
    auto& errors = Record<FromServer::Error>(wim);
    // In the first round Ori, alone in team 1, says no, so there is nobody to fight and Wim reads
    // an error. In the second Ori agrees and Una doesn't: one player is left on each side, these
    // two go on, and Una is dismissed. No second error may come.
    for (bool fights : {false, true}) {
        wim.Request(ToServer::RequestVoting{Rematch, stage->location});
        una.Request(ToServer::Vote{!fights});
        ori.Request(ToServer::Vote{fights});
        EXPECT_EQ(bool(ori.onward), fights);
        EXPECT_EQ(una.dismissed, fights);
        EXPECT_EQ(errors.size(), 1) << "he reads why there is none";
    }
    EXPECT_NE(errors.front().errorstring, L"");
    EXPECT_TRUE(wim.onward && !una.onward);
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
    // Five seconds with a monster 40 away, and no blow may fall on either side before a player has
    // come.
    for (int i = 0; i < 100; ++i) server.Step(0.05f);
    EXPECT_TRUE(tova.hp == 1 && monster.hp == 1);
}

TEST_F(VotesTest, AResidentFightsOnlyNearHerParty) {
    Player& ori = Enter(Hero());
    Player& tova = stage->Bring(Tova);
    // Thirty seconds are long enough for her to wander off if nothing held her back.
    for (int i = 0; i < 600; ++i) server.Step(0.05f);
    EXPECT_LT(Math::Length(tova.position - ori.position), 450);
}

}
}
