#include "practice/server/PvpRoom.h"
#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {

using PvpRoomTest = TopicTest;

TEST_F(PvpRoomTest, AGameStartsWithEvenTeamsThatAreReady) {
    using enum PvpAnswer::StartGame::Refusal;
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

}
