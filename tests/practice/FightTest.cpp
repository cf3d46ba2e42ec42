/*
 * Puts players on a stage, sends requests as their clients would, moves time on with server.Step
 * and checks the positions, states and messages that come of it. Face provides one passive
 * opponent, Duel a match against Tova, and Conquer lets a mind play a whole island. Record returns
 * a list that goes on growing, so it has to be called before the messages a test wants to count,
 * and often is called late on purpose to leave out earlier ones.
 */
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Party.h"
#include "practice/stage/Match.h"
#include "practice/stage/Mind.h"
#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {

namespace {

using namespace FromServer;
using ToServer::Command;

constexpr Command Right{Command::Move, 6}, Stop{Command::Stop}, AttackA{Command::AttackA}, AttackB{Command::AttackB};

class FightTest : public TopicTest {
protected:
    // The player is on the first island with one other only, who stands so far in front and doesn't fight back.
    Player& Face(Character& character, const wchar_t* name, float distance = 50) {
        Player& player = Enter(character);
        for (Actor* other : stage->GetActors())
            if (other != &player) stage->Remove(*other, true);
        enemy = stage->Spawn(name, player.position + Math::Vector3{distance, 0, 0}, Seat::Monsters);
        // Things without a mind can be faced too, hence the question. A test that wants a fight
        // sets fights again after Face.
        if (enemy->mind) enemy->mind->fights = false;
        return player;
    }

    // The list holds the messages of all actors in the order they came, so it is filtered by
    // serial. Each name is followed by a blank, which is why the expected texts end in one.
    static std::wstring ActionsOf(const Actor& actor, const std::vector<ChangeAction>& changes) {
        std::wstring names;
        for (const ChangeAction& change : changes)
            if (change.objectserial == actor.serial)
                names += actor.FindAction(change.animation)->actionName.text + L" ";
        return names;
    }

    void Conquer(Character& hero, const wchar_t* group, uint16_t level) {
        // Enter joins a stage that already stands, as the tests with two players show, so the old
        // one has to go before another group or level can be entered.
        stage.reset();
        Player& player = Enter(hero, group, level);
        player.mind = std::make_unique<Mind>(player);
        // A crate at the first location centre serves as leader. The mind follows it and so walks
        // the hero through the island, and with an offset of zero it aims at the very centre.
        player.mind->leader = stage->Spawn(L"Crate", stage->info.LocationCenters.at(0), Seat::Heroes)->serial;
        player.mind->offset = {};
        auto& cleared = Record<MissionClear>(player);
        int drunk = 0, deaths = 0, steps = 0;
        // At 0.2 seconds a step this gives up after 400 seconds. The message below divides by 5 to
        // get seconds again: 1000 steps are 200 s.
        for (; steps < 2000 && cleared.empty(); ++steps) {
            server.Step(0.2f);
            const ItemSlot* potion = hero.Items.FindItem(Hash(Potion));
            // Rising comes before drinking, and each rise costs a life: with 3 left he goes on
            // with 2. With none left nothing is done here and the stage decides. The potion is
            // looked up anew in each step because its slot may have changed, and drunk counts
            // requests, not their success.
            if (!player.IsAlive() && player.lives) player.Revive(player.lives - 1), ++deaths;
            else if (potion && player.hp < 0.3f) player.Request(ToServer::Use{potion->Position}), ++drunk;
        }
        EXPECT_TRUE(cleared.size() == 1 && cleared[0].success)
            << Format("class %d in %s %d at level %d after %d s, %d potions and %d deaths", hero.Info.ClassType,
                   StringUtil::ToUtf8(group), level, hero.Info.Level, steps / 5, drunk, deaths);
    }

    // A death match against Tova that has just begun.
    Player& Duel(Character& character) {
        // The order counts: the rules stand before anybody comes in, Tova is there before the
        // player, and the last 3.5 seconds let the match begin.
        stage = server.OpenStage({Hash(L"Tidering"), 0});
        stage->rules = std::make_unique<Match>(*stage, Match::Limits(), std::set<std::wstring>());
        enemy = &stage->Bring(Tova, {2});
        Player& player = stage->Join(character, {1});
        stage->Enter(player);
        server.Step(3.5f);
        return player;
    }

    // Null until Face or Duel sets it. It belongs to the current stage, so after a reset it must
    // be set again before use.
    Actor* enemy = nullptr;
};

}

TEST_F(FightTest, AMatchWaitsForNobodyWhoHasLeftAndAnEmptyRingPaysNothing) {
    Character& hero = Hero();
    stage = server.OpenStage({Hash(L"Tidering"), 0});
    stage->rules =
        std::make_unique<Match>(*stage, Match::Limits(), std::set<std::wstring>{hero.Info.CharacterName, L"Wren"});
    Player& player = stage->Join(hero, {1});
    auto& over = Record<MissionClear>(player);
    // The match expects two names, but only the hero comes and reports that he has loaded. Five
    // seconds change nothing; only when Wren is given up does the match end, with neither a win
    // nor experience for him.
    stage->rules->Loading(player, 1);
    server.Step(5);
    EXPECT_TRUE(over.empty());
    stage->rules->GaveUp(L"Wren");
    server.Step(5);
    EXPECT_EQ(over.size(), 1);
    EXPECT_EQ(hero.Wins, 0);
    EXPECT_EQ(hero.Info.PvpExp, 0);
}

TEST_F(FightTest, APlayerRunsAtHisSpeedAndGoesAlongAWall) {
    Player& player = Enter(Hero());
    stage->peaceful = true;
    Math::Vector3 start = player.position;
    player.Request(Right);
    server.Step(1);
    EXPECT_NEAR(player.position.x - start.x, 130, 1);
    player.Request(Command{Command::Dash, 6});
    EXPECT_EQ(player.GetAction()->actionName.hash, Hash(L"Dash"));

    // Direction 3 slants towards larger x and smaller z. After eight seconds a place 60 lower in z
    // can't be walked on, so he has reached the wall, and yet x has grown by more than 700: the
    // wall takes away only the part of his motion that leads into it.
    player.Request(Command{Command::Move, 3});
    server.Step(8);
    EXPECT_TRUE(stage->IsWalkable(player.position, player.radius));
    EXPECT_FALSE(stage->IsWalkable(player.position - Math::Vector3{0, 0, 60}, player.radius));
    EXPECT_GT(player.position.x, start.x + 700);

    player.Request(Stop);
    start = player.position;
    server.Step(1);
    EXPECT_EQ(player.position, start);
}

TEST_F(FightTest, KeysChainIntoAComboThatKnocksDown) {
    Player& player = Face(Hero(), L"Mudgrim");
    auto& changes = Record<ChangeAction>(player);
    auto& hits = Record<ChangeStatus>(player);
    // The same key is pressed three times, but the third press yields AtkB1: the combo chooses the
    // blow, not the key alone.
    for (int press = 0; press < 3; ++press) {
        player.Request(AttackA);
        server.Step(0.2f);
    }
    server.Step(4);
    EXPECT_EQ(ActionsOf(player, changes), L"AtkA1 AtkA2 AtkB1 Stand ");
    EXPECT_EQ(ActionsOf(*enemy, changes), L"HitFront HitFront Fall Rise Stand ");
    ASSERT_EQ(hits.size(), 3);
    EXPECT_EQ(hits[1].bywhat, Hash(L"AtkA2"));
    EXPECT_LT(hits[2].hp, hits[1].hp);
    // Face put the enemy 50 in front of the starting point, so passing 75 means the blows have
    // pushed it at least 25.
    EXPECT_GT(enemy->position.x, stage->info.PlayerStartingPoints[0][0].Position.x + 75);
}

TEST_F(FightTest, WhoIsInTheAirCanBeKeptThereForAWhile) {
    Player& player = Face(Hero(), L"Mudgrim");
    // Enough to outlast forty blows. As hp is a share of maxHp, raising the maximum alone leaves
    // the enemy at full health.
    enemy->status.maxHp = 10000;
    auto& hits = Record<ChangeStatus>(player);
    player.Request(AttackB);
    for (int press = 0; press < 40; ++press) {
        server.Step(0.2f);
        // Blows push the enemy away, so it is put back within reach before each press. Otherwise
        // the count could end because of the distance and not because of the limit of 8.
        enemy->position.x = player.position.x + 50;
        player.Request(AttackA);
    }
    EXPECT_EQ(std::ranges::max(hits, {}, &ChangeStatus::airComboCount).airComboCount, 8);
}

TEST_F(FightTest, EveryClassDefeatsAMonsterAndEveryShotEnds) {
    for (int classType = 0; classType < Constants::ClassCount; ++classType) {
        SCOPED_TRACE(classType);
        stage.reset();
        Player& player = Face(Hero(Format(L"Hero%d", classType), classType), L"Murkle");
        enemy->mind->fights = true;
        // Kept apart from the actor, because the loop asks by serial whether the enemy still
        // exists and the pointer is of no use once it is gone.
        uint32_t serial = enemy->serial;
        auto& shots = Record<CreateProjectile>(player);
        auto& gone = Record<DestroyObject>(player);
        for (int press = 0; press < 100 && stage->Find(serial); ++press) {
            player.Request(AttackA);
            server.Step(0.25f);
        }
        // Shots that were still flying when the enemy fell get time to end; without this there
        // could be fewer DestroyObject messages for projectiles than shots.
        server.Step(3);
        EXPECT_EQ(std::ranges::count(gone, serial, &DestroyObject::Serial), 1);
        EXPECT_EQ(std::ranges::count(gone, Constants::Projectile, &DestroyObject::Type), shots.size());
        EXPECT_GT(player.character.Info.Exp, 0);
    }
}

TEST_F(FightTest, EverySkillDoesSomethingOnceAndCoolsDown) {
    for (int classType = 0; classType < Constants::ClassCount; ++classType)
        for (auto [group, level] : Veteran(classType).Skills) {
            SCOPED_TRACE(Format("%d %u", classType, group));
            stage.reset();
            Player& player = Face(Veteran(classType), L"Colossus", 90);
            // At full health a skill that heals would have nothing to change and would seem to do
            // nothing.
            player.hp = 0.5f;
            auto& casts = Record<Cast>(player);
            auto& changes = Record<ChangeStatus>(player);
            auto& bundles = Record<ChangeStage>(player);
            size_t actors = stage->GetActors().size();
            player.Request(ToServer::Cast{group});
            if (player.mp == 1) continue; // costs nothing: it lasts
            server.Step(1.6f);
            // The same skill is asked for again 1.6 seconds later, while it cools down, so there
            // must still be one cast only.
            player.Request(ToServer::Cast{group});
            EXPECT_EQ(casts.size(), 1);
            EXPECT_TRUE(changes.size() > 1 || !bundles.empty() || stage->GetActors().size() > actors);
            for (const auto& given : bundles) {
                // Bundles with allianceType 2 must have gone to the other team, and the rest to
                // the player's own.
                bool isHarm = GetData().stateBundleInfoManager.Retrieve(given.id)->allianceType == 2;
                EXPECT_EQ(stage->Find(given.serial)->team != player.team, isHarm) << given.id;
            }
        }
}

TEST_F(FightTest, AFallEndsTheCoolDowns) {
    Player& player = Face(Veteran(Constants::Dod), L"Mudgrim");
    auto& casts = Record<Cast>(player);
    // The two casts are only 2.1 seconds apart. The second one counts because the fall has cleared
    // the cool-down; if that were kept, casts would stay at 1.
    for (int life = 0; life < 2; ++life) {
        player.Request(ToServer::Cast{Hash(L"Mend")});
        player.Kill();
        server.Step(0.1f);
        player.Revive(0);
        server.Step(2);
    }
    EXPECT_EQ(casts.size(), 2);
}

TEST_F(FightTest, ABlowBreaksOffNoSkillAndAKeyPressedWhileFlinchingCounts) {
    Player& player = Face(Veteran(Constants::Dod), L"Mudgrim");
    auto& casts = Record<Cast>(player);
    auto& changes = Record<ChangeAction>(player);
    auto strike = [&] {
        const auto& blow = enemy->FindAction(L"AtkA1")->States;
        // One blow may take nothing, so it is repeated until hp has changed. The loss is a share
        // and is turned into points: 0.08 of a maxHp of 250 would be 20, which passes, while 0.081
        // would be 20.25 and fail.
        float hp = player.hp;
        while (player.hp == hp) player.Suffer(*enemy, FindState(blow, Info::StateInfo::ATTACK)->params, 0, {-1, 0, 0});
        const float points = (hp - player.hp) * player.status.maxHp;
        EXPECT_NEAR(points, std::round(points), 0.01f) << "players read whole numbers";
    };
    player.Request(ToServer::Cast{Hash(L"Mend")});
    server.Step(0.3f);
    strike();
    // Read after the blow, so that the rise below can only come from the healing that goes on in
    // spite of it.
    float hp = player.hp;
    server.Step(0.6f);
    EXPECT_GT(player.hp, hp);
    server.Step(1);

    changes.clear();
    strike();
    player.Request(ToServer::Cast{Hash(L"Fireball")});
    // Still the cast of Mend alone, since casts, unlike changes, wasn't cleared. The fireball
    // waits until the flinch is over and then makes it two.
    EXPECT_EQ(casts.size(), 1);
    server.Step(2);
    EXPECT_EQ(casts.size(), 2);
    strike();
    player.Request(AttackA);
    server.Step(2);
    EXPECT_EQ(ActionsOf(player, changes), L"HitFront Stand Fireball1 Stand HitFront Stand AtkA1 Stand ");
}

TEST_F(FightTest, ABombHurtsAllAroundItsGoal) {
    Player& player = Face(Veteran(Constants::Zazaz), L"Mudgrim", 100);
    const Actor& other = *stage->Spawn(L"Mudgrim", enemy->position + Math::Vector3{20, 0, 0}, Seat::Monsters);
    // Copied before the bombs fall, since a target may no longer be on the stage when the hits are
    // counted.
    const uint32_t serials[] = {enemy->serial, other.serial};
    auto& hits = Record<ChangeStatus>(player);
    for (int bomb = 0; bomb < 2; ++bomb) { // one may miss
        player.Request(ToServer::Cast{Hash(L"Bomb")});
        server.Step(7);
    }
    for (uint32_t serial : serials) EXPECT_TRUE(std::ranges::count(hits, serial, &ChangeStatus::objectserial));
}

TEST_F(FightTest, WispsCircleTheirCaller) {
    Player& player = Face(Hero(), L"Hushcaller", 100);
    player.position = enemy->position + Math::Vector3{0, 0, 70}; // they set out to the right and to the left of it
    enemy->Act(Hash(L"Cast"));
    server.Step(0.7f);
    // He stands 70 aside in z while the wisps set out along x, so flying straight on they would
    // miss him. He is unhurt at first and hurt within the next three seconds, which shows that
    // they come round.
    EXPECT_EQ(player.hp, 1);
    server.Step(3);
    EXPECT_LT(player.hp, 1);
}

TEST_F(FightTest, WhoFadesFromSightIsLeftAloneUntilHeStrikes) {
    Player& player = Face(Veteran(Constants::Vazuz), L"Murkle", 100);
    enemy->mind->fights = true;
    server.Step(0.3f);
    // Without this the later check that the enemy has lost him would also pass if it had never
    // noticed him.
    EXPECT_TRUE(enemy->mind->HasEnemy());
    player.Request(ToServer::Cast{Hash(L"Shadow")});
    server.Step(2);
    EXPECT_TRUE(player.IsHidden());
    EXPECT_FALSE(enemy->mind->HasEnemy());
    player.Request(AttackA);
    server.Step(0.3f);
    EXPECT_FALSE(player.IsHidden());
    EXPECT_TRUE(enemy->mind->HasEnemy());
}

TEST_F(FightTest, ACompanionFollowsWhoBroughtHim) {
    Enter(Hero(L"Wren")); // who stays where she is
    Player& player = Enter(Hero());
    stage->peaceful = true;
    SayWord(player, L"bring Tova");
    const Player& tova = *stage->FindPlayer(Tova.name);
    const float start = tova.position.x;
    player.Request(Right);
    server.Step(5);
    // Five seconds at 130 a second make about 650, so 400 leaves some room. Wren entered first and
    // stands still, so Tova can only keep up by following the one who asked for her.
    EXPECT_GT(player.position.x, start + 400);
    EXPECT_NEAR(tova.position.x, player.position.x, 200);
}

TEST_F(FightTest, AMonsterTurnsToWhomItStrikes) {
    Player& player = Face(Hero(), L"Murkle");
    enemy->mind->fights = true;
    for (float side : {-1.f, 1.f, -1.f}) {
        int step = 0;
        do {
            // Health and place are set anew before each step, so the player neither dies nor slips
            // out of reach while the monster makes up its mind. It has 200 steps of 0.05, or ten
            // seconds, to begin an attack.
            player.hp = 1;
            player.position = enemy->position + Math::Vector3{30 * side, 0, 0};
            server.Step(0.05f);
        } while (++step < 200 && enemy->GetAction()->classType != Info::ActionInfo::ATTACK);
        EXPECT_EQ(enemy->direction.x, side);
        // Lets the attack run out, or the next round would take it for a new one and check the
        // direction too early.
        server.Step(1.5f);
    }
}

TEST_F(FightTest, WhatFallsOutLiesBesideButInNoWall) {
    Player& player = Enter(Hero());
    auto& drops = Record<CreateItem>(player);
    Math::Vector3 place = player.position;
    for (float step : {0.f, 1.f, -1.f}) { // in the open, and at both edges of the way
        while (step && stage->IsWalkable(place + Math::Vector3{0, 0, step}, 0)) place.z += step;
        stage->Spawn(L"Flotsam", place, Seat::Monsters)->Kill(&player);
        ASSERT_FALSE(drops.empty());
        EXPECT_TRUE(step || drops.back().position != place);
        EXPECT_TRUE(stage->IsWalkable(drops.back().position, 0)) << step;
    }
}

TEST_F(FightTest, BundlesSlowHurtAndEnd) {
    Player& player = Face(Hero(), L"Pots", 500);
    stage->Spawn(L"Murkle", {1900, 0, 400}, Seat::Monsters);
    auto& changes = Record<ChangeStage>(player);
    player.AddBundle(L"Slow", *enemy);
    float start = player.position.x;
    player.Request(Right);
    server.Step(1);
    // Slow leaves 0.6 of the usual speed: 78 in a second instead of 130.
    EXPECT_NEAR(player.position.x - start, 130 * 0.6f, 1);
    player.Request(Stop);
    // This makes 3.9 seconds since the bundle was added, just short of its end; the next 0.2 go
    // past it.
    server.Step(2.9f);
    EXPECT_EQ(changes.size(), 1) << "it lasts four seconds";
    server.Step(0.2f);
    EXPECT_EQ(changes.size(), 2);
    player.AddBundle(L"Burn", *enemy);
    server.Step(5.5f);
    EXPECT_NEAR((1 - player.hp) * player.status.maxHp, 23, 3.1f); // four or five burns, less what heals
    ASSERT_EQ(changes.size(), 4);
    // Each of the two bundles sends one message when it comes and one when it ends, four in all,
    // and level 0 marks the end.
    EXPECT_EQ(changes.back().level, 0);
}

TEST_F(FightTest, AClientHoldsNoFewerBundlesThanTheServer) {
    Player& player = Enter(Hero());
    // Guard, as the fourth helpful one, pushes out Might, the oldest. The second Guard replaces
    // the first and moves behind Cry, and Tough2 takes the place of Tough1. Burn and Cry don't
    // count towards the three.
    for (const wchar_t* bundle : {L"Might", L"Tough1", L"Haste", L"Burn", L"Guard", L"Cry", L"Guard", L"Tough2"})
        player.AddBundle(bundle, player);
    std::wstring held;
    for (const Actor::Bundle& bundle : player.bundles) held += bundle.info->name.text + L" ";
    EXPECT_EQ(held, L"Haste Burn Cry Guard Tough2 ") << "three helpful ones, of which one category counts once";
}

TEST_F(FightTest, BeyondTheLastLevelNothingIsGained) {
    Character& hero = Hero();
    const auto& table = GetData().statusInfoManager.ExpTable.at(1);
    // One below the top: with a table of 40 entries he starts at level 39, reaches 40 and stays
    // there, and his experience stops at the last entry however often he gains.
    hero.Info.Level = uint16_t(table.size() - 1);
    Player& player = Enter(hero, SquareGroup);
    for (int gain = 0; gain < 3; ++gain) player.Gain(table.back());
    EXPECT_EQ(hero.Info.Level, table.size());
    EXPECT_EQ(hero.Info.Exp, table.back());
}

TEST_F(FightTest, ASkillIsLearnedFromItsLevelOn) {
    for (const auto& group : GetData().skillInfoManager.GetSkillGroupList(Constants::GetClassStr(Constants::Duz))) {
        Character& hero = Hero(L"Ori" + group.Name.text);
        const uint16_t needed = group.Skills.at(0).Info->Level;
        hero.SkillPoints = 1;
        Player& player = Enter(hero, L"Square");
        // If the skill needs level 5, it is asked for at 4 and at 5. There is only one point for
        // both, so the early request must not spend it, or the second would fail.
        for (uint16_t level : {uint16_t(needed - 1), needed}) {
            hero.Info.Level = level;
            player.Request(ToServer::SetSkillLevel{group.Name.hash});
            EXPECT_EQ(hero.Skills.contains(group.Name.hash), level == needed) << StringUtil::ToUtf8(group.Name.text);
        }
        EXPECT_EQ(hero.SkillPoints, 0);
    }
}

TEST_F(FightTest, APassiveSkillCountsEverywhereUntilItIsUnlearned) {
    for (const wchar_t* group : {L"Square", IslandGroup}) {
        Character& sage = Hero(group, Constants::Dod);
        sage.Skills[Hash(L"Focus")] = 2;
        stage.reset();
        Player& player = Enter(sage, group);
        // Read before the first step, which is when the passive skill begins to count.
        float without = player.status.maxMp;
        server.Step(0.1f);
        EXPECT_NEAR(player.status.maxMp, without * 1.16f, 1);
        player.AddBundle(L"Haste", player);
        // Each level of Focus adds 8 percent, and each tea takes one level back. From 500 without
        // it, the maximum would be 580 at level 2, then 540, then 500 again.
        for (float factor : {1.08f, 1.f}) {
            auto tea = sage.Items.Add(Hash(L"ForgetfulTea"), 1);
            player.Request(ToServer::UseItemEx{tea.at(0).Position, {Format(L"%u", Hash(L"Focus"))}});
            server.Step(0.1f);
            EXPECT_NEAR(player.status.maxMp, without * factor, 1);
            EXPECT_EQ(player.bundles.front().info->name.text, L"Haste") << "another cause";
        }
    }
}

TEST_F(FightTest, ADropIsTakenByWalkingOverItButNotAtOnceByWhoDroppedIt) {
    Player& player = Enter(Hero());
    stage->peaceful = true;
    player.Request(ToServer::DropItem{player.character.Items.FindItem(Hash(Potion))->Position, 2});
    server.Step(2);
    EXPECT_EQ(player.character.Items.Count(Hash(Potion)), 3);
    // He has stood on his own drop for two seconds and still has three potions. Now he goes about
    // 78 to the right and the same way back, which leads him over it, and the two return.
    for (Command way : {Right, Command{Command::Move, 4}}) {
        player.Request(way);
        server.Step(0.6f);
    }
    EXPECT_EQ(player.character.Items.Count(Hash(Potion)), 5);
    EXPECT_TRUE(stage->drops.GetAll().empty());
}

TEST_F(FightTest, ADropThatFindsNoPlaceSaysSoOnce) {
    Player& player = Enter(Hero());
    stage->peaceful = true;
    auto& errors = Record<Error>(player);
    player.character.Items.Add(Hash(L"IronSword"), 14);
    // Both lie where he stands, and the swords have filled his inventory. Two errors after three
    // seconds mean one for each drop, not one for each step, and both drops stay where they are.
    for (int drop = 0; drop < 2; ++drop) stage->drops.Add({Hash(L"IronSword"), {}, 1}, player.position);
    server.Step(3);
    ASSERT_EQ(errors.size(), 2);
    EXPECT_EQ(errors[0].errorcode, Errors::ErrorCode(L"InventoryFull"));
    EXPECT_EQ(stage->drops.GetAll().size(), 2);
}

TEST_F(FightTest, AWardFollowsHidesAndCallsForHelp) {
    Player& player = Enter(Veteran(), L"Sandbank");
    auto& texts = Record<DisplayText>(player);
    auto actors = stage->GetActors();
    Actor& pim = **std::ranges::find(actors, Hash(L"Apprentice"), &Actor::kind);
    server.Step(4);
    EXPECT_LT(Math::Length(pim.position - player.position), 100);
    EXPECT_TRUE(texts.empty());
    player.position = {800, 0, 380};
    // Stops as soon as the call for help has come, after five seconds at the latest. The half
    // second that follows shows that it isn't repeated at once and lets the ward get behind the
    // player.
    for (int step = 0; step < 50 && texts.empty(); ++step) server.Step(0.1f);
    server.Step(0.5f);
    EXPECT_EQ(texts.size(), 1);
    EXPECT_LT(pim.position.x, player.position.x) << "the hounds come from the right";
}

TEST_F(FightTest, WhoFallsIsShownTheWayToHisGravestoneThenToTheGate) {
    Player& player = Enter(Hero());
    auto& pings = Record<FromServer::AddMinimapPing>(player);
    SayWord(player, L".win");
    server.Step(1);
    EXPECT_TRUE(pings.empty()) << "the last one is still falling";
    server.Step(1);
    Math::Vector3 gate = stage->info.LocationCenters.at(0), grave = player.position;
    ASSERT_FALSE(pings.empty());
    EXPECT_EQ(pings.back().position, gate);
    player.Kill();
    EXPECT_EQ(pings.back().position, grave);
    // He is moved while dead, so that he rises inside the gate: the ping must lead there again,
    // and being there mustn't end the stage at once.
    player.position = gate;
    server.Step(9);
    player.Revive(0);
    server.Step(0.1f);
    EXPECT_EQ(pings.back().position, gate);
    EXPECT_FALSE(stage->over) << "who gets up in it may look around";
}

TEST_F(FightTest, AnIslandIsWonAtItsGate) {
    Player& player = Enter(Hero());
    auto& cleared = Record<MissionClear>(player);
    auto& levels = Record<LevelUp>(player);
    auto& told = Record<DisplayText>(player);
    player.hp = player.mp = 0.01f;
    player.Gain(GetData().statusInfoManager.ExpTable.at(1)[0]);
    EXPECT_TRUE(player.hp == 1 && player.mp == 1) << "a new level heals";
    // Moves him into the gate and keeps his old place for later. With monsters left, the gate
    // gives him a text and no victory.
    Math::Vector3 start = std::exchange(player.position, stage->info.LocationCenters.at(0));
    server.Step(0.1f);
    EXPECT_EQ(told.size(), 1) << "how many monsters are left";
    SayWord(player, L".win");
    server.Step(3);
    EXPECT_TRUE(cleared.empty()) << "he may fetch what has dropped";
    player.position = start;
    server.Step(0.1f);
    // He begins at level 1, so at level 3 there would have been two messages and two skill points.
    EXPECT_EQ(levels.size() + 1, player.character.Info.Level);
    EXPECT_EQ(levels.size(), player.character.SkillPoints);
    EXPECT_FALSE(levels.empty());

    auto& numbers = Record<FromServer::CharacterInfo>(player);
    uint32_t money = player.character.Money;
    player.position = stage->info.LocationCenters.at(0);
    server.Step(1);
    ASSERT_EQ(numbers.size(), 1);
    EXPECT_GT(numbers[0].money, money);
    EXPECT_EQ(numbers[0].money, player.character.Money);
    ASSERT_EQ(cleared.size(), 1);
    EXPECT_TRUE(cleared[0].success);
    // Winning has already given him the licence for the next level, so adding it again must report
    // that nothing is new.
    EXPECT_FALSE(player.character.AddLicense({Hash(IslandGroup), 1}));
}

TEST_F(FightTest, WhoSetOutTogetherReadOneClockAndALatecomerHisOwn) {
    Player& first = Enter(Hero());
    auto& ones = Record<MissionClear>(first);
    auto& clocks = Record<FromServer::DisplayTimer>(first);
    server.Step(5);
    // Una comes after five seconds and still counts as setting out together: the clock starts
    // afresh for both, which is the one timer message the first player gets here.
    auto& twos = Record<MissionClear>(Enter(Hero(L"Una")));
    EXPECT_EQ(clocks.size(), 1) << "anew";
    SayWord(first, L".win");
    server.Step(4);
    auto& threes = Record<MissionClear>(Enter(Hero(L"Wim")));
    EXPECT_EQ(clocks.size(), 1);
    first.position = stage->info.LocationCenters.at(0);
    server.Step(1);
    ASSERT_TRUE(ones.size() == 1 && twos.size() == 1 && threes.size() == 1);
    EXPECT_EQ(ones[0].elapstime, twos[0].elapstime);
    // Wim came four seconds after the others' clock began and didn't restart it, so his own time
    // is four seconds shorter.
    EXPECT_NEAR(ones[0].elapstime - threes[0].elapstime, 4, 0.1);
}

TEST_F(FightTest, WhoComesLaterIsToldWhatHasHappened) {
    Player& first = Enter(Hero());
    Actor& crate = *stage->Spawn(L"Crate", first.position, Seat::Monsters);
    crate.Change(-crate.status.maxHp / 2, 0);
    first.Kill();
    server.Step(3);
    // Join and Enter are called separately here, so that the lists are in place before Enter tells
    // the newcomer what has happened.
    Player& second = stage->Join(Hero(L"Una"));
    auto& deaths = Record<PlayerDied>(second);
    auto& damage = Record<ChangeStatus>(second);
    auto& things = Record<CreateStaticObject>(second);
    auto& gone = Record<DestroyObject>(second);
    stage->Enter(second);
    ASSERT_EQ(deaths.size(), 1);
    EXPECT_EQ(deaths[0].playerserial, first.serial);
    ASSERT_EQ(damage.size(), 1);
    EXPECT_EQ(damage[0].objectserial, crate.serial);
    // The result points into things, so nothing may be added to that list before the last use of
    // stone below.
    auto stone = std::ranges::find(things, Constants::Tombstone, &CreateStaticObject::objecttype);
    ASSERT_NE(stone, things.end());
    EXPECT_EQ(stone->position, first.position);
    first.Revive(0);
    ASSERT_EQ(gone.size(), 1);
    EXPECT_EQ(gone[0].Serial, stone->objectserial);

    SayWord(second, L".win");
    server.Step(4);
    second.position = stage->info.LocationCenters.at(0);
    server.Step(1);
    Player& third = stage->Join(Hero(L"Wim"));
    auto& cleared = Record<MissionClear>(third);
    stage->Enter(third);
    EXPECT_TRUE(cleared.size() == 1 && cleared[0].success);
}

TEST_F(FightTest, WhoMissesASecretIsToldOnceWhatThatIs) {
    Character& hero = Veteran(); // for whom every island is open
    // The same hero plays both rounds on a fresh stage, so the second finds him already told.
    for (size_t hints : {1, 0}) {
        stage.reset();
        Player& player = Enter(hero, L"Vaults");
        SayWord(player, L".win");
        server.Step(3);
        auto& told = Record<DisplayText>(player);
        player.position = stage->info.LocationCenters.at(0);
        server.Step(1);
        EXPECT_TRUE(told.empty()) << "he reads his result";
        server.Step(13);
        EXPECT_EQ(told.size(), hints);
    }
}

TEST_F(FightTest, TheEndOfTheStoryOpensAClassAndSaysSoOnce) {
    for (size_t news : {1, 0}) {
        stage.reset();
        // Unlike the hint about secrets, this news isn't kept with the character: the second round
        // has a new hero, and still nothing is opened or told again.
        Player& player = Enter(Hero(Format(L"Hero%d", news)), IslandGroup, 2);
        auto& opened = Record<AcquireCharacterLicense>(player);
        auto& told = Record<DisplayText>(player);
        SayWord(player, L".win");
        server.Step(3);
        player.position = stage->info.LocationCenters.at(0);
        server.Step(1);
        EXPECT_EQ(opened.size(), news);
        EXPECT_EQ(told.size(), news);
    }
}

// By somebody who only walks ahead, hammers one key, drinks when he must, and buys potions between the islands.
TEST_F(FightTest, EveryClassCanWinAllIslandsInTurn) {
    for (int classType = 0; classType < Constants::ClassCount; ++classType) {
        Character& hero = Hero(Format(L"Hero%d", classType), classType);
        for (uint16_t level = 0; level < 3; ++level) {
            // That is 0, 5 and then 10 potions, on top of what is left, since the same hero goes
            // from island to island with all he has gained.
            hero.Items.Add(Hash(Potion), 5 * level);
            Conquer(hero, IslandGroup, level);
        }
        for (uint16_t level = 0; level < 2; ++level) Conquer(Veteran(classType), L"Vaults", level);
    }
}

TEST_F(FightTest, InTheRingAResidentLetsABeginnerLiveGetUpAndStrikeFirst) {
    Player& player = Duel(Hero());
    for (int fall = 0; fall < 3; ++fall) {
        for (int step = 0; step < 600 && !player.IsDown(); ++step) server.Step(0.1f);
        ASSERT_TRUE(player.IsDown());
        // Once he is down he has three seconds to become free again, and in the second after that
        // he must lose nothing. More hp is allowed, because he may heal.
        for (int step = 0; step < 30 && !player.IsFree(); ++step) server.Step(0.1f);
        float hp = player.hp;
        server.Step(1);
        EXPECT_TRUE(player.IsFree());
        EXPECT_GE(player.hp, hp);
    }
}

TEST_F(FightTest, InADeathMatchOneRisesByAskingOrAfterTheCount) {
    Player& player = Duel(Hero());
    enemy->mind->fights = false;
    player.Kill();
    server.Step(1);
    player.Request(ToServer::Revive{});
    EXPECT_TRUE(player.IsAlive());

    server.Step(1);
    // He fell first two seconds ago, so that count would end during the next two seconds and must
    // not raise him now. The new one does so between 2 and 3.5 seconds after this fall.
    player.Kill();
    server.Step(2); // the first count has run out
    EXPECT_FALSE(player.IsAlive());
    server.Step(1.5f);
    EXPECT_TRUE(player.IsAlive());

    player.Kill();
    // Asked for in the same moment as the fall, rising is refused; a second after it, as above, it
    // was granted.
    player.Request(ToServer::Revive{});
    EXPECT_FALSE(player.IsAlive());
}

TEST_F(FightTest, WhoHasFallenWhenABattlegroundEndsGetsUp) {
    stage = server.OpenStage({Hash(L"Breakwater"), 0});
    stage->rules = std::make_unique<Match>(*stage, Match::Limits{1, 300}, std::set<std::wstring>());
    // Hides the field of the same name, which stays null in this test.
    Player& enemy = stage->Bring(Tova, {2});
    Player& player = stage->Join(Hero(), {1});
    stage->Enter(player);
    server.Step(3.5f);
    // The limit of 1 makes this single defeat end the match, and the end raises him within 0.1
    // second, long before a count could.
    player.Kill(&enemy);
    EXPECT_FALSE(player.IsAlive());
    server.Step(0.1f);
    EXPECT_TRUE(stage->over && player.IsAlive());
}

TEST_F(FightTest, WhoOnlyStandsThereFallsAndLosesWithoutLives) {
    Player& player = Enter(Hero(), IslandGroup, 1);
    auto& events = Record<PlayEvent>(player);
    auto& deaths = Record<PlayerDied>(player);
    auto& asked = Record<AskContinueStage>(player);
    auto& cleared = Record<MissionClear>(player);
    player.position = {1300, 0, 380};
    server.Step(40);
    EXPECT_EQ(deaths.size(), 1);
    EXPECT_EQ(std::ranges::count(events, 3, &PlayEvent::eventid), 1);
    EXPECT_TRUE(asked.empty());

    // Rising with 0 lives makes the next fall the last one: he is asked whether to go on, has more
    // than nine seconds to answer, and has lost before eleven are over.
    player.Revive(0);
    player.Kill();
    server.Step(9);
    EXPECT_EQ(asked.size(), 1);
    EXPECT_TRUE(cleared.empty());
    server.Step(2);
    ASSERT_EQ(cleared.size(), 1);
    EXPECT_FALSE(cleared[0].success);
    EXPECT_TRUE(player.IsAlive());
}

}
