/*
 * Tells the client's item state by hand what a server says and checks how bags, money, worn
 * pieces, trades, stores and the anvil follow. Since a test writes the answers itself, they can
 * come late, in an odd order, or name things that don't exist. What the client asks is read from
 * the fake server, and its refusals from boxes, chat lines and signals. Waiting is done with
 * state.Update, which takes seconds. Most actions need Begin first, and an offer in a trade counts
 * once the server has repeated it.
 */
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/QuickSlots.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/clientlogic/item/TradeState.h"
#include "gui/stageguimodule/cash/CashDlg.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Enchant.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Objects.h"
#include "net/protocol/stage/PlayerStore.h"
#include "net/protocol/stage/Trade.h"
#include "tests/fakeserver/FakeServer.h"
#include "tests/gui/items/Goods.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;
using StringUtil::Hash;

// What the practice server would never say, or not so late.
struct ItemRulesTest : Tests::StateTest {
    // Enters the stage anew with a hero of level 10 and 100'000 copper, then lists the goods.
    // Tests with several cases call it once for each case, so that one case doesn't inherit the
    // goods of another.
    void Begin(std::vector<ItemSlot> items) {
        Enter(L"square", 0, 10, 100'000);
        server.Tell(FromServer::ListItem{std::move(items)});
    }

    std::string In(ItemPosition position) const { return Describe(state.inventory.At(position)); }

    EnchantSystem& anvil = state.shop.enchant;
};

TEST_F(ItemRulesTest, PlacesAndItemsThatDoNotExistChangeNothing) {
    // Only the first of these can be kept: bag 9 does not exist, and no item is called Unheard.
    Begin({Goods(L"HealingPotion", {1, 0}, 5), Goods(L"HealingPotion", {9, 0}), Goods(L"Unheard", {1, 1})});
    // Bag 257 would become bag 1 if it were cut to eight bits, and the potions would move. The
    // same number is tried again with DropItem below.
    server.Tell(FromServer::MoveItem{1, 0, 257, 1});
    // A bag has places 0 to 14, so 15 is the first one beyond its end. The message after it names
    // a good place but a count of 0.
    server.Tell(FromServer::StackItem{{1, 0, 1, 15, 2}});
    server.Tell(FromServer::StackItem{{1, 0, 1, 5, 0}});
    server.Tell(FromServer::StackBank{1, 0, 5, 0, true, 2});
    server.Tell(FromServer::DropItem{257, 0, 5, 0});
    server.Tell(FromServer::AcquireItem{Hash(L"Unheard"), 1, 0, 1});
    server.Tell(FromServer::BagStates{{{0, DateTime::Infinite}, {6, DateTime::Infinite}}, {{-1, DateTime::Infinite}}});
    // The answer names a sword for a place where potions lie; it must not turn them into one.
    server.Tell(FromServer::Reinforce{{{1, 0}, Hash(L"IronSword")}});
    EXPECT_EQ(In({1, 0}), "HealingPotion x5 0");
    // Of the 15 places one is filled, so 14 are free. Bags 6 and -1, told above, must not add any.
    EXPECT_EQ(state.inventory.GetEmptySlotCount(), 14);
    EXPECT_EQ(state.player.money, 100'000u);
}

TEST_F(ItemRulesTest, AnExpiredBagKeepsItsItemsOutOfReach) {
    Begin({Goods(L"VigilScantCoin", {2, 0}, 3)});
    // The date alone shuts the bag: with 2001 its three coins can't be moved or counted, though
    // they are still there. With 2999 they count again at once, without a new list of items.
    server.Tell(FromServer::ChangeBagState{false, {2, {{2001, 1, 1}, {}}}});
    state.inventory.Move({2, 0}, {1, 0}, 3);
    // The move is refused by the client itself, so the server isn't even asked.
    EXPECT_TRUE(server.sent.empty());
    EXPECT_EQ(state.inventory.GetCoinItemCount(), 0);
    server.Tell(FromServer::ChangeBagState{false, {2, {{2999, 1, 1}, {}}}});
    EXPECT_EQ(state.inventory.GetCoinItemCount(), 3);
}

// A server may end a day so, and no window survives an error when it asks.
TEST_F(ItemRulesTest, ATermMayEndAtTwentyFourHours) {
    constexpr int Day = 86400;
    // Hour 24 of a day is the midnight that ends it, 86400 seconds after hour 0 of the same date.
    // The clock is read twice, so the result may be off by a second.
    const DateTime evening{{2999, 12, 30}, {24}}, morning{{2999, 12, 30}, {}};
    const ServerClock clock;
    EXPECT_NEAR(double(clock.GetSecondsUntil(evening) - clock.GetSecondsUntil(morning)), Day, 1);
}

TEST_F(ItemRulesTest, NothingIsUsedWhileAMoveIsOnItsWay) {
    Begin({Goods(L"HeroPermit", {1, 0}), Goods(L"OblivionTea", {1, 1})});
    // The move has no answer yet. Once it is done, place 0 may hold the tea instead of the permit,
    // so a use sent now would name a place whose content is undecided.
    state.inventory.Move({1, 0}, {1, 1}, 1);
    EXPECT_FALSE(state.inventory.UseItemEx(state.inventory.Hold({1, 0})));
    EXPECT_TRUE(server.Take<ToServer::UseItemEx>().empty());
}

TEST_F(ItemRulesTest, APieceCountsAtOnceThoughOneLikeItLiesInTheBag) {
    Begin({Goods(L"BrassRing", {1, 0}), Goods(L"BrassRing", {1, 1})});
    // Two messages tell of the same ring, the move and the EquipItem. Together they must give one
    // worn piece, and the like ring in the bag must not be taken for another.
    server.Tell(FromServer::MoveItem{1, 0, 0, 7});
    server.Tell(FromServer::EquipItem{Me, Hash(L"BrassRing"), 7});
    EXPECT_EQ(state.player.equipment.size(), 1u);
    // No shield was listed and no move is told, so the EquipItem alone has to put it in place 6.
    server.Tell(FromServer::EquipItem{Me, Hash(L"OakShield"), 6});
    EXPECT_EQ(In({0, 6}), "OakShield x1 0") << "though no other message brings it";
}

TEST_F(ItemRulesTest, AOnePieceLeavesNoRoomForWhatItCovers) {
    Begin({Goods(L"FestivalRobe", {0, 12})});
    // The trousers are a copy of the hood's record with another place, so the shared table stays
    // as it is. The stack below points to this copy, which must outlive the call.
    ItemInfo trousers = *GetItemInfo(Hash(L"FoxHood"));
    trousers.EquipParts = 13;
    // The robe in place 12 also covers place 13, so the trousers are refused with a box. Place 16
    // is not covered, and the hood may go there.
    EXPECT_FALSE(state.inventory.CanEquip({&trousers, 1}, 13));
    EXPECT_EQ(boxes, std::vector{BoxText(L"Inventory_Equip_Failed")});
    EXPECT_TRUE(state.inventory.CanEquip(MakeStack(Hash(L"FoxHood"), 1, 0), 16));
}

TEST_F(ItemRulesTest, ABoxThatIsAnsweredByAnAppraisalCostsNothing) {
    Begin({Goods(L"TideChest", {1, 0}), Goods(L"HarbourCoat", {0, 0})});
    state.inventory.Use({1, 0});
    // Opening takes 3 seconds, and until then nothing may be sent: at 2.9 the server has heard
    // nothing, and at 3.1 the time is over.
    state.Update(2.9f);
    EXPECT_TRUE(server.sent.empty());
    state.Update(0.2f);
    // The answer turns the chest into a sword in the same place. It must not be booked like an
    // appraisal at the anvil: no fee is taken, and the coat worn in place {0, 0} is left alone.
    server.Tell(FromServer::Identify{{{1, 0}, Hash(L"IronSword")}});
    EXPECT_EQ(In({1, 0}), "IronSword x1 0");
    EXPECT_EQ(In({0, 0}), "HarbourCoat x1 0");
    EXPECT_EQ(state.player.money, 100'000u);
}

TEST_F(ItemRulesTest, TheAnvilBooksAnAnswerThatComesAfterThePlayerGaveUp) {
    Begin({Goods(L"IronSword", {1, 0}), Goods(L"RosyMeltGrit", {1, 1}, 9), Goods(L"SmithsOil", {1, 2}, 2),
        Goods(L"SmithsOil", {1, 3}, 5), Goods(L"SmithsOil", {1, 4}), Goods(L"BrassRing", {1, 5})});
    std::wstring told;
    auto heard = anvil.informed.Connect([&](const auto& key) { told = key; });
    anvil.SetMode(EnchantSystem::Reinforcement);
    anvil.SetTagetItem(state.inventory.Hold({1, 0}));
    // A ring is no catalyst, so it is refused and does not count towards the limit below.
    anvil.AddCatalystItem(state.inventory.Hold({1, 5}), 1);
    EXPECT_EQ(told, L"Enchant_NonCatalysItem_Msg");
    // The anvil takes 3 oils at most. Place 2 gives its 2, place 3 gives 1 of its 5, and what is
    // offered after that is refused. This is why place 2 is empty in the end and place 3 keeps 4.
    for (int place : {2, 3, 3, 4}) anvil.AddCatalystItem(state.inventory.Hold({1, uint8_t(place)}), 5);
    EXPECT_EQ(anvil.GetHelper().GetCount(), 3);
    EXPECT_FALSE(state.inventory.IsAvailable({1, 2})) << "the oil on the anvil is set aside";
    EXPECT_EQ(told, L"Enchant_Impossible_AddCatalysItem_Msg");
    // Kept here because the anvil is cleared before the answer comes, and the fee could not be
    // asked from it any more.
    const uint32_t fee = anvil.GetNeedMoney();
    anvil.RequestEnchant();
    const auto asked = server.Take<ToServer::Reinforce>().at(0);
    EXPECT_EQ(asked.Stones.at(0).Position, (ItemPosition{1, 1}));
    EXPECT_EQ(asked.Catalysts.at(0).Position, (ItemPosition{1, 2}));
    // An error that belongs to another request must not end this one. Then 11 seconds pass and the
    // mode is left, so the anvil no longer shows the sword when the answer arrives.
    server.Tell(FromServer::Error{}); // about something else
    state.Update(11);
    anvil.SetMode(EnchantSystem::None);

    // The late answer is booked from what was sent: one grit, the 3 oils and the fee are gone. The
    // new instance, 1 << 25, reads as 2000000.
    server.Tell(FromServer::Reinforce{{{1, 0}, Hash(L"IronSword"), 1 << 25}});
    EXPECT_EQ(In({1, 0}), "IronSword x1 2000000");
    EXPECT_EQ(In({1, 1}), "RosyMeltGrit x8 0");
    EXPECT_EQ(In({1, 2}), "nothing");
    EXPECT_EQ(In({1, 3}), "SmithsOil x4 0");
    EXPECT_EQ(state.player.money, 100'000 - fee);
}

TEST_F(ItemRulesTest, TheSmithSaysWhatIsMissing) {
    std::wstring speech, label;
    auto heard = anvil.said.Connect([&](const auto& key) { speech = key; });
    auto written = anvil.informed.Connect([&](const auto& key) { label = key; });
    // Each case gives the money, the grit, what the smith says and what the label says. One copper
    // is too little for the fee, and lacking both things has words of its own.
    for (auto [money, grit, said, informed] :
        {std::tuple(100'000u, 9, L"Reinforcement_Possible", L"Enchant_Reinforcement_PossibleState"),
            {1u, 9, L"Enchant_Impossible_HaveNotMoney", L"Enchant_HaveNotMoney_Msg"},
            {100'000u, 0, L"Reinforcement_Impossible_HaveNotStuffItem", L"Enchant_HaveNotStuff_Msg"},
            {1u, 0, L"Reinforcement_Impossible_HaveNotStuffItemAndMoney", L"Enchant_HaveNotStuffAndMoney_Msg"}}) {
        // Without grit, rings lie in the same place, and they are no stones.
        Begin({Goods(L"IronSword", {1, 0}), Goods(grit ? L"RosyMeltGrit" : L"BrassRing", {1, 1}, 9)});
        // The money must be set after Begin, which gives 100'000, and before the sword is laid on
        // the anvil, because that is when the smith speaks.
        state.player.money = money;
        anvil.SetMode(EnchantSystem::Reinforcement);
        anvil.SetTagetItem(state.inventory.Hold({1, 0}));
        EXPECT_EQ(speech, said);
        EXPECT_EQ(label, informed);
        anvil.SetMode(EnchantSystem::None);
    }
    Begin({Goods(L"MurkleJelly", {1, 0}, 9)});
    state.player.money = 1;
    anvil.SetMode(EnchantSystem::Alchemy);
    anvil.SetTagetItem(state.inventory.Hold({1, 0}));
    EXPECT_EQ(speech, L"Alchemy_Impossible_HaveNotMoney") << "an alchemist has her own words";
    anvil.SetMode(EnchantSystem::None);

    // Bit 47 marks the sword as broken, which is what putty is for. What stands in the way below
    // is the level of the sword.
    Begin({Goods(L"SmithsPutty", {1, 0}), Goods(L"IronSword", {1, 1}, 1, 1ll << 47)});
    // The level is changed in the table that everybody reads, so it must be put back at the end.
    // Otherwise later tests would meet an Iron Sword of level 31.
    auto& needed = const_cast<ItemInfo*>(GetItemInfo(Hash(L"IronSword")))->Limits.Level;
    const auto shipped = std::exchange(needed, 31); // beyond what the putty mends
    anvil.SetMode(EnchantSystem::RestoreStrengthen);
    anvil.AddRestoreItem(state.inventory.Hold({1, 0}), 1);
    anvil.SetTagetItem(state.inventory.Hold({1, 1}));
    EXPECT_EQ(speech, L"Reinforcement_Impossible_CantUseStuffItem");
    // The putty that was laid down first has left the anvil, so laying it there again tries the
    // other order, with the sword already in place.
    EXPECT_FALSE(anvil.GetHelper().item);
    // Without this the words of the first refusal would still stand there, and the second check
    // could not fail.
    speech.clear();
    anvil.AddRestoreItem(state.inventory.Hold({1, 0}), 1);
    EXPECT_EQ(speech, L"Reinforcement_Impossible_CantUseStuffItem") << "the other way round, too";
    needed = shipped;
}

TEST_F(ItemRulesTest, AFailedTradeSaysWhyAndFreesTheOffer) {
    Begin({Goods(L"IronSword", {1, 0})});
    AddPlayer(2, L"Fenn");
    // Both results end the trade and free the sword, but only one of them brings a box. The boxes
    // are not cleared between the rounds, so the single entry below counts for both.
    for (uint32_t result : {5, 7}) {
        server.Tell(FromServer::RequestTrade{2});
        state.trade.RequestAddTradeItem(state.inventory.Hold({1, 0}));
        server.Tell(FromServer::AddTradeItem{Me, Hash(L"IronSword"), 1});
        // These 500 copper are merely offered. As the trade fails, they must not appear in the
        // hero's money.
        server.Tell(FromServer::AddTradeMoeny{2, 500});
        server.Tell(FromServer::AddTradeItem{2, Hash(L"NoSuchThing"), 1});
        EXPECT_TRUE(state.trade.other.items.empty());
        // An offered sword no longer counts among what the hero has, until the trade ends.
        EXPECT_EQ(state.inventory.GetItemCount(Hash(L"IronSword")), 0);
        server.Tell(FromServer::Trade{result});
        EXPECT_EQ(state.inventory.GetItemCount(Hash(L"IronSword")), 1);
    }
    EXPECT_EQ(boxes, std::vector{BoxText(L"Trade_Complete_Error_NotEnoughSlot")});
    EXPECT_EQ(state.player.money, 100'000u);
}

TEST_F(ItemRulesTest, WhatComesIntoAnOfferedPlaceIsFreeAtOnce) {
    Begin({Goods(L"IronSword", {1, 0})});
    AddPlayer(2, L"Fenn");
    server.Tell(FromServer::RequestTrade{2});
    state.trade.RequestAddTradeItem(state.inventory.Hold({1, 0}));
    server.Tell(FromServer::AddTradeItem{Me, Hash(L"IronSword"), 1});
    server.Tell(FromServer::AddTradeItem{2, Hash(L"OakShield"), 1});
    for (uint32_t trader : {Me, 2u}) server.Tell(FromServer::ReadyToTrade{trader});
    // The shield comes into the very place from which the sword is offered. Neither the mark of
    // the offer nor the removal at the end of the trade may fall on it.
    server.Tell(FromServer::AcquireItem{Hash(L"OakShield"), 1, 0, 1}); // before the trade's end
    server.Tell(FromServer::Trade{FromServer::Trade::Done});
    EXPECT_EQ(In({1, 0}), "OakShield x1 0");
    EXPECT_TRUE(state.inventory.IsAvailable({1, 0}));
    // The same without a trade: the place is marked by hand, and emptying it must take the mark
    // away too.
    state.inventory.SetTradeState({1, 0}, true);
    state.inventory.Set({1, 0}, {});
    EXPECT_TRUE(state.inventory.IsAvailable({1, 0}));
}

// The message that takes it away may come after the next one's.
TEST_F(ItemRulesTest, WhatIsCoveredByTheNextThingLeavesAtOnceOrNotAtAll) {
    // The potions are put on top of the sword, and two moves then leave the same place. If they
    // come at once, the first still means the sword, which goes to place 4, and the second takes
    // the potions to 6. After a second the sword is forgotten, so the first move takes the potions
    // to 4 and the second finds nothing.
    for (bool leaves : {true, false}) {
        Begin({Goods(L"IronSword", {1, 0})});
        server.Tell(FromServer::AcquireItem{Hash(L"HealingPotion"), 1, 0, 5});
        if (!leaves) state.Update(1);
        for (int place : {4, 6}) server.Tell(FromServer::MoveItem{1, 0, 1, uint16_t(place)});
        EXPECT_EQ(In({1, 4}), leaves ? "IronSword x1 0" : "HealingPotion x5 0");
        EXPECT_EQ(In({1, 6}), leaves ? "HealingPotion x5 0" : "nothing");
        EXPECT_EQ(In({1, 0}), "nothing");
    }
}

TEST_F(ItemRulesTest, AnEvenTradeLeavesAsManyAsBefore) {
    Begin({Goods(L"HealingPotion", {1, 0}, 5)});
    AddPlayer(2, L"Fenn");
    server.Tell(FromServer::RequestTrade{2});
    state.trade.RequestAddTradeItem(state.inventory.Hold({1, 0}));
    // Both sides offer 5 potions. What is given and what is received must not be set off against
    // each other: place 0 becomes empty, and the 5 new ones count when their own message puts them
    // in place 3.
    for (uint32_t trader : {Me, 2u}) server.Tell(FromServer::AddTradeItem{trader, Hash(L"HealingPotion"), 5});
    for (uint32_t trader : {Me, 2u}) server.Tell(FromServer::ReadyToTrade{trader});
    server.Tell(FromServer::Trade{FromServer::Trade::Done});
    EXPECT_EQ(In({1, 0}), "nothing");
    server.Tell(FromServer::AcquireItem{Hash(L"HealingPotion"), 1, 3, 5});
    EXPECT_EQ(state.inventory.GetItemCount(Hash(L"HealingPotion")), 5);
}

TEST_F(ItemRulesTest, APermitSaysWhatItsStoreMay) {
    // The permits differ in the length of the title, 32 or 40, in the places, 8 or 12, and in the
    // commission, 5 percent or none. The rates are compared exactly, without a tolerance.
    for (auto [permit, letters, places, range, discount, fee] :
        {std::tuple(L"StallPermit", 32, 8, 70.f, 0.f, 0.05f), {L"MarketPermit", 40, 12, 70.f, 0.f, 0.f}}) {
        const StoreTerms terms(GetItemInfo(Hash(permit)));
        EXPECT_EQ(std::tuple(int(terms.TitleLength), int(terms.SlotCount), terms.EffectiveRange, terms.DiscountRate,
                      terms.CommissionRate),
            std::tuple(letters, places, range, discount, fee))
            << StringUtil::ToUtf8(permit);
    }
}

TEST_F(ItemRulesTest, NoStoreOpensWithoutItsPermit) {
    Begin({Goods(L"StallPermit", {1, 0})});
    // Using the permit starts the preparations for a store; the permit itself is needed when the
    // store opens.
    state.inventory.Use({1, 0});
    server.Tell(FromServer::DropItem{1, 0, 1, 0});
    // Another permit now lies in the place of the first. If the store remembered only the place,
    // opening it would use up this one.
    server.Tell(FromServer::AcquireItem{Hash(L"HeroPermit"), 1, 0, 1});
    state.store.OpenPlayerStore(L"Odds");
    EXPECT_TRUE(server.Take<ToServer::UseItemEx>().empty());
    EXPECT_EQ(state.store.GetRole(), PlayerStore::None);
}

TEST_F(ItemRulesTest, ATradeEndsWhenThePartnerGoes) {
    Begin({Goods(L"IronSword", {1, 0})});
    AddPlayer(2, L"Fenn");
    AddPlayer(3, L"Pim");
    server.Tell(FromServer::RequestTrade{2});
    state.trade.RequestAddTradeItem(state.inventory.Hold({1, 0}));
    server.Tell(FromServer::AddTradeItem{Me, Hash(L"IronSword"), 1});
    server.Tell(FromServer::AddTradeItem{2, Hash(L"OakShield"), 1});
    // News are changes made after the hero has agreed. What was offered before that is not marked.
    EXPECT_EQ(state.trade.news, 0u) << "it is marked until he has agreed";
    // Directly after a change MayAgree is false, so a good second passes before he agrees.
    state.Update(1.1f);
    state.trade.RequestReadyToTrade();
    server.Tell(FromServer::ReadyToTrade{Me});
    EXPECT_FALSE(state.trade.news);
    // Pim has no part in the trade, so his going must not end it.
    server.Tell(FromServer::DestroyObject{3});
    EXPECT_TRUE(state.doing.trading);
    // This comes after the hero has agreed, so it is marked as news and he can't agree again at
    // once.
    server.Tell(FromServer::AddTradeMoeny{2, 500});
    EXPECT_EQ(state.trade.news, TradeState::Money);
    EXPECT_FALSE(state.trade.MayAgree()) << "he shall see it first";
    // With the partner gone the sword is free again, and one box tells of the failure.
    server.Tell(FromServer::DestroyObject{2});
    EXPECT_FALSE(state.doing.trading);
    EXPECT_EQ(state.inventory.GetItemCount(Hash(L"IronSword")), 1);
    EXPECT_EQ(boxes, std::vector{BoxText(L"Stage_Trade_Failed")});

    // Player 4 is not known yet when the trade begins. The delay left from the last trade must not
    // hold this one up, and the name is filled in when he appears.
    server.Tell(FromServer::RequestTrade{4});
    EXPECT_TRUE(state.trade.MayAgree()) << "of this trade he has seen everything";
    AddPlayer(4, L"Nils");
    EXPECT_EQ(state.trade.partnerName, L"Nils") << "though he came late";
}

TEST_F(ItemRulesTest, WhoIsBusyTradesWithNobody) {
    // Four ways to be busy: opening a box, shopping, preparing a store, and looking at the result
    // of a mission. In each of them a trade that the server announces is answered with one
    // CancelTrade.
    const std::function<void()> deeds[] = {[&] { state.doing.openingBox = true; }, [&] { state.doing.shopping = true; },
        [&] {
            state.inventory.Use({1, 0});
        },
        [&] { state.mission.ended = true; }}; // the result is shown
    for (const auto& begin : deeds) {
        Begin({Goods(L"StallPermit", {1, 0})});
        AddPlayer(2, L"Fenn");
        begin();
        server.Tell(FromServer::RequestTrade{2});
        // A function can't be printed, so the message gives its index in the list.
        EXPECT_FALSE(state.doing.trading) << &begin - deeds;
        EXPECT_EQ(server.Take<ToServer::CancelTrade>().size(), 1u);
    }
}

TEST_F(ItemRulesTest, AShopThatOpensMeanwhileEndsATrade) {
    Begin({});
    AddPlayer(2, L"Fenn");
    // The wish to enter is still without an answer when the trade begins. When the shop opens
    // after all, it wins and the trade is cancelled.
    state.shop.RequestEnterShop(Constants::WeaponShop);
    server.Tell(FromServer::RequestTrade{2});
    EXPECT_TRUE(state.doing.trading);
    server.Tell(FromServer::EnterShop{Me, Constants::WeaponShop});
    EXPECT_EQ(server.Take<ToServer::CancelTrade>().size(), 1u);
}

TEST_F(ItemRulesTest, WhatCanNotBeUsedSaysWhy) {
    Begin({});
    ItemInfo item;
    // Each case changes one thing about a full hero and a potion that he can use; an empty key
    // means that nothing forbids the use. A level of 11 is one above his own. With no health left
    // the potion is refused, unless its limits set BFatal.
    const std::pair<const wchar_t*, std::function<void()>> cases[] = {
        {L"", [] {}}, {L"UseImpossibleItem_Message", [&] { item.Limits.Level = 11; }},
        {L"UseImpossibleStage_Message", [&] { item.Limits.StageType = 0; }},
        {L"HpZeroToImpssoibleUseItem_Message", [&] { state.player.SetHpRatio(0); }},
        {L"", [&] { state.player.SetHpRatio(0), item.Limits.BFatal = true; }},
        {L"ImpossibleStatusLimit_Message", [&] { item.Limits.Str = 9999; }},
        {L"NonUseTypeItem_Message", [&] { item.Attributes = {}; }},
        {L"", [&] { state.player.SetHpRatio(0), item = *GetItemInfo(Hash(L"IronSword")); }}, // is put on, not used
    };
    for (const auto& [reason, change] : cases) {
        // Both are restored before each change, as some cases take his health and others alter the
        // item.
        state.player.SetHpRatio(1);
        item = *GetItemInfo(Hash(L"HealingPotion"));
        change();
        EXPECT_EQ(
            GetItemUseImpossibleText(item, state.player, state.place.GetGameType()), *reason ? GetLabel(reason) : L"");
    }
}

TEST_F(ItemRulesTest, ADrinkCoolsDownUntilItsTimeAFallOrAReset) {
    Begin({Goods(L"HealingPotion", {1, 0}, 9), Goods(L"GreatHealingPotion", {1, 1}), Goods(L"MagicPotion", {1, 2})});
    AddPlayer(2, L"Fenn");
    auto drinks = [this](uint32_t serial) { server.Tell(FromServer::UseItem{{serial, Hash(L"HealingPotion")}}); };
    // Gives two answers: first for the Great Healing Potion, which is like the one that is drunk,
    // then for the Magic Potion, which is of another kind.
    auto cooling = [this] {
        std::vector<bool> shaded; // its like, and another kind
        for (const wchar_t* item : {L"GreatHealingPotion", L"MagicPotion"})
            shaded.push_back(state.inventory.GetCoolDown(*GetItemInfo(Hash(item))).IsRunning());
        return shaded;
    };
    auto fall = [this](uint32_t serial) { server.Tell(FromServer::PlayerDied{serial, 0}); };
    auto reset = [this](uint32_t serial) {
        server.Tell(FromServer::ChangeStatus{
            .objectserial = serial, .hp = 1, .mp = 1, .flag = FromServer::ChangeStatus::ResetsCoolDowns});
    };
    drinks(2);
    EXPECT_EQ(cooling(), (std::vector{false, false})) << "he drank his own";
    // Letting time pass ignores the serial, and 3.1 + 5 = 8.1 seconds are enough to end the
    // cool-down. A fall or a reset happens to player 2 first, and then to the hero if his
    // cool-down still runs.
    for (const std::function<void(uint32_t)>& end :
        std::initializer_list<std::function<void(uint32_t)>>{[&](uint32_t) { state.Update(5); }, fall, reset}) {
        drinks(Me);
        EXPECT_EQ(cooling(), (std::vector{true, true}));
        // The other kind is held back for a shorter time: after 3.1 seconds it is free, while its
        // like still waits.
        state.Update(3.1f);
        EXPECT_EQ(cooling(), (std::vector{true, false}));
        end(2);
        if (cooling()[0]) end(Me);
        EXPECT_EQ(cooling(), (std::vector{false, false}));
    }
}

TEST_F(ItemRulesTest, ASpellHoldsWhenThePieceChanged) {
    Begin({Goods(L"IronSword", {1, 0})});
    anvil.SetMode(EnchantSystem::MagicalAttach);
    std::vector<int> outcomes;
    auto heard = anvil.finished.Connect([&](const auto& result) { outcomes.push_back(result.outcome); });
    for (int round = 0; round < 2; ++round) {
        anvil.SetTagetItem(state.inventory.Hold({1, 0}));
        anvil.RequestEnchant();
        // The answer does not say whether the spell held; the client compares the instances. In
        // the first round 0 becomes 1 << 29, a success. In the second the same number comes again,
        // so nothing has changed and the spell has failed.
        server.Tell(FromServer::AttachMagic{{{1, 0}, Hash(L"IronSword"), 1 << 29}});
    }
    EXPECT_EQ(server.Take<ToServer::AttachMagic>().size(), 2u);
    EXPECT_EQ(outcomes, (std::vector<int>{EnchantSystem::Result::Success, EnchantSystem::Result::Failed}));
    // Both attempts are paid for, the failed one too: 10 times the selling price for the first and
    // 20 times for the second, 30 times in all.
    EXPECT_EQ(state.player.money, 100'000 - (10 + 20) * GetItemInfo(Hash(L"IronSword"))->SellPrice);
}

TEST_F(ItemRulesTest, EachWorkTakesOnlyWhatItCanChange) {
    using enum EnchantSystem::Mode;
    // These are parts of the instance. Reinforcement is counted in steps of 1 << 25 and light
    // reinforcement in steps of 1 << 22, so a level is multiplied by its step. A light level of 8
    // would already reach bit 25, where the other count begins.
    constexpr int64_t Appraised = 1 << 21, Broken = 1ll << 47, Light = 1 << 22, Level = 1 << 25;
    std::wstring speech;
    auto heard = anvil.said.Connect([&](const auto& key) { speech = key; });
    // A refusal of nullptr means that the piece is accepted. Both kinds of reinforcement are tried
    // one level below the limit, where the piece is still taken, and at the limit, where it is
    // not.
    for (const auto& [mode, item, instance, refusal] :
        std::initializer_list<std::tuple<EnchantSystem::Mode, const wchar_t*, int64_t, const wchar_t*>>{
            {Reinforcement, L"IronSword", (MaxReinforcement - 1) * Level, nullptr},
            {Reinforcement, L"HarbourBoots", 0, nullptr},
            {Reinforcement, L"IronSword", MaxReinforcement * Level, L"Reinforcement_Taget_Added_Failed_Limit"},
            {Reinforcement, L"IronSword", Broken, L"Added_Failed_DestroyItem"},
            {Reinforcement, L"BrassRing", 0, L"Reinforcement_Taget_Added_Failed_ImpossibleItem"},
            {LightReinforcement, L"IronSword", (MaxLightReinforcement - 1) * Light, nullptr},
            {LightReinforcement, L"IronSword", MaxLightReinforcement * Light,
                L"LightReinforcement_Taget_Added_Failed_Limit"},
            {LightReinforcement, L"BrassRing", 0, L"LightReinforcement_Taget_Added_Failed_ImpossibleItemEquipItem"},
            {LightReinforcement, L"HealingPotion", 0, L"LightReinforcement_Taget_Added_Failed_ImpossibleItem"},
            {Extraction, L"IronSword", 0, nullptr},
            {Extraction, L"HealingPotion", 0, L"Extraction_Taget_Added_Failed_ImpossibleItem"},
            {Appraisal, L"IronSword", 0, nullptr},
            {Appraisal, L"IronSword", Appraised, L"Appraisal_Taget_Added_Failed_CompleteItem"},
            {Appraisal, L"HealingPotion", 0, L"Appraisal_Taget_Added_Failed_ImpossibleItem"},
            {Alchemy, L"MurkleJelly", 0, nullptr},
            {Alchemy, L"IronSword", 0, L"Alchemy_Taget_Added_Failed_ImpossibleItem"},
            {RestoreStrengthen, L"IronSword", Broken, nullptr},
            {RestoreStrengthen, L"IronSword", 0, L"RestoreStrengthen_Taget_Added_Failed_ImpossibleItem"},
            {RestoreAppraisal, L"IronSword", Appraised, nullptr},
            {RestoreAppraisal, L"IronSword", 0, L"RestoreAppraisal_Taget_Added_Failed_ImpossibleItem"},
        }) {
        SCOPED_TRACE(StringUtil::ToUtf8(refusal ? refusal : item) + std::to_string(mode));
        Begin({Goods(item, {1, 0}, 1, instance)});
        anvil.SetMode(mode);
        anvil.SetTagetItem(state.inventory.Hold({1, 0}));
        // A refused piece must not lie on the anvil and must stay free in the bag; an accepted one
        // is the other way round on both counts.
        EXPECT_EQ(bool(anvil.GetTargetItem().stack), !refusal);
        EXPECT_EQ(state.inventory.IsAvailable({1, 0}), bool(refusal)) << "what lies on the anvil is set aside";
        if (refusal) { EXPECT_EQ(speech, refusal); }
        // Clears the anvil, so that the next case begins without a piece on it.
        anvil.SetMode(None);
    }
}

TEST_F(ItemRulesTest, EachRefusalSaysWhy) {
    constexpr uint32_t Fenn = 2;
    // These are places in bag 1, and the goods in the loop below are listed to match. Whoever
    // changes one must change the other.
    enum { Sword, Helm, Potion, Hood, Permit, Bell, Strongbox };
    auto hold = [this](int place) { return state.inventory.Hold({1, uint8_t(place)}); };
    auto trade = [&] { server.Tell(FromServer::RequestTrade{Fenn}); };
    auto offer = [&](int place) { state.trade.RequestAddTradeItem(hold(place)); };
    // Using the permit begins a store that is not open yet; open(Me) then opens it. Some refusals
    // depend on which of the two it is.
    auto keep = [&] { state.inventory.Use({1, Permit}); };
    // A store takes a stack whole or not at all. So 2 of the 5 potions are refused for their
    // number, while the case of the filled slot offers all 5, to be refused for the slot alone.
    auto sell = [&](size_t slot, int place, int count = 1) { state.store.AddSellItem(slot, hold(place), count); };
    auto open = [&](uint32_t keeper) {
        server.Tell(FromServer::PlayerStore::Open{keeper, Hash(L"StallPermit"), L"Odds"});
    };
    // Opens Fenn's store and lists one ring for 700, so that the hero stands before it as a buyer.
    auto visit = [&] {
        open(Fenn);
        server.Tell(FromServer::PlayerStore::List{Fenn, {{Hash(L"BrassRing"), 1, 0, 700}}});
    };
    auto answer = [&](uint32_t result) { server.Tell(FromServer::PlayerStore::Buy{.Result = result}); };
    const std::pair<const wchar_t*, std::function<void()>> cases[] = {
        {L"Stage_TradeItem_Impossible", [&] { state.doing.openingBox = true, state.trade.RequestTrade(Fenn); }},
        {L"Store_TradeItem_Impossible", [&] { keep(), state.trade.RequestTrade(Fenn); }},
        {L"Stage_Error_WornItem",
            [&] {
                // Place 4 of bag 0 is where the hat is worn.
                trade(), state.trade.RequestAddTradeItem(state.inventory.Hold({0, 4}));
            }},
        {L"Stage_Error_WornItem",
            [&] {
                state.shop.RequestEnterShop(Constants::WeaponShop);
                // The question whether a thing may be sold is asked inside a shop, so the server
                // has to let him in first.
                server.Tell(FromServer::EnterShop{Me, Constants::WeaponShop});
                state.shop.MaySell(state.inventory.Hold({0, 4}));
            }},
        {L"Stage_AddTradeItem_Failed_AddSameItem",
            [&] {
                trade(), offer(Sword);
                // The server's word makes the first offer count; the second one is then the same
                // item again.
                server.Tell(FromServer::AddTradeItem{Me, Hash(L"IronSword"), 1});
                offer(Sword);
            }},
        {L"Trade_AddItem_ImpossibleTradeItem", [&] { trade(), offer(Hood); }},
        {L"Trade_AddItem_BelongItem", [&] { trade(), offer(Helm); }},
        {L"Stage_Error_TradeItem_DropItem", [&] { trade(), state.inventory.SendDropItem(hold(Sword), 1); }},
        {L"Stage_Error_TradeItem_UseItem",
            [&] {
                trade(), state.inventory.Use({1, Potion});
            }},
        {L"Stage_Error_TradeItem_UseItem", [&] { trade(), state.inventory.UseItemEx(hold(Permit)); }},
        {L"Stage_Trade_Error_InvenMoveItem",
            [&] {
                trade(), state.inventory.Move({1, Sword}, {1, 9}, 1);
            }},
        {L"Store_Error_InvenMoveItem",
            [&] {
                keep(), state.inventory.Move({1, Sword}, {1, 9}, 1);
            }},
        {L"Store_EnterShop_Error_OpenPlayerStore", [&] { keep(), state.shop.RequestEnterShop(0); }},
        {L"Stage_UsePlayerStoreItem_Failed_MaxPlayerStoreZero", [&] { Enter(L"000101"), keep(); }},
        {L"Store_ShowPlayerStore_Error_ReadyParty", [&] { state.party.isReadyInRoom = true, keep(); }},
        {L"Store_ShowPlayerStore_Error_PartyMaster", [&] { state.party.isRoomMaster = true, keep(); }},
        {L"Store_AddSellItem_Error_NonInventoryItem",
            [&] {
                keep(), state.store.AddSellItem(0, state.inventory.Hold({0, 4}), 1);
            }},
        {L"Store_AddSellItem_Error_NotSupportStackCount", [&] { keep(), sell(0, Potion, 2); }},
        {L"Store_AddSellItem_Error_ImpossibleTradeItem", [&] { keep(), sell(0, Hood); }},
        {L"Store_AddSellItem_Error_BelongItem", [&] { keep(), sell(0, Helm); }},
        {L"Store_AddSellItem_Error_NonEmptySlot", [&] { keep(), sell(0, Sword), sell(0, Potion, 5); }},
        {L"Store_AddSellItem_Error_AddedItem", [&] { keep(), sell(0, Sword), sell(1, Sword); }},
        {L"Stage_ShowPlayerStore_Failed_CannotFoundPlayer",
            [&] {
                // A list arrives though no store of Fenn's was opened before, so there is nobody
                // to show it for.
                server.Tell(FromServer::PlayerStore::List{Fenn, {}});
            }},
        {L"Shop_Buy_Failed_AlreadySomeoneBoughtItem", [&] { answer(FromServer::PlayerStore::Buy::Gone); }},
        {L"Shop_Buy_Failed_NotExistItemSlot", [&] { answer(FromServer::PlayerStore::Buy::NoRoom); }},
        {L"UseItem_HaveNotMoney_Impossible", [&] { state.player.money = 49, state.shop.CallRemoteShop(hold(Bell)); }},
        {L"Trade_Complete_Error_InvalidTarget", [&] { trade(), server.Tell(FromServer::Trade{2}); }},
        {L"Trade_Complete_Error_TargetOnTrade", [&] { trade(), server.Tell(FromServer::Trade{3}); }},
        {L"Trade_Complete_Error_UserOnTrade", [&] { trade(), server.Tell(FromServer::Trade{4}); }},
        {L"Stage_BankBagItem_AddFailed_LimitCountOver",
            [&] {
                keep(), state.inventory.Use({1, Strongbox});
            }},
        {L"Store_AddSellItem_Error_EnableOpenStore", [&] { keep(), open(Me), sell(0, Sword); }},
        {L"Store_DeleteSellItem_Error", [&] { keep(), open(Me), state.store.DropItem(0); }},
        {L"Stage_ShowPlayerStore_Impossible_State", [&] { keep(), open(Me), visit(); }},
        {L"Store_BuyItem_Error_NonSelectItem", [&] { visit(), state.store.Buy({}); }},
        {L"Store_BuyItem_CannotFoundItem",
            [&] {
                // The ring is listed for 700 and asked for at 600. With another price it is not
                // the same offer, and it is not found.
                visit(), state.store.Buy({MakeStack(Hash(L"BrassRing"), 1, 0), 600});
            }},
        {L"Stage_Vote_Failed_EnableWaitingVote",
            [&] { state.doing.voting = true, state.party.RequestVoteKick(L"Fenn"); }},
    };
    for (const auto& [key, act] : cases) {
        // The helm has bit 49 set, so it is bound and can be neither traded nor sold.
        Begin({Goods(L"IronSword", {1, Sword}), Goods(L"LanternHelm", {1, Helm}, 1, 1ll << 49),
            Goods(L"HealingPotion", {1, Potion}, 5), Goods(L"FoxHood", {1, Hood}), Goods(L"StallPermit", {1, Permit}),
            Goods(L"PedlarsBell", {1, Bell}), Goods(L"Strongbox", {1, Strongbox}), Goods(L"HarbourHat", {0, 4})});
        AddPlayer(Fenn, L"Fenn");
        // Two of the cases set these flags, so they are put back before each one.
        state.party.isReadyInRoom = state.party.isRoomMaster = false;
        // Cleared after the preparations, so that the deed alone has to bring exactly one box with
        // the expected text.
        boxes.clear();
        act();
        EXPECT_EQ(boxes, std::vector{BoxText(key)}) << StringUtil::ToUtf8(key);
        // Some deeds leave a request behind that is never answered here; this settles it before
        // the next case.
        state.link.Answered();
    }
}

TEST_F(ItemRulesTest, SmallRefusalsStandInTheChat) {
    const std::pair<const wchar_t*, std::function<void()>> cases[] = {
        {L"Equip_Error_OtherPlace",
            [&] {
                // Place 4 is for the head, and a sword does not go there.
                state.inventory.Move({1, 0}, {0, 4}, 1);
            }},
        {L"Equip_Error_BrokenItem",
            [&] {
                // Place 5 would be right for a sword, but bit 47 marks this one as broken.
                state.inventory.Move({1, 1}, {0, 5}, 1);
            }},
        {L"AddQuickSlot_Error_BrokenItem",
            [&] {
                state.quickSlots.CheckAddQuickSlot(state.inventory.At({1, 1}), 1);
            }},
        {L"AddQuickSLot_Error_UseCashItem",
            [&] {
                // The hood is a cash item, which is not allowed in a quick slot.
                state.quickSlots.CheckAddQuickSlot(state.inventory.At({1, 2}), 1);
            }},
        {L"EnterShop_Error_NowTrade",
            [&] { server.Tell(FromServer::RequestTrade{2}), state.shop.RequestEnterShop(0); }},
    };
    for (const auto& [key, act] : cases) {
        Begin({Goods(L"IronSword", {1, 0}), Goods(L"IronSword", {1, 1}, 1, 1ll << 47), Goods(L"FoxHood", {1, 2})});
        AddPlayer(2, L"Fenn");
        lines.clear();
        act();
        // Exactly one line in the chat, and no box beside it.
        EXPECT_EQ(lines, std::vector{SystemChatText(key)});
        EXPECT_TRUE(boxes.empty());
    }
}

TEST_F(ItemRulesTest, EachDeedIsHeard) {
    Begin({Goods(L"IronSword", {1, 0}), Goods(L"SmithsOil", {1, 1}), Goods(L"SmithsPutty", {1, 2}),
        Goods(L"BrassRing", {1, 3}), Goods(L"StallPermit", {1, 4}), Goods(L"TideChest", {1, 5})});
    auto hold = [this](int place) { return state.inventory.Hold({1, uint8_t(place)}); };
    std::vector<std::wstring> sounds;
    auto heard = state.notices.sound.Connect([&](const std::wstring& sound) { sounds.push_back(sound); });
    // The deeds follow each other with the same goods, and Begin is not called between them, so
    // their order matters. Each must give exactly one sound.
    for (const auto& [sound, act] : std::initializer_list<std::pair<const wchar_t*, std::function<void()>>>{
             {L"Button_Click",
                 [&] { server.Tell(FromServer::QuickSlot{.number = 1, .id = Hash(L"Slash"), .isskill = true}); }},
             {L"CatalystItem",
                 [&] {
                     anvil.SetMode(EnchantSystem::Reinforcement);
                     anvil.AddCatalystItem(hold(1), 1);
                 }},
             {L"CatalystItem",
                 [&] {
                     anvil.SetMode(EnchantSystem::RestoreStrengthen);
                     anvil.AddRestoreItem(hold(2), 1);
                 }},
             {L"PlayerStoreBuy", [&] { server.Tell(FromServer::Sell{.bag = 1, .pos = 3}); }},
             {L"PlayerStoreButton",
                 [&] {
                     // Leaves the anvil before the store is begun. Offering the sword and closing
                     // the store again must together be heard once.
                     anvil.SetMode(EnchantSystem::None);
                     state.inventory.Use({1, 4});
                     state.store.AddSellItem(0, hold(0), 1);
                     state.store.ClosePlayerStore();
                 }},
             {L"UnIdentifiedItem",
                 [&] {
                     // The sound comes when the opening starts, so no time has to pass here.
                     state.inventory.Use({1, 5});
                 }},
         }) {
        // The sounds of the deed before must not be counted for this one.
        sounds.clear();
        act();
        EXPECT_EQ(sounds, std::vector<std::wstring>{sound});
    }
}

TEST_F(ItemRulesTest, AStackJoinsItsLikeChangesPlacesOrIsSplit) {
    const ItemStack potions = MakeStack(Hash(L"HealingPotion"), 5, 0), ring = MakeStack(Hash(L"BrassRing"), 1, 0);
    const int most = potions.info->MaxCnt;
    // Each case gives what lies there, how many of 5 potions are dropped, and the plan. A whole
    // stack changes places with an empty place, a full stack or another kind; a part is poured
    // into an empty place or onto its like. A stack with one potion less than the most has room
    // for 1, so 1 of 5 is moved. A part that finds no room does nothing, nor does a count of 0.
    for (auto [there, count, kind, moved] : {std::tuple(ItemStack(), 5, StackDrop::Swap, 0),
             {ItemStack(), 2, StackDrop::Pour, 2}, {potions, 5, StackDrop::Pour, 5}, {potions, 2, StackDrop::Pour, 2},
             {potions.WithCount(most - 1), 5, StackDrop::Pour, 1}, {potions.WithCount(most), 5, StackDrop::Swap, 0},
             {potions.WithCount(most), 2, StackDrop::Nothing, 0}, {ring, 5, StackDrop::Swap, 0},
             {ring, 2, StackDrop::Nothing, 0}, {potions, 0, StackDrop::Nothing, 0}}) {
        const StackDrop drop = PlanDrop(potions, there, count);
        EXPECT_EQ(std::pair(drop.kind, drop.count), std::pair(kind, moved)) << Describe(there) << ", " << count;
    }
}

TEST_F(ItemRulesTest, PricesLoseNoCopper) {
    // The deduction is rounded up: a quarter of 150 is 37.5, so 38 go and 112 stay, and 5 percent
    // of a single copper take it whole. Of 123456 the quarter is 30864, but 30900 go and 92556
    // stay. As 0.1f is slightly more than a tenth, 10 must not become 11. The last price must come
    // back unchanged, and a float would make 1'000'000'000 of it.
    for (auto [price, rate, left] : {std::tuple{100000u, 0.25f, 75000u}, {123456u, 0.25f, 92556u}, {150u, 0.25f, 112u},
             {1u, 0.05f, 0u}, {100u, 0.1f, 90u}, {999'999'999u, 0.f, 999'999'999u}})
        EXPECT_EQ(GetPriceAfterRate(price, rate), left) << price;
}

TEST_F(ItemRulesTest, APurchaseTellsWhatItNeedsAndHolds) {
    auto packages = [](std::vector<const wchar_t*> items) {
        CashItem purchase;
        // Each package holds 3 pieces for 30 days, which Explain writes as "30-day use, Pack of
        // 3".
        for (const wchar_t* item : items) purchase.Packages.push_back({Hash(item), 3, 30, {}});
        return purchase;
    };
    // Five packages need 3 places: the two hoods take one each, the two Megaphone packages share
    // one, and the unknown item takes none.
    EXPECT_EQ(CountNeededSlots(packages({L"FoxHood", L"FoxHood", L"Megaphone", L"Unheard", L"Megaphone"})), 3);
    EXPECT_EQ(Explain(packages({L"GuildCharter"}), *GetItemInfo(Hash(L"GuildCharter"))),
        L"Level 10 to 65, 30-day use, Pack of 3");
    // Without a package, and with no limit to mention, the text is empty.
    for (const wchar_t* item : {L"FoxHood", L"HealingPotion"}) EXPECT_EQ(Explain({}, *GetItemInfo(Hash(item))), L"");
}

}
