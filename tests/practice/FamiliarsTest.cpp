/*
 * A player tames hounds, orders them about by requests and loses them again, all in one test whose
 * steps build on each other. The list of Tame messages supplies the serials by which the hounds
 * are looked up, so it must be recorded before the first cast.
 */
#include "net/protocol/stage/Familiars.h"
#include "net/protocol/stage/Combat.h"
#include "practice/stage/Mind.h"
#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {

using FamiliarsTest = TopicTest;
using enum ToServer::Familiar::Command::Order;

TEST_F(FamiliarsTest, HoundsStandAndFightAsTheirOwnerSays) {
    Player& player = Enter(Veteran(Constants::Vire));
    stage->peaceful = true;
    auto& tamed = Record<FromServer::Tame>(player);
    for (int call = 0; call < 4; ++call) {
        player.Request(ToServer::Cast{Hash(L"Tame")});
        server.Step(8);
    }
    ASSERT_EQ(tamed.size(), 4u);
    EXPECT_EQ(tamed.back().OwnerSerial, player.serial);
    EXPECT_FALSE(stage->Find(tamed[0].TamedSerial)) << "one has three at most";
    // Four casts left four messages, but the first hound had to make room, so hound 0 is message 1
    // and hound 2 is message 3.
    auto hound = [&](size_t index) { return stage->Find(tamed[index + 1].TamedSerial); };

    player.Request(ToServer::Familiar::ChangeFormation{2});
    server.Step(3);
    for (size_t index : {0, 1, 2}) {
        // The places are 55, 110 and 165 behind the owner.
        const Math::Vector3 place = player.position + Math::Vector3{-55 * float(index + 1), 0, 0};
        EXPECT_LT(Math::Length(hound(index)->position - place), 71) << index;
    }

    stage->peaceful = false;
    for (Actor* other : stage->GetActors())
        if (other->team != player.team) stage->Remove(*other, true);
    auto order = [&](uint16_t index, uint32_t sign) { player.Request(ToServer::Familiar::Command{index, sign}); };
    order(1, Come);
    order(2, Guard);
    for (float distance : {200.f, 100.f}) {
        Actor& enemy = *stage->Spawn(L"Murkle", player.position + Math::Vector3{distance, 0, 0}, Seat::Monsters);
        stage->Step(0.01f);
        const bool isNear = distance < 130;
        // Hound 0 has no order and fights at both distances, hound 1 was told to come and doesn't,
        // hound 2 guards and fights at 100 but not at 200.
        for (auto [index, fights] : {std::pair{0, true}, {1, false}, {2, isNear}})
            EXPECT_EQ(hound(size_t(index))->mind->fights, fights) << index << " at " << distance;
        stage->Remove(enemy, true);
    }

    // This leaves 0.2 of its hp, so praise gives back half of the whole.
    hound(0)->Change(-0.8f * hound(0)->status.maxHp, 0);
    order(0, Praise);
    EXPECT_NEAR(hound(0)->hp, 0.7f, 0.01f);
    Player& friendly = stage->Join(Hero(L"Una"));
    auto& seen = Record<FromServer::Tame>(friendly);
    stage->Enter(friendly);
    server.Step(0.1f);
    EXPECT_EQ(seen.size(), 3u);
    order(3, Vanish);
    EXPECT_TRUE(hound(2)) << "there is no fourth one";
    order(0, Vanish);
    EXPECT_FALSE(hound(0));
    stage->Remove(player);
    EXPECT_FALSE(hound(1) || hound(2));
}

}
