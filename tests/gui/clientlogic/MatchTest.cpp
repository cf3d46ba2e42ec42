/*
 * Plays small team matches by telling the client what a server would, and checks the scores,
 * ranking, rewards and kill series it derives. Begin comes first in each test, as entering a stage
 * clears the match and the players have to be added afterwards. The two stages score differently:
 * Tidering adds up the lives a team has left, Breakwater its kills. Deaths may reach the client by
 * several messages, and much here makes sure that one fall is counted once.
 */
#include "gui/clientlogic/Match.h"

#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Match.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Alice and Finn against Bram.
class MatchTest : public Tests::StateTest {
protected:
    static constexpr uint32_t Finn = 2, Bram = 3;

    void Begin(const wchar_t* stage) {
        Enter(stage);
        AddPlayer(Finn, L"Finn", Match::Blue);
        AddPlayer(Bram, L"Bram", Match::Red);
    }

    // One death arrives as two messages, first the fall without a killer and then the one that
    // names him. Together they must count as a single death and a single kill.
    void Kill(uint32_t victim, uint32_t killer) {
        server.Tell(FromServer::PlayerDied{victim, 0});
        server.Tell(FromServer::Pvp::PlayerDie{victim, killer});
    }

    std::pair<int, int> GetScores() const { return {match.GetTeamScore(Match::Blue), match.GetTeamScore(Match::Red)}; }

    Match& match = state.match;
};

TEST_F(MatchTest, ADeathMatchCountsEachDeathOnce) {
    Begin(L"Tidering");
    // Three lives each: two fighters make 6, one makes 3. Each death takes one from the victim's
    // team, and when Finn leaves, his three go with him: 5 - 3 = 2.
    EXPECT_EQ(GetScores(), std::pair(6, 3));
    Kill(Bram, Finn);
    Kill(Me, Bram);
    EXPECT_EQ(GetScores(), std::pair(5, 2));
    EXPECT_EQ(match.GetRanking(Match::Blue)[0]->name, L"Finn");
    server.Tell(FromServer::DestroyObject{Finn});
    EXPECT_EQ(GetScores(), std::pair(2, 2));
}

TEST_F(MatchTest, ALatecomerLearnsTheScoreAndMayFight) {
    Begin(L"Breakwater");
    EXPECT_TRUE(match.waiting);
    float left = 0;
    auto clock = match.countdown.Connect([&](float seconds) { left = seconds; });
    server.Tell(FromServer::Pvp::BattleGroundInfo{{.GoalKillCount = 30, .LimitPlayTime = 300}});
    // A limit of 0 raises no countdown, so the 300 of the message before stays.
    server.Tell(FromServer::Pvp::BattleGroundInfo{{.GoalKillCount = 30, .LimitPlayTime = 0}});
    EXPECT_EQ(left, 300) << "no limit sets no clock";
    // The first list holds deaths, the second kills. They set the numbers from which later deaths
    // count on, so Bram's 4 become 5 below.
    server.Tell(FromServer::Pvp::MatchResultInfo{{{Bram, 4}, {Finn, 1}}, {{Finn, 4}, {Bram, 1}}});
    // Number 9 is no team of this match, and its score must not disturb the others. The second
    // message gives no time and leaves the clock at 100.
    server.Tell(FromServer::Pvp::NotifyBattleGroundInfo{{{1, 7}, {2, 2}, {9, 9}}, 100});
    server.Tell(FromServer::Pvp::NotifyBattleGroundInfo{{{1, 7}, {2, 2}}});
    EXPECT_EQ(left, 100);
    EXPECT_TRUE(match.started && !match.waiting);
    // Four deaths do not put him out here, unlike three on Tidering, where lives are counted.
    EXPECT_FALSE(state.objects.FindPlayer(Bram)->dead);
    Kill(Bram, Me);
    // The kill is added to the 7 the server told for the team. Adding up the fighters would give 4
    // + 1 = 5 instead.
    EXPECT_EQ(GetScores(), std::pair(8, 2));
    EXPECT_EQ(match.fighters[Bram].deaths, 5);
    EXPECT_EQ(match.fighters[Finn].kills, 4);
    Begin(L"Tidering");
    EXPECT_EQ(match.goal, 0);
}

TEST_F(MatchTest, WhoFellBeforeTheLatecomerCameIsDeadAndCountedOnce) {
    Begin(L"Tidering");
    constexpr uint32_t Nils = 4;
    // With no health he is dead from the start. The fall and the list that follow speak of the
    // same death, so red has 3 + 3 - 1 = 5 lives.
    server.Tell(FromServer::CreatePlayer{
        .playerserial = Nils, .charactername = L"Nils", .level = 5, .pvpLevel = 1, .hp = 0, .team = Match::Red});
    EXPECT_TRUE(state.objects.FindPlayer(Nils)->dead);
    server.Tell(FromServer::PlayerDied{Nils, 0});
    server.Tell(FromServer::Pvp::MatchResultInfo{{{Nils, 1}}, {}});
    EXPECT_EQ(GetScores(), std::pair(6, 5));
    // Only after a revival is the next fall a new death, which brings him to two and red to 4.
    server.Tell(FromServer::Revive{Nils, 1, 1, 1});
    Kill(Nils, Me);
    EXPECT_EQ(GetScores(), std::pair(6, 4));
    EXPECT_EQ(match.fighters[Nils].deaths, 2);

    // These numbers replace the old ones: two deaths leave Finn one of his three lives, three
    // leave Bram none.
    server.Tell(FromServer::Pvp::MatchResultInfo{{{Finn, 2}, {Bram, 3}}, {}});
    EXPECT_FALSE(state.objects.FindPlayer(Finn)->dead) << "his last life";
    EXPECT_TRUE(state.objects.FindPlayer(Bram)->dead);
}

TEST_F(MatchTest, ANewMatchKnowsNothingOfTheLastOne) {
    Begin(L"Breakwater");
    server.Tell(FromServer::Pvp::NotifySpectators{{L"Tim"}});
    server.Tell(FromServer::Pvp::NotifyBattleGroundInfo{{{1, 7}, {2, 2}}, 100});
    Kill(Bram, Me);
    match.SetSpectatorTarget(Finn);
    // The same stage is entered again, so the reset cannot depend on a change of stage.
    Begin(L"Breakwater");
    EXPECT_TRUE(match.waiting && !match.started && match.spectators.empty());
    EXPECT_EQ(GetScores(), std::pair(0, 0));
    EXPECT_EQ(match.fighters[Me].kills, 0);
    EXPECT_EQ(match.spectatorTarget, 0u);
}

TEST_F(MatchTest, AFallThatNamesTheVictorCountsForBoth) {
    Begin(L"Breakwater");
    // Here both messages name the killer, and Finn still gets one kill, not two.
    server.Tell(FromServer::PlayerDied{Bram, Finn});
    server.Tell(FromServer::Pvp::PlayerDie{Bram, Finn});
    EXPECT_EQ(std::pair(match.fighters[Finn].kills, match.fighters[Finn].deaths), std::pair(1, 0));
    EXPECT_EQ(std::pair(match.fighters[Bram].kills, match.fighters[Bram].deaths), std::pair(0, 1));
}

// For a fighter, success decides: his team wins at 1:3 if he is told so, and the other one if not,
// though failure at 3:3 is a draw. For a spectator success is ignored and the kills decide. In the
// last case red leads 3:1 but has nobody left, so blue wins.
TEST_F(MatchTest, NobodyHasWonADrawAndNoTeamThatHasLeft) {
    const struct {
        bool watches, success, redLeaves;
        uint8_t blueKills, redKills;
        std::optional<Match::Team> winner;
    } cases[] = {
        {false, true, false, 1, 3, Match::Blue},
        {false, false, false, 1, 3, Match::Red},
        {false, false, false, 3, 3, {}},
        {true, false, false, 3, 3, {}},
        {true, true, false, 1, 3, Match::Red},
        {true, false, true, 1, 3, Match::Blue},
    };
    for (const auto& [watches, success, redLeaves, blueKills, redKills, winner] : cases) {
        Begin(L"Breakwater");
        server.Tell(FromServer::Pvp::NotifyBattleGroundInfo{{{1, blueKills}, {2, redKills}}, 100});
        if (redLeaves) server.Tell(FromServer::DestroyObject{Bram});
        state.place.spectator = watches;
        EXPECT_EQ(match.GetWinner(success), winner) << int(blueKills) << ':' << int(redKills);
        state.place.spectator = false;
    }
}

TEST_F(MatchTest, TheBetterFighterStandsFirst) {
    Begin(L"Breakwater");
    // Kills count first, then fewer deaths, then the lower level. Against Finn's 2:2, Alice leads
    // with 3:9 and 2:1 but falls behind with 1:0 and 2:3.
    match.fighters[Finn] = {Match::Blue, 2, 2};
    for (auto [kills, deaths, first] : {std::tuple{3, 9, L"Alice"}, {1, 0, L"Finn"}, {2, 1, L"Alice"}, {2, 3, L"Finn"},
             {2, 2, L"Finn"}}) { // whose level is lower
        match.fighters[Me] = {Match::Blue, kills, deaths};
        EXPECT_EQ(match.GetRanking(Match::Blue).at(0)->name, first) << kills << ':' << deaths;
    }
}

TEST_F(MatchTest, TheRewardGrowsWithKillsAndShrinksWithDeaths) {
    Begin(L"Breakwater");
    // The rate begins at 23 and stops growing at twelve kills, so a thirteenth still gives 124.
    // Deaths have no such floor: three bring it to 0 and a fourth below it.
    for (auto [kills, deaths, rate] : {std::tuple{0, 0, 23}, {12, 0, 124}, {13, 0, 124}, {0, 3, 0}, {0, 4, -7}}) {
        match.fighters[Me] = {Match::Blue, kills, deaths};
        EXPECT_EQ(match.GetLocalGoldRewardRate(), rate) << kills << ':' << deaths;
    }
}

TEST_F(MatchTest, OnlyTheOwnKillsInQuickSuccessionAreASeries) {
    Begin(L"Breakwater");
    std::vector<int> series;
    auto heard = match.deaths.killed.Connect([&](uint32_t, uint32_t, int count) { series.push_back(count); });
    // The pause is measured from his own last kill, with a limit between 9 and 11 seconds. Finn's
    // kill reports 1 and does not break the series, so the next one of Me is the third; 11 seconds
    // later it starts again at 1.
    for (auto [pause, killer] : {std::pair{0, Me}, {9, Me}, {1, Finn}, {1, Me}, {11, Me}}) {
        state.Update(float(pause));
        Kill(Bram, killer);
    }
    EXPECT_EQ(series, (std::vector{1, 2, 1, 3, 1}));
    Begin(L"Breakwater");
    Kill(Bram, Me);
    EXPECT_EQ(series.back(), 1) << "a new match, a new series";

    std::pair<uint32_t, uint32_t> saved;
    auto told = match.deaths.revived.Connect([&](uint32_t who, uint32_t by) { saved = {who, by}; });
    server.Tell(FromServer::Pvp::PlayerSave{Finn, Me});
    EXPECT_EQ(saved, std::pair(Finn, Me));
}

TEST_F(MatchTest, ASpectatorSeesTheComboOfWhomHeWatches) {
    Begin(L"Breakwater");
    state.place.spectator = true;
    match.SetSpectatorTarget(Finn);
    float health = 1;
    // Of these three hits two are Finn's, and only those count while he is watched. His miss
    // afterwards adds nothing, although the health it reports is lower.
    for (uint32_t attacker : {Finn, Me, Finn})
        server.Tell(FromServer::ChangeStatus{.objectserial = Bram, .hp = health -= 0.1f, .mp = 1, .bywhom = attacker});
    server.Tell(FromServer::ChangeStatus{
        .objectserial = Bram, .hp = health - 0.1f, .mp = 1, .bywhom = Finn, .flag = FromServer::ChangeStatus::Miss});
    EXPECT_EQ(state.mission.combo.count, 2);
    match.SetSpectatorTarget(Me);
    EXPECT_EQ(state.mission.combo.count, 0);
}

TEST_F(MatchTest, ItIsKnownWhoWatches) {
    Begin(L"Breakwater");
    server.Tell(FromServer::Pvp::NotifySpectators{{L"Tim", L"Ann"}});
    // Tim is reported a second time but stays listed once, Joe joins at the end and Ann goes.
    for (auto [isIn, name] : {std::pair(true, L"Tim"), {true, L"Joe"}, {false, L"Ann"}})
        server.Tell(FromServer::Pvp::NotifySpectatorInOut{name, isIn});
    EXPECT_EQ(match.spectators, (std::vector<std::wstring>{L"Tim", L"Joe"}));
}

TEST_F(MatchTest, AnItemLastsForItsUses) {
    Begin(L"Breakwater");
    constexpr uint32_t Salve = StringUtil::Hash(L"RingSalve"), Fury = StringUtil::Hash(L"RingFury");
    server.Tell(FromServer::UsePvPItem{{Me, Salve}}); // with empty hands
    // A use that arrives ahead of its item is kept for a short while and charged to it later.
    // Without this pause the Salve would lose one of its four uses at once.
    state.Update(2);
    server.Tell(FromServer::AcquirePvPItem{{Me, Salve}});
    // Using another item than the one held takes nothing from the Salve: its first own use still
    // leaves 3.
    server.Tell(FromServer::UsePvPItem{{Me, Fury}});
    for (int left : {3, 2, 1, 0}) {
        server.Tell(FromServer::UsePvPItem{{Me, Salve}});
        EXPECT_EQ(match.fighters[Me].item ? match.fighters[Me].itemUses : 0, left);
    }
    state.Update(2); // what was used before it was there has lapsed
    server.Tell(FromServer::AcquirePvPItem{{Me, Fury}});
    server.Tell(FromServer::UsePvPItem{{Me, Fury}});
    EXPECT_FALSE(match.fighters[Me].item) << "its only use";
}

}
