/*
 * Sends quest lists, kills, items and level changes to the client's quest logic and checks what it
 * refuses, how it counts progress, which mark an NPC bears and what the player reads. Accepting a
 * quest only sends a request; the quest is held once the server offers it or names it in the
 * working list. From then on the client counts kills and items itself and moves the quest between
 * working and succeeded, while the server may still overrule it with an update, a new state or an
 * error.
 */
#include "gui/clientlogic/QuestSystem.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Quests.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using StringUtil::Hash;
using QuestSystemTest = Tests::StateTest;
namespace Told = FromServer::Quest;

constexpr uint32_t Jelly = Hash(L"JellyOnTheSteps"), Reeds = Hash(L"ReedsAndThorns"), Nets = Hash(L"NetsToMend");
constexpr uint32_t Embers = Hash(L"EmbersForTheSmith");

TEST_F(QuestSystemTest, SaysWhyAQuestCanNotBeTaken) {
    // A null refusal means that the quest can be taken. The rows stand on both sides of a limit
    // where there is one: NetsToMend is free after 9 completions and refused after 10, and
    // ReedsAndThorns fails first for want of the quest before it, then, with that done, for the
    // level.
    const struct {
        const wchar_t *quest, *stage;
        uint16_t level;
        std::map<uint32_t, uint32_t> completed;
        const wchar_t* refusal;
    } cases[] = {
        {L"JellyOnTheSteps", L"square", 1, {}, nullptr},
        {L"JellyOnTheSteps", L"000101", 1, {}, L"Stage_QuestStart_Failed_NotEqualAcceptLocation"},
        {L"LetterForPenny", L"000101", 1, {}, nullptr},
        {L"JellyOnTheSteps", L"square", 1, {{Jelly, 1}}, L"AlreadyCompletedQuest"},
        {L"ReedsAndThorns", L"square", 5, {}, L"PrecededQuestRequired"},
        {L"ReedsAndThorns", L"square", 1, {{Jelly, 1}}, L"Stage_QuestStart_Failed_NotIncludeLevel"},
        {L"NetsToMend", L"square", 5, {{Nets, 9}}, nullptr},
        {L"NetsToMend", L"square", 5, {{Nets, 10}}, L"CompletedTooManyTimes"},
        {L"NetsToMend", L"square", 99, {}, nullptr},
        {L"HoundsOfOurOwn", L"square", 5, {}, L"Stage_QuestStart_Failed_NotEqualClass"},
        {L"LostAtLowTide", L"square", 9, {}, L"Stage_QuestStart_Failed_HaveNotStageLicense"},
    };
    for (const auto& [quest, stage, level, completed, refusal] : cases) {
        SCOPED_TRACE(StringUtil::ToUtf8(refusal ? refusal : quest));
        // Entering again sets the level of the row, and the list sent after it replaces what the
        // last row had completed.
        Enter(stage, 0, level);
        server.Tell(Told::CompletedList{completed});
        boxes.clear();
        // Ends a wait left by an accepted quest of an earlier row. A request made during a wait is
        // held back, and the count below would be 0.
        state.link.Answered();
        state.quests.AcceptQuest(Hash(quest));
        // A refusal is found by the client alone, so nothing may reach the server.
        EXPECT_EQ(server.Take<ToServer::Quest::Accept>().size(), refusal ? 0u : 1u);
        EXPECT_EQ(boxes, refusal ? std::vector{BoxText(refusal)} : std::vector<std::wstring>());
    }
}

TEST_F(QuestSystemTest, ANewLicenceMayOpenAQuest) {
    constexpr uint32_t Tide = Hash(L"LostAtLowTide");
    // Level 9 suits this quest, which leaves the licence as the one thing in the way.
    Enter(L"square", 0, 9);
    server.Tell(Told::CompletedList{});
    EXPECT_EQ(state.quests.GetAcceptRefusal(Tide), QuestSystem::LicenseMissing);
    int marked = 0;
    // Connected after the list has come, so that only the licence can raise the count.
    auto heard = state.quests.changed.Connect([&] { ++marked; });
    server.Tell(FromServer::AcquireLicense{Me, {Hash(L"Sandbank"), 0}});
    EXPECT_EQ(state.quests.GetAcceptRefusal(Tide), QuestSystem::NoRefusal);
    EXPECT_GT(marked, 0) << "its giver's mark is drawn anew";
}

TEST_F(QuestSystemTest, WhoHasTwentyQuestsIsOfferedNoMore) {
    auto& quests = Database::DatabaseInstance().questInfoManager.quests;
    auto& texts = MirvoBase::DisplayDatabase::Instance().Quests;
    Enter();
    server.Tell(Told::CompletedList{});
    // The check comes before each offer: at errand 20 the player holds 19 quests and may take
    // another, and after that offer he holds 20 and the list is full.
    for (uint32_t errand = 1; errand <= 20; ++errand) {
        EXPECT_EQ(state.quests.GetAcceptRefusal(Nets), QuestSystem::NoRefusal) << errand;
        // Each errand is a copy of NetsToMend under its own number, since the same quest offered
        // twenty times would not make twenty entries. Rules and texts live in separate databases
        // and both need the copy.
        quests.Put(errand, QuestSystem::Record(*quests.Find(Nets)));
        texts.Put(errand, MirvoBase::Info::QuestInfo(*texts.Find(Nets)));
        server.Tell(Told::Offer{errand});
    }
    EXPECT_EQ(state.quests.GetAcceptRefusal(Nets), QuestSystem::ListFull);
}

TEST_F(QuestSystemTest, OneOfItsRewardsHasToBeChosen) {
    Enter();
    constexpr uint32_t Kiln = Hash(L"TheLockedKiln");
    server.Tell(Told::WorkingList{{{Kiln, QuestSystem::Succeeded}}});
    // -1 stands for no choice and 0 for the first reward. The second check only says that this
    // refusal is gone; another one may still apply.
    EXPECT_EQ(state.quests.GetCompleteRefusal(Kiln, -1), QuestSystem::NoRewardChosen);
    EXPECT_NE(state.quests.GetCompleteRefusal(Kiln, 0), QuestSystem::NoRewardChosen);
}

TEST_F(QuestSystemTest, AMarkFollowsTheQuestFromOfferToReward) {
    auto mark = [&](const wchar_t* npc) { return state.quests.CalculateQuestMark(Hash(npc)); };
    Enter(L"square", 0, 1);
    EXPECT_EQ(mark(L"Merchant"), QuestSystem::NoMark) << "before the list has come";
    server.Tell(Told::CompletedList{});
    EXPECT_EQ(mark(L"Merchant"), QuestSystem::Available);
    server.Tell(Told::Offer{Jelly});
    EXPECT_TRUE(lines.back().ends_with(SystemChatText(L"Stage_AddQuest")));
    std::vector<std::wstring> messages;
    int kind = 0;
    // The kind is overwritten by each message, so in the end it belongs to the last one, while the
    // texts are all kept.
    auto heard = state.notices.message.Connect([&](int shownAs, const std::wstring& text) {
        kind = shownAs;
        messages.push_back(text);
    });
    // Five jellies vanish but four deaths count, which is just what the quest asks for. The mark
    // is read before each of them and so stays under way even with 3 of 4 done.
    for (uint32_t serial = 10; serial < 15; ++serial) {
        EXPECT_EQ(mark(L"Merchant"), QuestSystem::UnderWay);
        // The merchant both gives this quest and takes it back, yet it may stand only once in his
        // list.
        EXPECT_EQ(std::ranges::count(state.quests.GetNpcQuests(Hash(L"Merchant")), Jelly), 1);
        AddNpc(serial, L"Murkle");
        server.Tell(FromServer::DestroyObject{serial, Constants::NonPlayer, serial == 10}); // the first is no kill
    }
    EXPECT_EQ(mark(L"Merchant"), QuestSystem::HandIn);
    // Four counts and the word that the quest is done. The test stops here if one is lacking, as
    // the lines below reach into the list by index.
    ASSERT_EQ(messages.size(), 5u);
    EXPECT_TRUE(messages[0].ends_with(L" 1 / 4") && messages[3].ends_with(L" 4 / 4"));
    EXPECT_TRUE(messages[4].ends_with(SystemChatText(L"Stage_QuestComplete")));
    EXPECT_EQ(kind, FromServer::DisplayText::QuestSuccess);
    server.Tell(Told::ChangeState{Jelly, QuestSystem::Completed});
    // Completing the first quest changes what others have to give: the merchant has something for
    // later, the herald something for the next level.
    EXPECT_EQ(mark(L"Merchant"), QuestSystem::Later);
    EXPECT_EQ(mark(L"Herald"), QuestSystem::NextLevel);
    server.Tell(FromServer::LevelUp{Me, 2, true});
    EXPECT_EQ(state.quests.GetNextQuestHash(Jelly), Reeds);
}

TEST_F(QuestSystemTest, AQuestForItemsIsReadyOnlyWhileTheyAreThere) {
    Enter();
    server.Tell(Told::WorkingList{{{Embers}}});
    std::wstring message;
    auto heard = state.notices.message.Connect([&](int, const std::wstring& text) {
        // Only the first message is kept, which is the count; the news that the quest is ready
        // would otherwise replace it.
        if (message.empty()) message = text;
    });
    server.Tell(FromServer::AcquireItem{Hash(L"KilnEmber"), 1, 0, 3});
    EXPECT_TRUE(message.ends_with(L" 3 / 3"));
    EXPECT_EQ(state.quests.GetQuest(Embers)->state, QuestSystem::Succeeded);
    // Tells whether giving one away would hurt a quest. With 3 of 3 held, one less is too few;
    // with 4 held, one can go and 3 remain.
    EXPECT_TRUE(state.quests.FindQuestNeedingItem(Hash(L"KilnEmber"), 1));
    server.Tell(FromServer::AcquireItem{Hash(L"KilnEmber"), 1, 1, 1});
    EXPECT_FALSE(state.quests.FindQuestNeedingItem(Hash(L"KilnEmber"), 1)) << "one too many";
    // The last number is what is left in that place. The spare ember goes first, then one of the
    // three, and with 2 left the quest falls back to working.
    server.Tell(FromServer::DropItem{1, 1, 1, 0});
    server.Tell(FromServer::DropItem{1, 0, 1, 2});
    EXPECT_EQ(state.quests.GetQuest(Embers)->state, QuestSystem::Working);

    server.Tell(FromServer::AcquireItem{Hash(L"KilnEmber"), 1, 0, 3});
    server.Tell(Told::Drop{Embers});
    // Items bring no new message when a quest is taken again, so the offer itself has to count
    // what is in the bag.
    server.Tell(Told::Offer{Embers});
    EXPECT_EQ(state.quests.GetQuest(Embers)->state, QuestSystem::Succeeded) << "he has them already";
    state.quests.CompleteQuest(Embers, -1);
    // The quest has been handed in and its answer is still to come. Losing the embers now must not
    // set it back to working as it did above.
    server.Tell(FromServer::DropItem{1, 0, 3, 0}); // they go before the answer
    EXPECT_EQ(state.quests.GetQuest(Embers)->state, QuestSystem::Succeeded);
}

TEST_F(QuestSystemTest, TheChatTellsHowAQuestEnds) {
    Enter(L"Sandbank");
    constexpr uint32_t Tide = Hash(L"LostAtLowTide");
    // Jelly starts with 3 of its 4 kills done, and Tide with none.
    server.Tell(Told::WorkingList{{{Tide}, {Jelly, QuestSystem::Working, {3}}}});
    AddNpc(10, L"Apprentice", 1);
    AddNpc(11, L"Sandhound");
    lines.clear();
    server.Tell(FromServer::DestroyObject{11, Constants::NonPlayer});
    EXPECT_TRUE(lines.empty()) << "one of four";
    // The apprentice has to live for Tide: his death fails the quest and is told at once.
    server.Tell(FromServer::DestroyObject{10, Constants::NonPlayer});
    server.Tell(Told::Update{{Jelly, QuestSystem::Succeeded, {4}}}); // by a companion's blow
    // A failed quest stays in the list until it is dropped, and dropping it is told by a line of
    // its own.
    server.Tell(Told::Drop{Tide});
    auto line = [this](uint32_t quest, const wchar_t* key) {
        return L'[' + state.quests.Describe(quest)->GetTitle() + L']' + SystemChatText(key);
    };
    EXPECT_EQ(lines, (std::vector{line(Tide, L"Stage_QuestFailed"), line(Jelly, L"Stage_QuestComplete"),
                         line(Tide, L"Stage_DropQuest")}));
}

TEST_F(QuestSystemTest, TheServersWordStandsUntilThePlayerIsThere) {
    // Begins the stage without the player having appeared. His bags are not known yet, so an empty
    // count must not overrule the server.
    ASSERT_TRUE(state.BeginStage(L"Alice", {Hash(L"Square"), 0}));
    server.Tell(Told::WorkingList{{{Embers, QuestSystem::Succeeded}}});
    EXPECT_EQ(state.quests.GetQuest(Embers)->state, QuestSystem::Succeeded);
    Enter();
    // Once he is there the items are counted, and 0 of 3 takes the success back. The quest itself
    // outlives the entering.
    EXPECT_EQ(state.quests.GetQuest(Embers)->state, QuestSystem::Working) << "he has no embers";
}

TEST_F(QuestSystemTest, TheServersRefusalEndsTheWait) {
    Enter();
    state.quests.AcceptQuest(Jelly);
    // The quest in the error is the one being waited for. Full bags borrow the text of a failed
    // move of a cash item.
    server.Tell(Told::Error{Jelly, QuestSystem::BagsFull});
    EXPECT_FALSE(state.link.IsWaiting());
    EXPECT_EQ(boxes, std::vector{BoxText(L"Stage_MoveCashItem_Failed_HaveNotInventorySlot")});
}

}
