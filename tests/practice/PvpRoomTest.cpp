/*
 * Checks when a PvpRoom lets its game start, and who plays on when the finished stage gets a
 * successor. The rooms are filled by hand, and one FakeServer collects what is sent to all
 * members.
 */
#include "practice/server/PvpRoom.h"
#include "tests/fakeserver/FakeServer.h"
#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {

using PvpRoomTest = TopicTest;

TEST_F(PvpRoomTest, AGameStartsWithEvenTeamsThatAreReady) {
    using enum PvpAnswer::StartGame::Refusal;
    // An obstacle of 0 means that the game may start. Two blue players are uneven unless the room
    // deals the teams itself; then only the number counts, so two will do and three won't.
    // Spectators count for neither side, and one alone is no game.
    const struct {
        bool dealsTeams;
        std::vector<uint32_t> teams;
        bool ready;
        uint32_t obstacle;
    } cases[] = {{false, {BlueTeam, RedTeam}, true, 0}, {false, {BlueTeam, RedTeam}, false, NotReady},
        {false, {BlueTeam, BlueTeam}, true, UnevenTeams}, {true, {BlueTeam, BlueTeam}, true, 0},
        {true, {BlueTeam, RedTeam, RedTeam}, true, UnevenTeams}, {false, {BlueTeam, RedTeam, Spectator}, true, 0},
        {false, {Spectator}, true, UnevenTeams}};
    for (int number = 0; const auto& [dealsTeams, teams, ready, obstacle] : cases) {
        SCOPED_TRACE(++number);
        PvpRoom room(server, {.GameType = DeathMatch, .IsRandomTeam = dealsTeams}, L"");
        for (uint32_t team : teams) {
            Character& hero = Hero(Format(L"Hero%d of %d", int(room.members.size()), number));
            room.members.push_back({&hero, nullptr, team, ready});
        }
        room.info.Owner = room.members[0].GetName();
        EXPECT_EQ(room.GetObstacle(), obstacle);
    }
}

TEST_F(PvpRoomTest, ARematchIsPlayedByWhoStayedTheOthersMayWatch) {
    Tests::FakeServer line;
    PvpRoom room(server, {.GameType = DeathMatch}, L"");
    for (auto [name, team] : {std::pair{L"Ori", BlueTeam}, {L"Una", RedTeam}, {L"Wim", RedTeam}})
        room.Add({&Hero(name), &line, team});
    room.info.Owner = L"Ori";
    ASSERT_TRUE(room.Start({Hash(L"Tidering"), 0}));
    auto former = server.GetStages().back();
    auto join = [&](Stage& place) {
        for (auto name : {L"Ori", L"Una"}) place.Join(*server.characters.Find(name));
    };
    join(*former);
    former->over = true;
    room.Finish();
    // The former stage has no successor yet, so there is nothing to follow. MoveOn makes one, and
    // whoever hasn't joined it when the room looks again, here Wim, becomes a spectator. That one
    // change goes to three members over the shared line, hence three messages.
    EXPECT_FALSE(room.FollowRematch());
    former->MoveOn(former->location);
    join(*former->successor.lock());
    line.sent.clear();
    EXPECT_TRUE(room.FollowRematch());
    EXPECT_TRUE(room.IsPlaying());
    EXPECT_EQ(line.Take<PvpAnswer::ChangeTeam>().size(), 3) << "each is told of one";
    EXPECT_EQ(room.Find(L"Wim")->team, Spectator);
}

}
