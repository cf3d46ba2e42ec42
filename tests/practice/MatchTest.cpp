/*
 * Plays team matches without connections: heroes are put straight onto a stage, time moves by
 * server.Step, and what a player is told is caught by Record or Hear, set up before the event in
 * question. Begin opens a new stage, gives it a Match with the wanted limits and lets one hero
 * join each side, so blue and red point to the players of the latest stage.
 */
#include "practice/stage/Match.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Match.h"
#include "net/protocol/stage/Party.h"
#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {

namespace {

using namespace FromServer;
using namespace FromServer::Pvp;

class MatchTest : public TopicTest {
protected:
    Player& Join(const std::wstring& name, uint16_t team, bool spectator = false) {
        Player& player = stage->Join(Hero(name), {team, spectator});
        stage->Enter(player);
        return player;
    }

    // One against one in a battleground, from its first second.
    void Begin(Match::Limits limits, const std::wstring& names = L"") {
        // The rules are replaced before anybody joins, so both players come in under the Match.
        // The suffix gives each case new heroes, such as Ori3, so that Wins and Losses are not
        // carried over.
        stage = server.OpenStage({Hash(L"Breakwater"), 0});
        stage->rules = std::make_unique<Match>(*stage, limits, std::set<std::wstring>());
        blue = &Join(L"Ori" + names, Blue), red = &Join(L"Una" + names, Red);
        server.Step(3.1f);
    }

    Player *blue = nullptr, *red = nullptr;
};

}

TEST_F(MatchTest, ABattlegroundEndsAtItsGoalOrWhenItsTimeIsUp) {
    const struct {
        // The goal in kills, then the time in seconds; a goal of 0 leaves only the time to end the
        // match. With goal 2, the falls Red, Blue, Red give blue his second kill and the victory.
        Match::Limits limits;
        std::vector<int> fallen;
        // Begin has already used 3.1 seconds, so the 55 of the third case make 58.1, still under
        // the limit of 60.
        float seconds;
        int winner; // -1 while it goes on
    } cases[] = {{{2, 60}, {Red}, 1, -1}, {{2, 60}, {Red, Blue, Red}, 1, Blue}, {{0, 60}, {Red, Red}, 55, -1},
        {{0, 60}, {Blue}, 61, Red}, {{2, 60}, {Blue, Red}, 61, 0}};
    for (int number = 0; const auto& [limits, fallen, seconds, winner] : cases) {
        SCOPED_TRACE(++number);
        Begin(limits, std::to_wstring(number));
        const uint32_t money = blue->character.Money;
        auto &blues = Record<MissionClear>(*blue), &reds = Record<MissionClear>(*red);
        for (int team : fallen) {
            Player &victim = team == Blue ? *blue : *red, &victor = team == Blue ? *red : *blue;
            victim.Kill(&victor);
            // Long enough for the fallen to be back, as he may have to fall again.
            server.Step(10.5f);
            EXPECT_TRUE(victim.IsAlive());
        }
        server.Step(seconds - 10.5f * float(fallen.size()));
        ASSERT_EQ(blues.size(), winner >= 0);
        ASSERT_EQ(reds.size(), winner >= 0);
        for (auto [player, team, told] : {std::tuple{blue, Blue, &blues}, {red, Red, &reds}}) {
            const Character& hero = player->character;
            // Falls on the other side are kills: Red, Blue, Red makes 2 for blue and 1 for red, so
            // 20 and 10 in money.
            const int kills = int(std::ranges::count_if(fallen, [&](int victim) { return victim != team; }));
            EXPECT_EQ(hero.Wins, winner == team);
            EXPECT_EQ(hero.Money, money + uint32_t(10 * kills));
            EXPECT_EQ(hero.Losses, winner > 0 && winner != team);
            // A rise in level takes its price out of PvpExp, so it is added back; this covers one
            // rise. After Red, Blue, Red the sums are 20 + 30 = 50 for blue and 10 + 10 = 20 for
            // red.
            const uint32_t spent = hero.Info.PvpLevel > 1 ? GetData().statusInfoManager.ExpTable.at(0)[0] : 0;
            EXPECT_EQ(hero.Info.PvpExp + spent, 10 * kills + (winner < 0 ? 0 : winner == team ? 30 : 10));
            EXPECT_TRUE(told->empty() || told->front().success == (winner == team));
        }
    }
}

TEST_F(MatchTest, WhatIsWashedUpIsCarriedUntilItIsUsedUpOrItsOwnerFalls) {
    Begin({});
    auto& washedUp = Record<CreateItem>(*red);
    auto& taken = Record<AcquirePvPItem>(*red);
    auto& lost = Record<DropPvPItem>(*red);
    // While he carries a find, AttackB leads to another action than ATTACK, so true means that it
    // is used up. The two seconds let the previous blow end.
    auto attack = [&] {
        server.Step(2);
        blue->Request(ToServer::Command{ToServer::Command::AttackB});
        return blue->GetAction()->classType == Info::ActionInfo::ATTACK;
    };
    for (size_t found = 1; found <= 2; ++found) {
        while (washedUp.size() < found) server.Step(1);
        blue->position = washedUp.back().position;
        server.Step(0.1f);
        ASSERT_EQ(taken.size(), found);
        EXPECT_EQ(taken.back().playerserial, blue->serial);
        EXPECT_EQ(taken.back().itemid, washedUp.back().itemname);
        // The second find stays unused, so that he still carries it when he falls.
        if (found == 2) break;
        for (uint32_t use = GetData().itemInfoManager.Retrieve(taken.back().itemid)->MaxUse; use; --use)
            EXPECT_FALSE(attack());
        EXPECT_TRUE(attack());
    }
    EXPECT_TRUE(lost.empty());
    blue->Kill();
    EXPECT_EQ(lost.size(), 1u);
}

TEST_F(MatchTest, AWordReachesWhomItIsMeantFor) {
    Begin({});
    std::string watching;
    // Has to be set before Eve and Ada join. Wim plays and is not reported.
    red->Hear<NotifySpectatorInOut>(
        [&](const auto& m) { watching += (m.Entered ? "+" : "-") + StringUtil::ToUtf8(m.CharacterName); });
    Player *mate = &Join(L"Wim", Blue), *watcher = &Join(L"Eve", Blue, true), *friendly = &Join(L"Ada", Blue, true);
    const struct {
        Player* speaker;
        Constants::ChatTypes type;
        // In the order of stage->players, as the lists are compared element by element.
        std::vector<Player*> hear;
    } lines[] = {{blue, Constants::NormalChat, {blue, red, mate, watcher, friendly}},
        {blue, Constants::TeamChat, {blue, mate}},
        {watcher, Constants::NormalChat, {blue, red, mate, watcher, friendly}},
        {watcher, Constants::TeamChat, {watcher, friendly}}};
    std::vector<Player*> heard;
    for (Player* player : stage->players) {
        player->Hear<Chat>([=, &heard](const auto&) { heard.push_back(player); });
        player->Hear<SpectatorChat>([=, &heard](const auto& m) {
            // A word of blue's that came as SpectatorChat would fail here.
            EXPECT_EQ(m.characterName, L"Eve");
            heard.push_back(player);
        });
    }
    for (const auto& [speaker, type, hear] : lines) {
        heard.clear();
        speaker->Request(ToServer::Chat{type, L"hello"});
        EXPECT_EQ(heard, hear) << StringUtil::ToUtf8(speaker->GetName()) << type;
    }
    stage->Remove(*watcher);
    EXPECT_EQ(watching, "+Eve+Ada-Eve");
}

}
