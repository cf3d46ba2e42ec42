/*
 * Checks that the client has one request under way at a time and what becomes of the others. A
 * request made during a wait is held back and goes out in a later update, once an answer, an error
 * or the time limit has ended the wait; repeated clicks are merged, and what no longer makes sense
 * is dropped. The tests drive this through quests, skills, bags, shop and trade together, because
 * they all share the one link.
 */
#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/QuickSlots.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/clientlogic/item/TradeState.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Party.h"
#include "net/protocol/stage/Quests.h"
#include "net/protocol/stage/Trade.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using StringUtil::Hash;

class StageLinkTest : public Tests::StateTest {
protected:
    void Answer() {
        // Ending the wait sends nothing by itself here; the short update after it gives the next
        // held request its turn.
        state.link.Answered();
        state.Update(0.1f);
    }
};

TEST_F(StageLinkTest, ARequestWaitsForItsAnswerAnErrorOrItsTime) {
    // An ordinary wait lasts 10 seconds and one for cash 15. At exactly that time it still holds,
    // and 0.1 later it is over. Revive has no limit: after 99.1 seconds it still waits, and the
    // error below ends it.
    for (auto [wait, seconds, ends] :
        {std::tuple{StageLink::Ordinary, 10.f, true}, {StageLink::Cash, 15, true}, {StageLink::Revive, 99, false}}) {
        state.link.Request(ToServer::Revive{}, wait);
        state.Update(seconds);
        EXPECT_TRUE(state.link.IsWaiting(wait));
        state.Update(0.1f);
        EXPECT_NE(state.link.IsWaiting(), ends);
    }
    server.Tell(FromServer::Error{117});
    EXPECT_FALSE(state.link.IsWaiting());
    EXPECT_EQ(server.Take<ToServer::Revive>().size(), 3u);
    Enter(L"000101");
    state.link.Request(ToServer::Revive{}, StageLink::Revive);
    // The end of the mission settles a pending revival without an answer of its own.
    server.Tell(FromServer::MissionClear{false, 60});
    EXPECT_FALSE(state.link.IsWaiting()) << "nobody rises any more";
}

TEST_F(StageLinkTest, AServerThatShowsNothingOfTheHerosStepsIsSilent) {
    int told = 0;
    auto listening = state.link.timedOut.Connect([&](auto) { ++told; });
    auto wait = [&](float seconds) {
        state.Update(seconds);
        // Returns the count and sets it back to 0, so each check sees only its own stretch of
        // time.
        return std::exchange(told, 0);
    };
    EXPECT_EQ(wait(20), 0) << "nobody has moved";
    state.link.Expect();
    EXPECT_EQ(wait(6), 0);
    // A second step does not start the clock again: 6 and 6 seconds make 12 since the first, and
    // the silence is reported. Restarted, it would stand at 6, which was not enough before.
    state.link.Expect();
    EXPECT_EQ(wait(6), 1) << "since the first step";
    EXPECT_EQ(wait(20), 0) << "once";
    state.link.Expect();
    server.Tell(FromServer::Chat{});
    EXPECT_EQ(wait(20), 0) << "whatever it says, it is there";
}

TEST_F(StageLinkTest, WhatIsDecidedDuringAWaitArrivesOnce) {
    Enter();
    AddPlayer(2, L"Tova");
    const uint32_t quest = Hash(L"NetsToMend"), old = Hash(L"EmbersForTheSmith"), potion = Hash(L"HealingPotion");
    server.Tell(FromServer::Quest::CompletedList{});
    server.Tell(FromServer::Quest::WorkingList{{{old}}});
    // Three stacks, so that moving, dropping and using each have a potion of their own and do not
    // spoil one another.
    for (uint16_t place = 0; place < 3; ++place) server.Tell(FromServer::AcquireItem{potion, 1, place, 3});
    // Keeps the link busy, so that everything decided below has to be held.
    state.link.Request(ToServer::Alive{});

    state.party.AnswerInvite(true);
    state.inventory.Move({1, 0}, {1, 9}, 3);
    state.inventory.SendDropItem(state.inventory.Hold({1, 1}), 2);
    state.inventory.Use({1, 2});
    state.trade.RequestTrade(2);
    state.shop.RequestEnterShop(3);
    // These four are pressed twice and must still go out once each.
    const std::function<void()> pressedTwice[] = {[&] { state.quests.AcceptQuest(quest); },
        [&] { state.quests.RequestDropQuest(old); }, [&] { state.skills.RequestSetSkillLevel(7); },
        [&] {
            state.quickSlots.CheckAddQuickSlot(state.inventory.At({1, 2}), 4);
        }};
    for (const auto& decide : pressedTwice) decide(), decide();
    state.Update(1);
    EXPECT_EQ(server.sent.size(), 1u) << "while the first request waits";
    server.sent.clear();
    // Twenty answers are more than the ten requests need, so a duplicate would have time to show
    // itself. The bound grows by one with each answer, which catches a burst of several at once.
    for (int step = 0; step < 20; ++step) {
        Answer();
        EXPECT_LE(server.sent.size(), size_t(step + 2)) << "one after the other";
    }

    // Six decisions made once and four pressed twice make ten. The total is read before the lines
    // below take the messages out.
    EXPECT_EQ(server.sent.size(), 10u);
    EXPECT_EQ(server.Take<ToServer::Accept>().size(), 1u);
    EXPECT_EQ(server.Take<ToServer::MoveItem>().size(), 1u);
    EXPECT_EQ(server.Take<ToServer::DropItem>().size(), 1u);
    EXPECT_EQ(server.Take<ToServer::Use>().size(), 1u);
    EXPECT_EQ(server.Take<ToServer::Quest::Accept>().size(), 1u);
    EXPECT_EQ(server.Take<ToServer::Quest::Drop>().size(), 1u);
    EXPECT_EQ(server.Take<ToServer::RequestTrade>().size(), 1u);
    EXPECT_EQ(server.Take<ToServer::EnterShop>().size(), 1u);
    EXPECT_EQ(server.Take<ToServer::SetSkillLevel>().size(), 1u);
    EXPECT_EQ(server.Take<ToServer::QuickSlot>().size(), 1u);
}

TEST_F(StageLinkTest, ADoubleClickLearnsOneLevel) {
    Enter();
    // Here the link is free: the first click goes out at once and the second falls into its wait,
    // where the same level must not be queued again.
    for (int click = 0; click < 2; ++click) state.skills.RequestSetSkillLevel(7);
    for (int step = 0; step < 3; ++step) Answer();
    EXPECT_EQ(server.Take<ToServer::SetSkillLevel>().size(), 1u);
}

TEST_F(StageLinkTest, NothingThatWaitedFollowsIntoTheNextStage) {
    Enter();
    state.link.Request(ToServer::Alive{});
    state.shop.RequestEnterShop(Constants::WeaponShop);
    // Removes the request that was sent, so that anything found later can only be the held one for
    // the shop.
    server.sent.clear();
    Enter(L"000101");
    state.Update(1);
    EXPECT_TRUE(server.sent.empty());
}

TEST_F(StageLinkTest, EachClickBuysOneMoreAsLongAsTheMoneyLasts) {
    Enter();
    state.shop.RequestEnterShop(Constants::RemoteShop);
    // The shop counts as open only when the server says so, and buying needs that.
    server.Tell(FromServer::EnterShop{state.player.serial, Constants::RemoteShop});
    const auto& potion = *Database::DatabaseInstance().itemInfoManager.Retrieve(L"HealingPotion");
    // Money for two potions against four clicks: the first two are bought one after the other, the
    // rest are dropped.
    state.player.money = 2 * uint32_t(potion.Price);
    for (int click = 0; click < 4; ++click) state.shop.SendBuyItem(potion);
    for (uint16_t place = 0; place < 2; ++place) {
        EXPECT_EQ(server.Take<ToServer::Buy>().size(), 1u);
        // The answer ends the wait, and the update after it sends the next purchase.
        server.Tell(FromServer::Buy{potion.Id.hash, 1, 1, place});
        state.Update(0.1f);
    }
    EXPECT_TRUE(server.Take<ToServer::Buy>().empty());
}

TEST_F(StageLinkTest, AWaitThatMovesAnItemSavesTheOneInItsPlace) {
    Enter();
    server.Tell(FromServer::AcquireItem{Hash(L"HealingPotion"), 1, 0, 3});
    server.Tell(FromServer::AcquireItem{Hash(L"BrassRing"), 1, 1, 1});
    state.inventory.Move({1, 0}, {1, 1}, 3);
    // The move is under way, so the drop is held. It names the potion in place 0 and has to
    // remember which item that was, not just where it lay.
    state.inventory.SendDropItem(state.inventory.Hold({1, 0}), 3);
    // The server swaps the two, so sending the drop by its place would throw away the ring.
    server.Tell(FromServer::MoveItem{1, 0, 1, 1});
    Answer();
    EXPECT_TRUE(server.Take<ToServer::DropItem>().empty()) << "the ring lies there now";
}

TEST_F(StageLinkTest, AnOfferAloneAnswersWhoAcceptedTheQuest) {
    Enter();
    server.Tell(FromServer::Quest::CompletedList{});
    state.quests.AcceptQuest(Hash(L"NetsToMend"));
    // An offer ends the wait only if it names the quest that was accepted; others may come in
    // between.
    server.Tell(FromServer::Quest::Offer{Hash(L"JellyOnTheSteps")});
    EXPECT_TRUE(state.link.IsWaiting()) << "for another quest";
    server.Tell(FromServer::Quest::Offer{Hash(L"NetsToMend")});
    EXPECT_FALSE(state.link.IsWaiting());
}

}
