/*
 * Checks the rules for adding, stacking, swapping and saving items, mostly on a character's bags
 * directly and, where time or saving matters, with a player on a running server. The expected
 * numbers rest on what Hero() starts with, such as one stack of five potions.
 */
#include "net/protocol/stage/Items.h"
#include "tests/practice/TopicTest.h"
#include "tests/support/Network.h"

namespace Kesk::Vorxen::Practice {

using BagsTest = TopicTest;

TEST_F(BagsTest, ItemsFillStacksThenPlacesAndAllFitOrNone) {
    Bags& bags = Hero().Items;
    const uint32_t potion = Hash(Potion);
    // The 5 potions already held and these 100 make 105: one full stack of 99 and 6 in a second
    // place. That leaves 13 of the bag's 15 places, so 14 swords are refused whole, and 93 more
    // potions still fit on the 6.
    auto filled = bags.Add(potion, 100);
    ASSERT_EQ(filled.size(), 2);
    EXPECT_EQ(filled[0].Stacked, 99);
    EXPECT_EQ(filled[1].Stacked, 6);
    EXPECT_TRUE(bags.Add(Hash(L"IronSword"), 14).empty());
    EXPECT_EQ(bags.Count(Hash(L"IronSword")), 0) << "the one that is worn doesn't count";
    EXPECT_EQ(bags.Add(Hash(L"IronSword"), 13).size(), 13);
    EXPECT_EQ(bags.FindRoom(potion, 93), (ItemPosition{1, 1}));
    EXPECT_FALSE(bags.FindRoom(potion, 94));
}

TEST_F(BagsTest, WhatAPlayerGainsIsKeptWhileHePlays) {
    Player& player = Enter(Hero(), SquareGroup);
    player.Give(Hash(L"FoxHood"));
    auto isKept = [&] {
        server.Poll(0.01f);
        // Reads the file afresh, so it sees only what the server has saved.
        return Characters(L"characters.xml").Find(L"Ori")->Items.Count(Hash(L"FoxHood")) == 1;
    };
    Tests::PollUntil(isKept);
}

TEST_F(BagsTest, NothingNewGoesIntoABagWhoseTermIsOver) {
    const DateTime past{{2001, 1, 1}, {}};
    Character& hero = Hero();
    Bags& bags = hero.Items;
    bags.open.push_back({2, past});
    EXPECT_EQ(bags.GetFreePlaces().size(), 14);
    EXPECT_TRUE(bags.Add(Hash(L"IronSword"), 15).empty());
    bags.Rent(2, 1);
    EXPECT_EQ(bags.Add(Hash(L"IronSword"), 15).size(), 15);

    Player& player = Enter(hero, SquareGroup);
    server.Step(1);
    auto& told = Record<FromServer::ChangeBagState>(player);
    bags.open.back().ExpireDate = past;
    server.Step(1);
    EXPECT_EQ(told.size(), 1) << "while he plays";
}

TEST_F(BagsTest, NothingIsLostOrDoubledOnTheWayToTheBank) {
    Character& hero = Hero();
    Bags &bags = hero.Items, &bank = hero.Bank;
    EXPECT_EQ(bags.Stack({1, 0}, bank, {0, 19}, 2), 2);
    EXPECT_EQ(bags.Stack({1, 0}, bank, {0, 20}, 2), 0);
    EXPECT_EQ(bags.Stack({1, 0}, bags, {1, 0}, 2), 0);
    EXPECT_FALSE(bags.Swap({1, 0}, bags, {2, 0})) << "a bag that isn't open";
    EXPECT_FALSE(bags.Swap({Bags::Worn, Bags::WeaponPlace}, bags, {1, 0})) << "a potion for a sword";
    bags.Swap({1, 0}, bags, {1, 0});
    // Trades the 3 potions left in the bag for the 2 in the bank; asking for 50 then brings back
    // the 3 that are there.
    EXPECT_TRUE(bags.Swap({1, 0}, bank, {0, 19}));
    EXPECT_EQ(bags.Count(Hash(Potion)), 2);
    EXPECT_EQ(bank.Stack({0, 19}, bags, {1, 0}, 50), 3);
    EXPECT_TRUE(bank.slots.empty());

    server.characters.Save();
    EXPECT_EQ(Characters(L"characters.xml").Find(L"Ori")->Items.Count(Hash(Potion)), 5);
}

}
