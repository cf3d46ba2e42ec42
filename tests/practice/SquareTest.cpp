/*
 * Tries out what players can do in the square: talk, shop, use their bags, enchant and trade. No
 * connection is involved: Request hands a client's message to the player, Record and Hear catch
 * what he is sent, and time passes only through server.Step. Answers to requests are checked
 * without a step between, so they have to come within the call itself.
 */
#include "Info/Enchant/Enchant.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Enchant.h"
#include "net/protocol/stage/Guild.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Party.h"
#include "net/protocol/stage/Trade.h"
#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {
namespace {

using SquareTest = TopicTest;

TEST_F(SquareTest, NobodyArrivesInsideSomebody) {
    for (int number = 0; number < 8; ++number) Enter(Hero(Format(L"Ori%d", number)), L"Square");
    for (const Player* one : stage->players)
        for (const Player* other : stage->players)
            EXPECT_TRUE(one == other || Math::Length(one->position - other->position) > 40);
}

TEST_F(SquareTest, TownspeopleStayWhereTheyStand) {
    Player& player = Enter(Hero(), L"Square");
    // Recorded only after the arrival, so that actions sent on entering don't count. Then nobody
    // may turn or walk after the player, though he is suddenly 300 farther away.
    auto& changes = Record<FromServer::ChangeAction>(player);
    player.position.x += 300;
    server.Step(3);
    EXPECT_TRUE(changes.empty());
}

TEST_F(SquareTest, AResidentSpeaksToWhoComesNearNowAndThen) {
    Player &player = Enter(Hero(), L"Square"), &tova = *stage->FindPlayer(Tova.name);
    auto& heard = Record<FromServer::Chat>(player);
    server.Step(1);
    EXPECT_TRUE(heard.empty());
    player.position = tova.position + Math::Vector3{60, 0, 0};
    // The lines heard after 12, 24 and 36 seconds near her: she speaks twice and then keeps quiet
    // for at least one more round. Her direction has an x of 1 because the player stands 60 to
    // that side.
    for (size_t lines : {1, 2, 2}) {
        server.Step(12);
        ASSERT_EQ(heard.size(), lines);
        EXPECT_EQ(heard.back().playerserial, tova.serial);
        EXPECT_EQ(tova.direction.x, 1);
    }
    EXPECT_NE(heard[0].message, heard[1].message);
}

TEST_F(SquareTest, TheOthersHearWhatOneSaysAndSeeWhereHeGoes) {
    Player &one = Enter(Hero(), L"Square"), &other = Enter(Hero(L"Wren"), L"Square");
    std::wstring heard;
    auto who = [&](uint32_t serial) { return serial == one.serial ? L"he" : L"somebody"; };
    other.Hear<FromServer::Chat>(
        [&](const auto& m) { heard = Format(L"%s says %s by %d", who(m.playerserial), m.message, m.chattype); });
    other.Hear<FromServer::Voice>(
        [&](const auto& m) { heard = Format(L"%s calls %d by %d", who(m.playerserial), m.messageid, m.chattype); });
    other.Hear<FromServer::AddMinimapPing>([&](const auto& m) { heard = Format(L"look at %g", m.position.x); });
    other.Hear<FromServer::EnterShop>(
        [&](const auto& m) { heard = Format(L"%s is in shop %d", who(m.playerserial), m.shopnumber); });
    other.Hear<FromServer::LeaveShop>([&](const auto& m) { heard = Format(L"%s is back", who(m.playerserial)); });
    other.Hear<FromServer::EquipItem>([&](const auto& m) {
        heard = Format(L"%s wears %s", who(m.PlayerSerial), m.ItemHash == Hash(L"IronSword") ? L"a sword" : L"none");
    });
    // Clearing first makes an empty result mean that the other player was told nothing by this
    // request.
    auto after = [&](const auto& request) {
        heard.clear();
        one.Request(request);
        return heard;
    };
    EXPECT_EQ(after(ToServer::Chat{Constants::NormalChat, L"hello"}), L"he says hello by 0");
    EXPECT_EQ(after(ToServer::Voice{Constants::TeamChat, 3}), L"he calls 3 by 9");
    EXPECT_EQ(after(ToServer::AddMinimapPing{{7, 0, 8}}), L"look at 7");
    EXPECT_EQ(after(ToServer::EnterShop{2}), L"he is in shop 2");
    EXPECT_EQ(after(ToServer::LeaveShop{}), L"he is back");
    // A leading dot alone doesn't make a command: this line is spoken aloud, while .xp below is
    // kept from the others.
    EXPECT_EQ(after(ToServer::Chat{Constants::NormalChat, L"...well"}), L"he says ...well by 0");
    EXPECT_EQ(after(ToServer::Chat{Constants::NormalChat, L".xp 5"}), L"") << "a word for the server alone";
    // The same request is sent twice. First it moves the worn sword into the bag, which leaves the
    // weapon place empty; then it exchanges the two places again and the sword is back in the
    // hand.
    for (const wchar_t* worn : {L"he wears none", L"he wears a sword"})
        EXPECT_EQ(after(ToServer::Bank{{Bags::Worn, Bags::WeaponPlace}, {0, 0}}), worn);
}

// Or the client would wait for an answer, and take no other click meanwhile.
TEST_F(SquareTest, WhatCannotBeIsRefusedOnce) {
    Character& hero = Hero();
    hero.Money = 0;
    Player& player = Enter(hero, L"Square");
    auto& refusals = Record<FromServer::Error>(player);
    auto& bought = Record<FromServer::Buy>(player);
    auto isRefused = [&](const auto& request) {
        refusals.clear();
        player.Request(request);
        // Exactly one: without an error the client would go on waiting, and a second one would
        // belong to no request.
        return refusals.size() == 1;
    };
    // One place is empty and the other holds a potion, so requests can fail for the missing thing
    // as well as for what is asked of a real one, such as dropping 200.
    const ItemPosition none{1, 14}, potion = hero.Items.FindItem(Hash(L"HealingPotion"))->Position;
    EXPECT_TRUE(isRefused(ToServer::MoveItem{9, 9, 9, 9}));
    EXPECT_TRUE(isRefused(ToServer::StackItem{1, 14, 1, 13, 1}));
    EXPECT_TRUE(isRefused(ToServer::DropItem{none, 1}));
    EXPECT_TRUE(isRefused(ToServer::DropItem{potion, 200}));
    EXPECT_TRUE(isRefused(ToServer::Use{none}));
    EXPECT_TRUE(isRefused(ToServer::UseItemEx{none}));
    EXPECT_TRUE(isRefused(ToServer::UseItemEx{potion}));
    EXPECT_TRUE(isRefused(ToServer::Buy{1, 1})) << "an unknown thing";
    EXPECT_TRUE(isRefused(ToServer::Buy{Hash(L"HealingPotion"), 1})) << "he has no money";
    EXPECT_TRUE(bought.empty());
    EXPECT_TRUE(isRefused(ToServer::Sell{1, 14}));
    EXPECT_TRUE(isRefused(ToServer::MoveBankItem{{9, 9}, {9, 9}}));
    EXPECT_TRUE(isRefused(ToServer::DropBankItem{none}));
    EXPECT_TRUE(isRefused(ToServer::SetSkillLevel{1}));
    EXPECT_TRUE(isRefused(ToServer::Identify{none}));

    auto& kept = Record<FromServer::KeskGuild::Leave>(player);
    // This refusal doesn't come as an Error but as a Leave with both Result and Kicked set, so
    // isRefused can't be used for it.
    player.Request(ToServer::KeskGuild::Kick{L"Bram"});
    ASSERT_EQ(kept.size(), 1);
    EXPECT_TRUE(kept[0].Result && kept[0].Kicked) << "or he would read that he couldn't leave himself";
}

TEST_F(SquareTest, WhoStaysPastMidnightGetsTheNextPresent) {
    Character& hero = Hero();
    const ItemPosition calendar = hero.Items.Add(Hash(L"LanternCalendar")).at(0).Position;
    DateTime::Date today{2026, 5, 31};
    server.getToday = [&today] { return today; };
    Player& player = Enter(hero, L"Square");
    auto& days = Record<FromServer::Dailyitem::ConnectedWeek>(player);
    auto& refusals = Record<FromServer::Error>(player);
    // The present depends on the day number modulo 7 and is named by its hash in the third text.
    // It is looked up at each call, so after midnight the same lambda asks for the new day's
    // present.
    auto buy = [&] {
        const auto& presents = GetData().dailyItems.at(today.GetDayNumber() % 7);
        player.Request(ToServer::UseItemEx{calendar, {L"1", L"0", std::to_wstring(presents.at(0).ItemHash)}});
    };
    buy();
    // The second purchase on one day is the one refusal expected. It stays the only one after the
    // date has changed, as the new day allows another.
    buy();
    server.Step(3);
    EXPECT_TRUE(days.empty());
    EXPECT_EQ(refusals.size(), 1);
    today = {2026, 6, 1};
    server.Step(3);
    EXPECT_EQ(days.size(), 1);
    buy();
    EXPECT_EQ(refusals.size(), 1);
}

TEST_F(SquareTest, NobodyGetsPoorByASale) {
    constexpr uint32_t Most = std::numeric_limits<uint32_t>::max();
    Character& seller = Hero();
    Player& player = Enter(seller, L"Square");
    // One below the largest value. Plain addition would wrap around, for example 4294967294 + 2 to
    // 0, so the sum has to stop at the maximum.
    seller.Money = Most - 1;
    auto potion = std::ranges::find(seller.Items.slots, Hash(L"HealingPotion"), &ItemSlot::Id);
    ASSERT_NE(potion, seller.Items.slots.end());
    player.Request(ToServer::Sell{potion->Position.Bag, potion->Position.Position});
    EXPECT_EQ(seller.Money, Most);
}

TEST_F(SquareTest, MoreOilMakesTheAnvilKinder) {
    constexpr int Level = 6;
    const ItemPosition sword{1, 0}, minerals{1, 1}, oil{1, 2};
    const auto& tables = GetData().enchantTableManager;
    const auto& catalyst = tables.Catalysts.at(0);
    const auto& sets = tables.Reinforcement.Probability;
    const auto chances =
        std::ranges::find(sets, catalyst.ProbabilityTableHash, &Database::Enchant::ProbabilityInfo::Hash);
    ASSERT_NE(chances, sets.end());
    Character& smith = Hero();
    Player& player = Enter(smith, L"Square");
    for (uint8_t count = 1; count <= 3; ++count)
        for (uint32_t seed = 0; seed < 200; ++seed) {
            smith.Money = 10'000'000;
            // Bags are filled anew each round, because a try uses up the oil whether it succeeds
            // or not. The sword's level sits in Instance from bit 25 upwards, so level 6 is stored
            // as 6 << 25.
            smith.Items.slots = {{Hash(L"IronSword"), sword, 1, int64_t(Level) << 25},
                {Database::Enchant::ReinforcementMineral, minerals, 50}, {catalyst.ItemHash, oil, count}};
            // The same seed is set before the expected roll and again before the request, so both
            // draw the same number and must agree on success. This holds only while reinforcing
            // takes its chance from the stage's generator before anything else does.
            stage->random.seed(seed);
            const bool succeeds =
                stage->Chance(chances->SuccessTable.at(Level) +
                              catalyst.ProbabilityPerCnt.at(count - 1u) * catalyst.ProbabilityPerLevel.at(Level));
            stage->random.seed(seed);
            player.Request(ToServer::Reinforce{sword, {{minerals, 50}}, {{oil, count}}});
            ASSERT_EQ(smith.Items.Find(sword)->Instance >> 25 == Level + 1, succeeds) << int(count) << " " << seed;
            ASSERT_FALSE(smith.Items.Find(oil));
        }
}

TEST_F(SquareTest, WhoAskEachOtherForATradeHaveIt) {
    Player &one = Enter(Hero(), L"Square"), &other = Enter(Hero(L"Wren"), L"Square");
    auto& begun = Record<FromServer::RequestTrade>(one);
    auto& refused = Record<FromServer::Error>(other);
    one.Request(ToServer::RequestTrade{other.serial});
    // Asking back counts as consent: the trade begins, and Wren gets no error for her own request.
    other.Request(ToServer::RequestTrade{one.serial});
    EXPECT_EQ(begun.size(), 1u);
    EXPECT_TRUE(refused.empty());

    auto& ended = Record<FromServer::Trade>(one);
    stage->Remove(other);
    EXPECT_EQ(ended.size(), 1u);
    // Only possible if the trade with Wren has really ended. Tova agrees at once, without a
    // request of her own.
    one.Request(ToServer::RequestTrade{stage->FindPlayer(Tova.name)->serial});
    EXPECT_EQ(begun.size(), 2u);
}

}
}
