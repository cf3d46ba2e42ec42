#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Quests.h"
#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {

using StoryTest = TopicTest;

TEST_F(StoryTest, OneVisitToAnIslandIsEnoughForEachQuest) {
    const std::pair<const wchar_t*, uint16_t> story[] = {{L"JellyOnTheSteps", 0}, {L"ReedsAndThorns", 0},
        {L"EmbersForTheSmith", 1}, {L"TheLockedKiln", 1}, {L"SilenceInTheWood", 2}};
    Character& hero = Hero();
    hero.Items.open.push_back({2, DateTime::Infinite}); // he never sells
    for (auto [name, island] : story) {
        SCOPED_TRACE(StringUtil::ToUtf8(name));
        const auto& quest = *GetData().questInfoManager.Retrieve(Hash(name));
        EXPECT_GE(hero.Info.Level, quest.AcceptCondition.Level);
        stage.reset();
        Player& player = Enter(hero, IslandGroup, island);
        player.Request(ToServer::Quest::Accept{Hash(name)});
        std::vector<Math::Vector3> drops;
        player.Hear<FromServer::CreateItem>([&](const auto& m) { drops.push_back(m.position); });
        SayWord(player, L".win");
        for (int frame = 0; frame < 60; ++frame) stage->Step(0.05f);
        for (Math::Vector3 drop : std::vector(drops)) {
            player.position = drop;
            for (int frame = 0; frame < 10; ++frame) stage->Step(0.05f);
        }
        player.Request(ToServer::Quest::Complete{Hash(name), 0});
        EXPECT_TRUE(hero.CompletedQuests.contains(Hash(name)));
        stage->Remove(player);
    }
}

}
