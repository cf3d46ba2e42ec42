#include "community/OwnParty.h"

#include "Info/InfoDatabase.h"
#include "net/protocol/Constants.h"
#include "net/protocol/LobbyClient.h"
#include "tests/community/ChatTest.h"

namespace Kesk::Vorxen::Community {
namespace {

using Text = const std::wstring&;

class OwnPartyTest : public ChatTest {
protected:
    struct Player {
        Net::LobbyClient lobby;
        OwnParty party{lobby};
        std::wstring lastMessage;
        std::shared_ptr<void> heard = party.message.Connect([this](Text key, const auto&) { lastMessage = key; });
    };

    OwnPartyTest() {
        for (auto [player, name] : {std::pair(&ann, L"Anna"), {&bob, L"Bobo"}}) {
            player->party.community.SetServer(L"127.0.0.1", server.partyChat.GetPort());
            player->party.SetCharacter({.CharacterName = name, .Level = 20});
            player->party.EnterStage(Constants::TownSquare);
        }
        EXPECT_TRUE(Comes([&] { return ann.party.community.IsConnected() && bob.party.community.IsConnected(); }));
    }

    Player ann, bob;
};

TEST_F(OwnPartyTest, OnlyItsLeaderStartsWhenAllAreReady) {
    auto heard = bob.party.invited.Connect([&](Text) { bob.party.AnswerInvite(true); });
    ann.party.Invite(L"bobo");
    ASSERT_TRUE(Comes([&] { return bob.party.GetPlayers().size() == 2 && ann.party.GetPlayers().size() == 2; }));
    EXPECT_FALSE(bob.party.CanStartGame(true));
    EXPECT_EQ(bob.lastMessage, L"Party_StartGame_Error_NonMaster");
    EXPECT_FALSE(ann.party.CanStartGame(true));
    EXPECT_EQ(ann.lastMessage, L"Party_StartGame_Failed_NotReadyEveryPlayer");
    bob.party.SetReady(true);
    EXPECT_TRUE(Comes([&] { return ann.party.CanStartGame(false); }));
    bob.party.CancelReadyIfMember();
    EXPECT_TRUE(Comes([&] { return !ann.party.CanStartGame(false); }));
    bob.party.SetReady(true);
    EXPECT_TRUE(Comes([&] { return ann.party.CanStartGame(false); }));

    ASSERT_TRUE(ann.party.PrepareStart(true));
    ASSERT_TRUE(Comes([&] { return bob.party.IsGameStartWaiting(); }));
    bob.party.SetReady(false);
    EXPECT_EQ(bob.lastMessage, L"Party_ReadyStateChange_Failed_WaitingForStartGame");

    ann.party.RequestKickPartyPlayer(L"Bobo");
    ASSERT_TRUE(Comes([&] { return bob.lastMessage == L"Party_SentAway" && ann.party.GetPlayers().size() == 1; }));
    ann.party.Invite(L"bobo");
    EXPECT_EQ(ann.lastMessage, L"Party_Invite_Error_KickedUser");
}

TEST_F(OwnPartyTest, APartyAsLargeAsAStageMayGoThere) {
    auto heard = bob.party.invited.Connect([&](Text) { bob.party.AnswerInvite(true); });
    int stages = 0;
    auto asked = ann.party.createStage.Connect([&](const StageLocation&, Text) { ++stages; });
    ann.party.Invite(L"Bobo");
    ASSERT_TRUE(Comes([&] { return bob.party.GetPlayers().size() == 2 && ann.party.GetPlayers().size() == 2; }));
    bob.party.SetReady(true);
    ASSERT_TRUE(Comes([&] { return ann.party.CanStartGame(false); }) && ann.party.PrepareStart(true));
    const StageLocation island{StringUtil::Hash(L"NormalScenario")};
    auto& capacity = Database::DatabaseInstance().stageGroupManager.StageGroups.Find(island.StageGroupHash)->Capacity;
    const auto former = capacity;
    for (auto [places, refusal] : {std::pair(uint16_t(1), L"Party_CheckGameStart_Error_WrongPlayerCount"), {2, L""}}) {
        capacity = places;
        ann.lastMessage.clear();
        ann.party.SendGameStart(island);
        EXPECT_EQ(ann.lastMessage, refusal);
    }
    capacity = former;
    EXPECT_EQ(stages, 1);
}

}
}
