/*
 * Takes the rules for quests, items, purchases, trades, the smith and skills to their edge, first
 * with exactly what is needed and then one step past it. Messages from the server or direct writes
 * prepare the state, the client is asked to act, and the outcome is read from a return value or
 * from the request that reached the server. The rounds of a test share one state, so what one
 * leaves behind is there in the next unless it is set again.
 */
#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/clientlogic/item/TradeState.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/PlayerStore.h"
#include "net/protocol/stage/Trade.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;
using StringUtil::Hash;

// What just suffices is enough, and what lacks one is not.
struct LimitsTest : Tests::StateTest {
    static constexpr uint16_t Level = 10, RingLevel = 4, Lives = 3;
    static constexpr uint32_t Money = 1000;

    struct Limit {
        const char* name;
        std::function<bool(int beyond)> holds; // 0 is at the limit, 1 one beyond it
    };

    LimitsTest() {
        Enter(L"square", 0, Level, Money);
        state.player.pvpLevel = RingLevel;
        state.player.lives = Lives;
    }

    // For each limit 0 runs before 1, and the limits run in the order listed. Some lean on this:
    // the eleventh item of a trade is refused only because the round before has added the tenth.
    static void Check(std::initializer_list<Limit> limits) {
        for (const auto& [name, holds] : limits)
            for (int beyond : {0, 1})
                EXPECT_EQ(holds(beyond), !beyond) << name << (beyond ? " beyond" : " at") << " it";
    }

    // Whether the client has just asked the server for this.
    template <class Message> bool Asks() {
        state.link.Answered();
        // Take empties the list, so the next call tells of new requests only.
        return !server.Take<Message>().empty();
    }

    // So many places are free, and the last other one holds this.
    void Fill(int freePlaces, const wchar_t* last = L"BrassRing", uint8_t count = 1) {
        std::vector<ItemSlot> items;
        // Places are filled from 0 upwards: Fill(1) leaves just the last one free, and
        // Fill(BagSize - 1) puts a single item at place 0. The list stands for the whole bag and
        // replaces what was there.
        for (uint8_t place = 0; place < BagSize - freePlaces; ++place)
            items.push_back({Hash(L"BrassRing"), {1, place}, 1});
        // Fill(BagSize) makes an empty list, which has no back() to write to. Otherwise the last
        // item changes its kind and count but keeps its place.
        if (!items.empty()) items.back() = {Hash(last), items.back().Position, count};
        server.Tell(FromServer::ListItem{items});
    }
};

TEST_F(LimitsTest, WhatAQuestAsksFor) {
    using Condition = QuestSystem::Record::Condition;
    constexpr uint32_t Nets = Hash(L"NetsToMend");
    const StageLocation license{Hash(L"Sandbank"), 2};
    // One stack of three embers is all the hero carries, so a quest that wants four must refuse
    // him.
    Fill(BagSize - 1, L"KilnEmber", 3);
    state.player.AddLicense(license);
    server.Tell(FromServer::Quest::CompletedList{});
    const struct {
        const wchar_t* refusal;
        std::function<void(Condition&, int beyond)> ask;
    } cases[] = {
        {L"NotIncludeLevel", [](auto& needed, int beyond) { needed.Level = uint16_t(Level + beyond); }},
        {L"NotIncludeLevel", [](auto& needed, int beyond) { needed.MaxLevel = uint16_t(Level - beyond); }},
        {L"NotIncludePvPLevel", [](auto& needed, int beyond) { needed.PvpLevel = uint16_t(RingLevel + beyond); }},
        {L"NotIncludePvPLevel", [](auto& needed, int beyond) { needed.PvpMaxLevel = uint16_t(RingLevel - beyond); }},
        {L"NotEnoughLife", [](auto& needed, int beyond) { needed.Life = uint16_t(Lives + beyond); }},
        {L"NotEnoughMoney", [](auto& needed, int beyond) { needed.Money = uint32_t(Money + beyond); }},
        {L"HaveNotStartItem",
            [](auto& needed, int beyond) {
                needed.Items = {{Hash(L"KilnEmber"), uint16_t(3 + beyond)}};
            }},
        {L"HaveNotStageLicense",
            [&](auto& needed, int beyond) {
                needed.Licenses = {{license.StageGroupHash, uint16_t(license.Level + beyond)}};
            }},
    };
    // This condition belongs to the shared database and is changed in place, so the shipped one is
    // kept and put back at the end. EXPECT does not leave the test, so a failed check still gets
    // there.
    auto& condition =
        const_cast<Condition&>(Database::DatabaseInstance().questInfoManager.Retrieve(Nets)->AcceptCondition);
    const Condition shipped = condition;
    for (const auto& [refusal, ask] : cases)
        for (int beyond : {0, 1}) {
            condition = {};
            // Every need is first set to its limit, then one of them goes beyond, so a refusal can
            // come from that one alone. In the first case Level becomes 11 for a hero of level 10,
            // while the others are just met.
            for (const auto& [other, askToo] : cases) askToo(condition, 0);
            ask(condition, beyond);
            boxes.clear();
            EXPECT_EQ(state.quests.AcceptQuest(Nets), !beyond) << StringUtil::ToUtf8(refusal);
            EXPECT_EQ(Asks<ToServer::Quest::Accept>(), !beyond);
            // A refusal opens exactly one box, which names the reason, and an acceptance opens
            // none.
            EXPECT_EQ(boxes, beyond ? std::vector{BoxText(L"Stage_QuestStart_Failed_" + std::wstring(refusal))}
                                    : std::vector<std::wstring>());
        }
    // A quest is announced up to ten levels ahead: at level 10 the hero hears of one for level 20
    // but not for 21. Counting also shows that it is listed just once.
    Check({{"the levels for which a quest is announced", [&](int beyond) {
                (condition = {}).Level = uint16_t(Level + 10 + beyond);
                return std::ranges::count(state.quests.GetNpcQuests(Hash(L"Merchant")), Nets) == 1;
            }}});
    condition = shipped;
}

TEST_F(LimitsTest, WhatAnItemAsksFor) {
    using Limits = ItemInfo::Limit;
    auto& status = state.player.status;
    // The four values follow each other without a repeat, so a mix-up shows: if the limit for Str
    // were held against Int, 32 would pass where 31 + 1 must be refused.
    status.Str.value = 31, status.Int.value = 32, status.Dex.value = 33, status.Vit.value = 34;
    // The last number points to the forbidden side. A lower limit of 10 goes up to 11, an upper
    // limit of 10 goes down to 9.
    for (auto [limit, own, more] : {std::tuple{&Limits::Level, int(Level), 1}, {&Limits::MaxLevel, Level, -1},
             {&Limits::PvpLevel, RingLevel, 1}, {&Limits::MaxPvpLevel, RingLevel, -1}, {&Limits::Str, 31, 1},
             {&Limits::Int, 32, 1}, {&Limits::Dex, 33, 1}, {&Limits::Vit, 34, 1}})
        for (int beyond : {0, 1}) {
            // A copy takes the changed limit, so the database keeps its potion and each round
            // breaks one limit at most.
            ItemInfo potion = *GetItemInfo(Hash(L"HealingPotion"));
            potion.Limits.*limit = own + more * beyond;
            EXPECT_EQ(IsItemUsableBy(potion, state.player), !beyond) << own << " " << more;
            // The text that explains a refusal has to agree with the plain yes or no.
            EXPECT_EQ(GetItemUseImpossibleText(potion, state.player, state.place.GetGameType()).empty(), !beyond);
        }
}

TEST_F(LimitsTest, MoneyAndPlacesForAPurchase) {
    const ItemInfo& potion = *GetItemInfo(Hash(L"HealingPotion"));
    state.shop.RequestEnterShop(Constants::WeaponShop);
    server.Tell(FromServer::EnterShop{Me, Constants::WeaponShop});
    for (int part = Constants::Weapon; part <= Constants::Foot; ++part)
        EXPECT_FALSE(Shop::GetGoods(part).empty()) << "from the first to the last tab: " << part;
    // Without an argument the money is exactly the price of three, so in the two cases about room
    // the bag alone decides.
    auto buysThree = [&](int missing = 0) {
        state.player.money = uint32_t(3 * potion.Price - missing);
        state.shop.SendBuyItem(potion, 3);
        return Asks<ToServer::Buy>();
    };
    Check({{"the price", buysThree},
        {"the last free place",
            [&](int beyond) {
                Fill(1 - beyond);
                return buysThree();
            }},
        {"the room on a stack", [&](int beyond) {
             // No place is free, so the potions must go on the last stack. With MaxCnt - 3 on it
             // three more fit exactly; with one more on it there is room for two, and nothing is
             // bought.
             Fill(0, L"HealingPotion", uint8_t(potion.MaxCnt - 3 + beyond));
             return buysThree();
         }}});
}

TEST_F(LimitsTest, MoneyAndPlacesInAPlayersStore) {
    AddPlayer(2, L"Fenn");
    server.Tell(FromServer::PlayerStore::Open{2, Hash(L"StallPermit"), L"Odds"});
    server.Tell(FromServer::PlayerStore::List{2, {{Hash(L"BrassRing"), 1, 0, 700}}});
    auto buys = [&] {
        state.store.Buy(PlayerStore::Good(state.store.GetGoods()[0]));
        return Asks<ToServer::PlayerStore::Buy>();
    };
    Check({{"the price",
               [&](int beyond) {
                   state.player.money = 700 - beyond;
                   return buys();
               }},
        {"the last free place", [&](int beyond) {
             // The case before ends with 699, so the full price is set again to leave the bag as
             // the only hindrance.
             state.player.money = 700;
             Fill(1 - beyond);
             return buys();
         }}});
    // The boxes are gathered over both cases: one for each refusal, in this order, and none for
    // the purchases that went through.
    EXPECT_EQ(boxes,
        (std::vector{BoxText(L"Store_BuyItem_Error_HaveNotMoney"), BoxText(L"Store_BuyItem_Error_InvenPullSlot")}));
}

TEST_F(LimitsTest, WhatTheSmithAsksFor) {
    EnchantSystem& anvil = state.shop.enchant;
    auto isReady = [&](int fee, int grit) {
        server.Tell(
            FromServer::ListItem{{{Hash(L"IronSword"), {1, 0}, 1}, {Hash(L"RosyMeltGrit"), {1, 1}, uint8_t(grit)}}});
        state.player.money = uint32_t(fee);
        // Going through None makes each round enter Reinforcement anew instead of setting the mode
        // it already has. The list comes earlier because Hold needs the sword to lie at its place.
        anvil.SetMode(EnchantSystem::None);
        anvil.SetMode(EnchantSystem::Reinforcement);
        anvil.SetTagetItem(state.inventory.Hold({1, 0}));
        return anvil.IsReady();
    };
    // The result is of no interest here. The call puts the sword on the anvil so that its fee and
    // grit can be read, and the limits below follow from the item data instead of fixed numbers.
    isReady(0, 9);
    const int fee = int(anvil.GetNeedMoney()), grit = anvil.GetStuffItemList().at(0).required;
    Check({{"the fee", [&](int beyond) { return isReady(fee - beyond, grit); }},
        {"the grit", [&](int beyond) { return isReady(fee, grit - beyond); }}});
}

TEST_F(LimitsTest, WhatATradeHolds) {
    AddPlayer(2, L"Fenn");
    // The bag is full of rings, so there is one to offer at each place asked for below.
    Fill(0);
    server.Tell(FromServer::RequestTrade{2});
    for (uint8_t place = 0; place < 9; ++place) {
        state.trade.RequestAddTradeItem(state.inventory.Hold({1, place}));
        server.Tell(FromServer::AddTradeItem{Me, Hash(L"BrassRing"), 1});
    }
    // This also takes away the nine requests of the loop. If they stayed, the tenth item would
    // seem asked for even when it was refused.
    EXPECT_TRUE(Asks<ToServer::AddTradeItem>());
    Check({{"ten items",
               [&](int beyond) {
                   // Place 9 gives the tenth item and place 10 the eleventh. The server's answer
                   // that follows brings the trade to ten, which is what the second round runs
                   // into.
                   state.trade.RequestAddTradeItem(state.inventory.Hold({1, uint8_t(9 + beyond)}));
                   const bool asks = Asks<ToServer::AddTradeItem>();
                   server.Tell(FromServer::AddTradeItem{Me, Hash(L"BrassRing"), 1});
                   return asks;
               }},
        {"the money", [&](int beyond) {
             // A request goes out in both rounds, or at(0) would throw. When 1001 is offered with
             // 1000 in hand, the sum sent must be a different one.
             state.trade.RequestTradeMoney(Money + beyond);
             state.link.Answered();
             return server.Take<ToServer::AddTradeMoeny>().at(0).money == Money + uint32_t(beyond);
         }}});
}

TEST_F(LimitsTest, WhichIslandIsOpen) {
    Check({{"the licence for the next one", [&](int beyond) {
                // Entering comes first because the licence is made for the group of the stage he
                // is then in. Level 1 of it opens the next island, level 0 does not.
                Enter(L"000101");
                state.player.stageLicenses = {{state.place.location.StageGroupHash, uint16_t(1 - beyond)}};
                return state.mission.HasNextStage();
            }}});
}

TEST_F(LimitsTest, WhatASkillAsksFor) {
    constexpr uint32_t Slash = Hash(L"Slash"), Whirl = Hash(L"Whirl"), Tame = Hash(L"Tame");
    SkillBook& skills = state.skills;
    auto learn = [&](uint32_t skill, int level, int points = 1) {
        server.Tell(FromServer::SetSkillLevel{skill, uint16_t(level), uint16_t(points)});
    };
    Check({{"the hero's level",
               [&](int beyond) {
                   // Raising Slash from 2 to 3 takes a hero of level 10; at 9 it is refused.
                   learn(Slash, 2);
                   state.player.level = uint16_t(10 - beyond);
                   return skills.CanLevelUp(Slash);
               }},
        {"the skill before",
            [&](int beyond) {
                // The level is set back to 10, since the case before left it at 9. Whirl then
                // depends on Slash alone, which must have reached 1.
                state.player.level = 10;
                learn(Slash, 1 - beyond);
                return skills.CanLevelUp(Whirl);
            }},
        {"the last point",
            [&](int beyond) {
                learn(Slash, 1, 1 - beyond);
                return skills.CanLevelUp(Slash);
            }},
        {"its highest level", [&](int beyond) {
             // Level 99 keeps the hero's own level from being the reason. Slash can still rise
             // from 4 to 5, but not from 5.
             state.player.level = 99;
             learn(Slash, 4 + beyond);
             return skills.CanLevelUp(Slash);
         }}});

    Enter(L"000101", Constants::Vire);
    learn(Tame, 1);
    std::wstring notice;
    auto heard = state.notices.message.Connect([&](int, const std::wstring& text) { notice = text; });
    Check({{"the magic",
               [&](int beyond) {
                   Fill(BagSize - 1, L"HoundTreat", 1);
                   state.player.mpRatio = 1;
                   // With a ratio of 1 he has all of maxMp, so this compares 10 magic with 9.
                   state.player.maxMp = uint32_t(10 - beyond);
                   notice.clear();
                   skills.CheckUseSkill(Tame);
                   // Both halves are needed. The reagent case runs with the 9 magic left over from
                   // here and still expects a Cast, so it is the notice that tells of missing
                   // magic. Asks stands first so that the request is taken from the server in
                   // either round.
                   return Asks<ToServer::Cast>() && notice.empty();
               }},
        {"the reagent", [&](int beyond) {
             // One more free place than BagSize - 1 means an empty bag, and so no treat.
             Fill(BagSize - 1 + beyond, L"HoundTreat", 1);
             skills.CheckUseSkill(Tame);
             return Asks<ToServer::Cast>();
         }}});
}

}
