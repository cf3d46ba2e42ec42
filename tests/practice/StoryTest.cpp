/*
 * Plays quests and fights through whole stages, with requests for the player's part and fixed
 * steps of 0.05 seconds for the time. The .win word clears the way where only the quest matters,
 * while the last test lets a Mind fight in earnest. One Character often goes through several
 * stages, so what he earns in one counts in the next; resetting stage makes Enter open a new one.
 */
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Quests.h"
#include "practice/stage/Mind.h"
#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {

using StoryTest = TopicTest;

TEST_F(StoryTest, OneVisitToAnIslandIsEnoughForEachQuest) {
    const std::pair<const wchar_t*, uint16_t> story[] = {{L"JellyOnTheSteps", 0}, {L"ReedsAndThorns", 0},
        {L"EmbersForTheSmith", 1}, {L"TheLockedKiln", 1}, {L"SilenceInTheWood", 2}};
    Character& hero = Hero();
    hero.Items.open.push_back({2, DateTime::Infinite}); // the hero never sells
    for (auto [name, island] : story) {
        SCOPED_TRACE(StringUtil::ToUtf8(name));
        const auto& quest = *GetData().questInfoManager.Retrieve(Hash(name));
        // The same hero does all the quests in turn, so the rewards of the earlier ones must have
        // brought him to the level that this one asks for.
        EXPECT_GE(hero.Info.Level, quest.AcceptCondition.Level);
        stage.reset();
        Player& player = Enter(hero, IslandGroup, uint16_t(island));
        player.Request(ToServer::Quest::Accept{Hash(name)});
        std::vector<Math::Vector3> drops;
        player.Hear<FromServer::CreateItem>([&](const auto& m) { drops.push_back(m.position); });
        SayWord(player, L".win");
        for (int frame = 0; frame < 60; ++frame) stage->Step(0.05f);
        // Walks over a copy, since the steps inside can make further items appear, and the handler
        // would then add to drops in the middle of the loop.
        for (Math::Vector3 drop : std::vector(drops)) {
            player.position = drop;
            for (int frame = 0; frame < 10; ++frame) stage->Step(0.05f);
        }
        player.Request(ToServer::Quest::Complete{Hash(name), 0});
        EXPECT_TRUE(hero.CompletedQuests.contains(Hash(name)));
        stage->Remove(player);
    }
}

TEST_F(StoryTest, AWardWhoIsBroughtBackEndsTheQuest) {
    Character& hero = Veteran();
    Player& player = Enter(hero, L"Sandbank");
    player.Request(ToServer::Quest::Accept{Hash(L"LostAtLowTide")});
    SayWord(player, L".win");
    for (int frame = 0; frame < 60; ++frame) stage->Step(0.05f);
    player.Request(ToServer::Quest::Complete{Hash(L"LostAtLowTide"), 0});
    EXPECT_FALSE(hero.CompletedQuests.contains(Hash(L"LostAtLowTide"))) << "he isn't home yet";
    const Math::Vector4& gate = stage->info.Locations.at(0);
    // The gate is a rectangle on the ground with x and z as its two x bounds, y and w as its two z
    // bounds. For (0, 10, 4, 30) the player would stand at x 2 and z 20, its middle.
    player.position = {(gate.x + gate.z) / 2, 0, (gate.y + gate.w) / 2};
    for (int frame = 0; frame < 60; ++frame) stage->Step(0.05f);
    player.Request(ToServer::Quest::Complete{Hash(L"LostAtLowTide"), 0});
    EXPECT_TRUE(hero.CompletedQuests.contains(Hash(L"LostAtLowTide")));
}

TEST_F(StoryTest, ALetterIsWashedUpUntilItsErrandIsDone) {
    for (bool done : {false, true}) {
        Character& hero = Hero(done ? L"Una" : L"Ori");
        if (done) hero.CompletedQuests[Hash(L"LetterForPenny")] = 1;
        stage.reset();
        Player& player = Enter(hero);
        auto& drops = Record<FromServer::CreateItem>(player);
        // Everything adrift is broken open, yet a single item may come out in all, and none once
        // the errand is in CompletedQuests.
        for (Actor* actor : stage->GetActors())
            if (actor->kind == Hash(L"Flotsam")) actor->Kill(&player);
        EXPECT_EQ(drops.size(), done ? 0 : 1);
    }
}

// As one who only presses Z would: without skills, new gear or dodging, but with a few potions.
TEST_F(StoryTest, EveryClassFightsItsWayThroughTheIslands) {
    auto isMonster = [](const Actor* actor) { return actor->type == Constants::NonPlayer && actor->IsAlive(); };
    const auto& potion = *GetData().itemInfoManager.Retrieve(Hash(L"HealingPotion"));
    for (int32_t classType : {0, 1, 2, 3, 5, 6}) {
        Character& hero = Hero(Format(L"Hero%d", classType), classType);
        for (int island : {0, 0, 1, 1, 2}) {
            SCOPED_TRACE(testing::Message() << "class " << classType << " on island " << island);
            stage.reset();
            Player& player = Enter(hero, IslandGroup, uint16_t(island));
            player.mind = std::make_unique<Mind>(player);
            // At most 6000 frames of 0.05 seconds, which is 300 seconds for an island. The five
            // potions are counted anew on each visit.
            for (int frame = 0, potions = 5; frame < 6000 && !stage->over; ++frame) {
                auto actors = stage->GetActors();
                auto monster = std::ranges::find_if(actors, isMonster);
                if (monster == actors.end()) break;
                // Following the first living monster as its leader takes the mind on to the next
                // one whenever one falls.
                player.mind->leader = (*monster)->serial;
                if (!player.IsAlive()) player.Request(ToServer::Revive{});
                else if (player.hp < 0.3f && potions-- > 0) player.Consume(potion);
                stage->Step(0.05f);
            }
            EXPECT_FALSE(stage->over || std::ranges::any_of(stage->GetActors(), isMonster));
            EXPECT_TRUE(island || player.lives == stage->group.InitailLife) << "the first island costs no life";
            stage->Remove(player);
        }
    }
}

}
