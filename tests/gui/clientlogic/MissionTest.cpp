/*
 * Runs a mission from its first blows to its result and then into a new stage. The server's
 * messages change players, monsters and experience, Mission turns them into statistics and
 * signals, and the tests compare the sums. Entering a stage is what clears all this, so the second
 * test fills the state before it enters again.
 */
#include "gui/clientlogic/Mission.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/item/TradeState.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Party.h"
#include "net/protocol/stage/Trade.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using MissionTest = Tests::StateTest;

TEST_F(MissionTest, ItsResultHoldsWhatThePlayerDid) {
    Enter(L"000101");
    AddPlayer(2, L"Finn");
    AddNpc(5, L"Murkle");
    AddNpc(6, L"Murkle");
    auto strike = [this](uint32_t target, float hp, uint32_t by) {
        server.Tell(FromServer::ChangeStatus{.objectserial = target, .hp = hp, .mp = 1, .bywhom = by});
    };
    // The kill and the two hits of the combo come from the first two blows. The repeated zero must
    // raise neither, and Finn's blow on the other one is not counted for Me.
    for (float hp : {0.5f, 0.f, 0.f}) strike(5, hp, Me); // the last one is told twice
    strike(6, 0, 2);
    server.Tell(FromServer::XpGain{0, 30, 4});
    state.player.ChangeMoney(250);
    int ends = 0, results = 0;
    auto ended = state.mission.cleared.Connect([&](bool) { ++ends; });
    auto due = state.mission.resultDue.Connect([&] { ++results; });
    // The end is told twice, yet both signals may come only once. The frames that follow give a
    // second result the time to show up.
    for (int told = 0; told < 2; ++told) server.Tell(FromServer::MissionClear{true, 62, 3});
    for (int frame = 0; frame < 20; ++frame) state.Update(0.01f);
    const Mission::Statistics& sums = state.mission.statistics;
    EXPECT_EQ(std::tuple(sums.kills, sums.bestCombo, sums.exp, sums.pvpExp), std::tuple(1, 2, 30, 4));
    EXPECT_EQ(std::tuple(sums.money, sums.secrets, sums.seconds), std::tuple(250, 3, 62));
    EXPECT_EQ(std::pair(ends, results), std::pair(1, 1));

    state.player.lives = 3;
    EXPECT_EQ(state.mission.GetRank(), 4);

    // Half his health is taken first, so that the full health after CloseResult is seen to come
    // from the campfire.
    strike(Me, 0.5f, 5);
    state.mission.CloseResult();
    EXPECT_TRUE(state.mission.campfire);
    EXPECT_EQ(state.player.hpRatio, 1) << "he rests";
}

TEST_F(MissionTest, ANewStageBeginsAfresh) {
    Enter(L"000101");
    AddPlayer(2, L"Finn");
    AddNpc(5, L"Murkle");
    // Measured while Finn is there. He has to be added before the monster, whose health is
    // compared below with that of one met alone.
    const uint32_t health = state.objects.FindNpc(5)->maxHp;
    server.Tell(FromServer::VoteStart{2, Party::Proposal::Kick, {}, L"Alice"});
    server.Tell(FromServer::RequestTrade{2});
    server.Tell(FromServer::ChangeStatus{.objectserial = 5, .hp = 0, .mp = 1, .bywhom = Me});
    server.Tell(FromServer::PlayerDied{Me, 0});
    server.Tell(FromServer::MissionClear{true, 62, 3});
    // Shows that everything was really set, without which the same check after entering would
    // prove nothing.
    EXPECT_TRUE(state.doing.trading && state.doing.voting && state.player.dead && state.mission.ended);
    Enter(L"000101");
    EXPECT_FALSE(state.doing.trading || state.doing.voting || state.player.dead || state.mission.ended);
    EXPECT_TRUE(state.party.members.empty() && !state.objects.Find(5));
    EXPECT_EQ(std::pair(state.mission.statistics.kills, state.mission.combo.count), std::pair(0, 0));
    // The earlier vote is gone, so a new proposal may be made.
    EXPECT_TRUE(state.party.CanRequest({Party::Proposal::MissionClear}));
    AddNpc(5, L"Murkle");
    EXPECT_LT(state.objects.FindNpc(5)->maxHp, health) << "it meets him alone";
}

}
