/*
 * Tests the windows in which goods and money change hands: merchants' stalls with their mirror,
 * the bank, trades between two people, and stores kept by players. The hero acts through the
 * windows, while his partners are either residents of the practice stage, who act by themselves,
 * or a newcomer whose requests the test sends for him. Results are checked on both sides, in the
 * windows and in the server's characters. Sums are in copper, 100 to a silver and 10,000 to a
 * gold, and carry over from one step of a test to the next.
 */
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/clientlogic/item/TradeState.h"
#include "gui/slots/MoneyField.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/PlayerStore.h"
#include "net/protocol/stage/Trade.h"
#include "stagerenderer/Object.h"
#include "stagerenderer/StageRenderer.h"
#include "tests/gui/items/ItemWindowsTest.h"
#include "tests/screen/Pixels.h"
#include "tests/support/Shown.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct CommerceTest : ItemWindowsTest {
    // Another person, whom the test plays.
    Practice::Player& Meet(std::vector<ItemSlot> items) {
        // His things are put into the character before Join makes a player of it. He is moved
        // aside before Enter, so that the others first see him there, and Run brings him to the
        // client's scene.
        Practice::Character& character = Newcomer(L"Fenn", Constants::Vire);
        character.Items.slots = std::move(items);
        Practice::Player& other = Me().stage.Join(character);
        other.position.x -= 200;
        Me().stage.Enter(other);
        Run();
        return other;
    }
};

TEST_F(CommerceTest, BuysAndSellsAtAMerchants) {
    hero.Money = 2400; // just enough for a sword of steel
    Begin({Goods(L"HealingPotion", {1, 0}, 10), Goods(L"FoxHood", {1, 1}), Goods(L"ShadeDaggers", {1, 2})});
    Visit(Constants::WeaponShop);
    EXPECT_TRUE(gui->IsInputLocked());
    Click(At(L"ShopWeaponNArmor/Goods/Rows/Row2"));
    Save(L"shop");
    ExpectShown(At(L"ShopWeaponNArmor"), "shop");

    Hover(Bag(0));
    EXPECT_TRUE(FindText(GetScreen(), L"\nSells for: 4 copper\nQuantity: 10"));
    // The whole stack is sold at once: 10 potions at 4 copper are the 40 in the question.
    Drag(Bag(0), At(L"ShopWeaponNArmor/Sell"));
    EXPECT_EQ(GetBoxText(), L"Sell Healing Potion ×10 for 40 copper?");
    Press(Event::F1);
    RightClick(Bag(1));
    ExpectBox(L"Shop_CashItemSellFromShop_Ignore");
    RightClick(Bag(2));
    EXPECT_EQ(GetBoxText(), L"Sell Shade Daggers for 4 silver?");
    Press(Event::F1);
    // 2400 + 40 for the potions + 400 for the daggers. The hood is a cash item, was refused and
    // adds nothing.
    EXPECT_EQ(hero.Money, 2840u);

    Click(At(L"ShopWeaponNArmor/Tabs/Body"));
    // The key after F2 buys what is chosen. The sword chosen on the first tab must not be bought
    // from here: the sum below, 2840 - 240 = 2600, has room for the coat alone.
    Press(Event::F2 + 1); // nothing is chosen on this tab
    Click(At(L"ShopWeaponNArmor/Goods/Rows/Row1"));
    Press(Event::F2 + 1);
    EXPECT_EQ(In({1, 0}), "HarbourCoat x1 0");
    EXPECT_EQ(hero.Money, 2600u);

    Click(At(L"ShopWeaponNArmor/__auto_closebutton__"));
    EXPECT_FALSE(At(L"ShopWeaponNArmor").IsVisible());
    EXPECT_FALSE(At(L"MirvoInventory").IsVisible());
    EXPECT_FALSE(gui->IsInputLocked());

    for (auto [shop, shown] : {std::pair(Constants::ArmorShop, L"Armour Stall: Weapon, Iron Sword"),
             {Constants::AccessoryShop, L"Jewellery Stall: Accessories, Pearl Earring"}}) {
        Visit(shop);
        View stall = At(L"ShopWeaponNArmor");
        // A stall shows either a row of tabs or one single tab, so the name is read from whichever
        // is visible.
        View tab = stall.At(L"/Tabs").IsVisible() ? stall.At(L"/Tabs/Arms") : stall.At(L"/OnlyTab/Tab");
        EXPECT_EQ(
            stall.GetText() + L": " + tab.GetText() + L", " + stall.At(L"/Goods/Rows/Row1/Name").GetText(), shown);
        Click(stall.At(L"/ExitButton"));
    }

    Visit(Constants::RemoteShop);
    Click(At(L"ShopWeaponNArmor/Pager/Pager/RightArrowButton"));
    Save(L"shop-supplies");
    ExpectShown(At(L"ShopWeaponNArmor"), "shop-supplies");
    // Left comes first and right last, so the window is on the second page again for the click on
    // the dear item.
    for (auto [arrow, page] : {std::pair(L"LeftArrowButton", L"1 / 2"), {L"RightArrowButton", L"2 / 2"}}) {
        Click(At(L"ShopWeaponNArmor/Pager/Pager").At(arrow));
        EXPECT_EQ(At(L"ShopWeaponNArmor/Pager/Pager/Page").GetText(), page);
    }
    const auto& goods = Shop::GetGoods(Shop::Remote);
    // Finds the first item he can't pay for. Eight goods make a page: index 10, for example, would
    // be page 10 / 8 = 1, counted from 0, and row 10 % 8 + 1 = 3. The assertion holds it to the
    // page that is open.
    auto dear = std::ranges::find_if(goods, [&](const ItemInfo* item) { return item->Price > hero.Money; });
    ASSERT_EQ((dear - goods.begin()) / 8, 1) << "on the second page";
    RightClick(At(Format(L"ShopWeaponNArmor/Goods/Rows/Row%d", (dear - goods.begin()) % 8 + 1)));
    Press(Event::F1);
    ExpectBox(L"NotEnoughMoney");
}

TEST_F(CommerceTest, TriesOnWhatIsChosenUntilTheMirrorIsCleared) {
    Tests::WriteFile("Scene/figures/motions/humanoid.xml", // nobody moves, so that equal looks are equal pictures
        "<motions name='humanoid'><motion name='Stand' length='1'/></motions>");
    Begin({Goods(L"IronSword", {0, 5}), Goods(L"FoxHood", {0, 16}), Goods(L"LanternSword", {1, 0}, 1, 1ll << 49)});
    Visit(Constants::WeaponShop);
    // The looks are compared pixel by pixel within the preview, so anything that moves or turns
    // the figure between two of them counts as a difference.
    auto look = [this] {
        Draw();
        return Tests::ReadPixels(screen, At(L"ShopWeaponNArmor/Preview").GetArea());
    };
    auto choose = [&](const wchar_t* tab, int row) {
        Click(At(L"ShopWeaponNArmor/Tabs").At(tab));
        Click(At(Format(L"ShopWeaponNArmor/Goods/Rows/Row%d", row)));
        return look();
    };
    Save(L"shop-mirror");
    auto turn = [&](const wchar_t* button, int times) {
        View arrow = At(L"ShopWeaponNArmor").At(button);
        while (times--) Drag(arrow, arrow); // two frames each
        return look();
    };
    // Five steps left, ten right and five left again end where they began. Without the last five,
    // the pictures below would be taken from another angle than the one he started with.
    const auto left = turn(L"LeftRotButton", 5);
    EXPECT_FALSE(turn(L"RightRotButton", 10) == left);
    turn(L"LeftRotButton", 5);
    const auto own = look();
    EXPECT_TRUE(choose(L"Arms", 3) == own) << "a hammer is for others";
    const auto armed = choose(L"Arms", 2);
    EXPECT_FALSE(armed == own);
    // Compared with the look just before it, so that the hat and not the sword makes the
    // difference.
    const auto hatted = choose(L"Head", 1);
    EXPECT_FALSE(hatted == armed) << "the costume over it is put off";
    Save(L"shop-mirror-tried");
    Click(At(L"ShopWeaponNArmor/ReroadButton"));
    EXPECT_TRUE(look() == own);
    Drag(Bag(0), Worn(L"ArmsSlot"));
    EXPECT_FALSE(look() == own) << "he has taken up another sword";
}

TEST_F(CommerceTest, KeepsThingsInTheBank) {
    // In the sword's last number the 5 at bit 25 is read as +5 and the 2 at bit 22 as Gleaming,
    // which gives the long name checked below.
    hero.Bank.slots = {Goods(L"LanternHelm", {0, 0}), Goods(L"HealingPotion", {0, 1}, 95),
        Goods(L"LanternSword", {0, 4}, 1, 5 << 25 | 2 << 22)};
    Begin({Goods(L"HealingPotion", {1, 0}, 10), Goods(L"HarbourHat", {0, 4})});
    At(L"MirvoInventory").SetPosition(300, 100);
    Visit(Constants::Bank);
    // The bags leave the place they were given and stand two pixels to the right of the bank.
    // Further down the bank is moved to the right, and they have to go to its left.
    EXPECT_EQ(At(L"MirvoInventory").GetArea().left, At(L"ShopBank").GetArea().right + 2);
    EXPECT_TRUE(state->player.shopping);
    EXPECT_EQ(At(L"MirvoInventory").GetProperty(L"CloseButtonEnabled"), L"false") << "the bags go with the bank";
    auto stored = [&](int place) { return At(Format(L"ShopBank/Goods/Rows/Row%d", place + 1)); };
    // A stack holds 99. Of the 10 potions 4 join the 95 in the bank and 6 stay behind. Then 9 of
    // the 99 go to place 19, and the remaining 90 make 96 with the 6 in the bag.
    Put(Bag(0), stored(1), 10);
    EXPECT_EQ(In({1, 0}), "HealingPotion x6 0");
    Put(stored(1), stored(19), 9);
    EXPECT_EQ(Describe(state->bank.At({0, 19})), "HealingPotion x9 0");
    Put(stored(1), Bag(0), 90);
    EXPECT_EQ(In({1, 0}), "HealingPotion x96 0");
    EXPECT_TRUE(FindText(Bag(0), L"96"));
    EXPECT_FALSE(FindText(Worn(L"HeadSlot"), L"1")) << "a single piece has no number";
    Drag(stored(0), Worn(L"HeadSlot"));
    ExpectBox(L"Stage_Ask_EquipBelongItem");
    // The helm and the hat he wore have changed places, straight between the bank and his head.
    EXPECT_EQ(Describe(state->bank.At({0, 0})), "HarbourHat x1 0");
    EXPECT_TRUE(state->inventory.IsAvailable({0, 4}));
    RightClick(Bag(0));
    EXPECT_EQ(GetBoxText(), L"") << "bankers buy nothing";
    EXPECT_EQ(std::ranges::count(sounds, L"EquipClothes"), 1);
    Save(L"bank");
    ExpectShown(At(L"ShopBank"), "bank");
    View name = stored(4).At(L"Name");
    EXPECT_EQ(name.GetText(), L"Gleaming Lantern Sword (unappraised) +5");
    EXPECT_LE(name.GetTextHeight(), name.GetSize().y);
    state->bank.DropBankItem({0, 19});
    EXPECT_TRUE(Comes([&] { return !state->bank.At({0, 19}); }));
    Press(Event::Escape);
    EXPECT_FALSE(state->doing.shopping || state->player.shopping);
    At(L"ShopBank").PlaceOnScreen({500, 100});
    Visit(Constants::Bank);
    EXPECT_EQ(At(L"MirvoInventory").GetArea().right, At(L"ShopBank").GetArea().left - 2) << "no room to the right";
}

TEST_F(CommerceTest, TradesWhatBothAgreedToLast) {
    Begin({Goods(L"HealingPotion", {1, 0}, 10), Goods(L"LanternHelm", {1, 1}, 1, 1ll << 49),
        Goods(L"IronSword", {1, 2})});
    Practice::Player& other = Meet({Goods(L"BrassRing", {1, 0}), Goods(L"OakShield", {1, 1})});
    // The newcomer's requests go directly to the server, so the trade is open and his ring laid
    // out before the hero does anything.
    other.Request(ToServer::RequestTrade{Me().serial});
    other.Request(ToServer::AddTradeItem{{1, 0}});
    Run();
    Drag(Bag(0), At(L"Trade/MyTradeWindow/Slots/Slot7"));
    Drag(Bag(1), At(L"Trade/MyTradeWindow/Slots/Slot7"));
    ExpectBox(L"Trade_AddItem_BelongItem");
    // The sword isn't part of the offer, yet while the trade lasts it can neither change its place
    // nor be thrown away.
    Drag(Bag(2), Bag(5));
    ExpectBox(L"Stage_Trade_Error_InvenMoveItem");
    Drag(Middle(Bag(2)), {500, 550});
    ExpectBox(L"Stage_Error_TradeItem_DropItem");
    Click(At(L"Trade/MyTradeWindow/MoneySettingButton"));
    Save(L"trade-money");
    // 12 gold and 50 silver are 125,000 copper, which leaves him 375,000 of his 500,000 at the
    // end.
    Type(L"12");
    Press(Event::Tab);
    Type(L"50");
    Press(Event::Enter);
    Press(Event::F1);
    EXPECT_FALSE(At(L"Trade/OKButton").IsEnabled());

    Run(1);
    other.Request(ToServer::AddTradeItem{{1, 1}});
    other.Request(ToServer::ReadyToTrade{});
    // The other has just added the shield, and both declare themselves ready before the hero's
    // window has shown it. The server must not close the trade on that; the shield staying with
    // its owner proves it.
    Me().Request(ToServer::ReadyToTrade{}); // was on its way
    EXPECT_EQ(other.character.Items.Count(StringUtil::Hash(L"OakShield")), 1u) << "he hasn't seen what he gets";
    Me().Give(StringUtil::Hash(L"HealingPotion"), 2); // onto the offered stack
    Run();
    EXPECT_FALSE(At(L"Trade/OKButton").IsEnabled()) << "right after the other's change";
    // OK is disabled for a while after a change to the offers, so the test waits before the two
    // agree.
    Run(1);
    other.Request(ToServer::ReadyToTrade{});
    Save(L"trade");
    ExpectShown(At(L"Trade"), "trade");
    Click(At(L"Trade/OKButton"));
    EXPECT_FALSE(At(L"Trade").IsVisible());
    // The offer stays at the 10 potions laid out, so the 2 that joined the stack later remain his.
    EXPECT_EQ(In({1, 0}), "HealingPotion x2 0");
    EXPECT_EQ(In({1, 3}), "BrassRing x1 0");
    EXPECT_EQ(hero.Money, 375'000u);
    EXPECT_EQ(GetBoxText(), L"You traded with Fenn.\nYou got: Brass Ring (unappraised), Oak Shield (unappraised)\n"
                            L"You gave: Healing Potion ×10, 12 gold 50 silver");
    EXPECT_EQ(other.character.Items.Count(StringUtil::Hash(L"HealingPotion")), 10u);
    Save(L"trade-done");

    other.Request(ToServer::RequestTrade{Me().serial});
    Run(1);
    EXPECT_TRUE(At(L"Trade").IsVisible());
    // The new trade must not inherit the consent given to the last one.
    EXPECT_FALSE(state->trade.own.ready || state->trade.other.ready);
}

TEST_F(CommerceTest, ResidentsTradeOrRefuse) {
    Begin({});
    state->trade.RequestTrade(Me().stage.FindPlayer(L"Nils")->serial);
    ASSERT_TRUE(Comes([&] { return !GetBoxText().empty(); }));
    ExpectBox(L"Stage_Trade_Failed");
    Say(L".ask trade");
    // Gives the resident time to lay out his offer and outlasts the pause in which OK is disabled.
    Run(1.5f);
    Click(At(L"Trade/OKButton"));
    ASSERT_TRUE(Comes([&] { return !state->doing.trading; }));
    Run();
    EXPECT_EQ(In({1, 0}), "HealingPotion x1 0");
    EXPECT_EQ(hero.Money, 500'100u);

    Press(Event::F1); // he has read what he got
    Say(L".ask trade");
    Run(1.5f);
    Click(At(L"Trade/CancelButton"));
    ASSERT_TRUE(Comes([&] { return !state->doing.trading; }));
    EXPECT_FALSE(At(L"Trade").IsVisible());
    EXPECT_EQ(hero.Money, 500'100u);
}

TEST_F(CommerceTest, KeepsAStoreUntilItIsSoldOut) {
    Begin({Goods(L"StallPermit", {1, 0}), Goods(L"IronSword", {1, 1}), Goods(L"BrassRing", {1, 2}),
        Goods(L"OakShield", {1, 3}), Goods(L"FoxHood", {1, 4})});
    auto shelf = [&](int slot) { return At(Format(L"PlayerStore/SellItemSlotBack/Slots/Slot%d", slot + 1)); };
    RightClick(Bag(0));
    EXPECT_EQ(sounds.back(), L"PlayerStoreOpen");
    Click(At(L"PlayerStore/Below/BuyButton"));
    ExpectBox(L"Store_CreateStore_Error_HaveNotSellItem");
    // Refused before a price is asked, so no money dialog may be open.
    Drag(Bag(4), shelf(2));
    ExpectBox(L"Store_AddSellItem_Error_ImpossibleTradeItem");
    EXPECT_FALSE(FindShown(L"MirvoMoneyDlg"));
    Drag(Middle(Bag(3)), {500, 650});
    EXPECT_EQ(GetBoxText(), L"") << "he lays out his goods, and throws nothing away";
    // The next drag comes without an amount having been named, so the shield isn't put up and its
    // place in the bag stays usable.
    Drag(Bag(3), shelf(2)); // is given no price
    Drag(Bag(1), shelf(0));
    NameAmount(1, 0);
    EXPECT_TRUE(state->inventory.IsAvailable({1, 3}));
    Drag(Bag(2), shelf(5));
    NameAmount(0, 8);
    Click(shelf(0));
    Save(L"store");
    ExpectShown(At(L"PlayerStore"), "store");
    EXPECT_EQ(At(L"PlayerStore/Below/MoneyBack").GetProperty(L"TooltipText"),
        ClientLogic::Item::GetLabel(L"PlayerStore_SlotCount_10DOWN_Seller_MoneyToolTip"));
    const float end = shelf(state->store.GetTerms().SlotCount - 1).GetArea().bottom;
    // Allows a gap of 0 to 30 pixels between the last row of slots and the panel below it.
    EXPECT_NEAR(At(L"PlayerStore/Below").GetArea().top, end + 15, 15) << "below the last row";
    // The market keeps 5 in 100. The chosen sword costs 1 gold, which is 10,000 copper, and brings
    // 9500, or 95 silver.
    EXPECT_TRUE(FindText(At(L"PlayerStore/Below/MoneyBack/SalePrice"), L"95")) << "silver, after the market's share";
    EXPECT_TRUE(
        At(L"PlayerStore/Below/MoneyBack/SaleAmountText").GetText().starts_with(LabelText(L"Store_TexCutPrice_Label")));
    Click(At(L"PlayerStore/Below/BuyButton"));
    ASSERT_TRUE(state->doing.selling);
    EXPECT_FALSE(At(L"MirvoInventory").IsVisible());
    ExpectShown(At(L"PlayerStore"), "store-open");
    // He gave the store no name, so the sign carries one made from his own.
    EXPECT_EQ(state->store.GetSigns().at(Me().serial).title, L"[Aldric] Store");
    auto does = [&](const wchar_t* action) {
        return gui->scene.FindObject(Me().serial)->action == StringUtil::Hash(action);
    };
    // The key for a blow does nothing while the store is open, neither when he sits nor, below,
    // when he stands.
    Tap(L"A");
    EXPECT_TRUE(does(L"Campfire"));
    Me().Act(L"Stand"); // the end of a blow in which he opened
    Run();
    Tap(L"A");
    EXPECT_TRUE(does(L"Stand"));

    Meet({}).Request(ToServer::PlayerStore::Buy{Me().serial, {StringUtil::Hash(L"BrassRing"), 1, 0, 800}});
    ASSERT_TRUE(Comes([&] { return !GetBoxText().empty(); })); // Bram takes the sword
    // The ring at 8 silver brings 760 of 800 copper, the sword 9500 of 10,000.
    EXPECT_EQ(hero.Money, 500'000u + 760 + 9500);
    EXPECT_EQ(lines,
        (std::vector<std::wstring>{L"Fenn bought Brass Ring (unappraised) from your store. You got 7 silver 60 copper.",
            L"Bram bought Iron Sword (unappraised) from your store. You got 95 silver."}));
    Run(16); // he is away
    EXPECT_FALSE(At(L"PlayerStore").IsVisible() || state->doing.selling);
    EXPECT_TRUE(state->inventory.IsAvailable({1, 0}));
    const float x = Me().position.x;
    Key(L"R pressed");
    Run(0.5f);
    Key(L"R released");
    EXPECT_GT(Me().position.x, x + 5) << "he may go again";
    EXPECT_FALSE(does(L"Campfire"));
}

TEST_F(CommerceTest, AsksThePriceOfEachItemThatWasDroppedWhileTheServerWasToAnswer) {
    Begin({Goods(L"StallPermit", {1, 0}), Goods(L"IronSword", {1, 1}), Goods(L"BrassRing", {1, 2})});
    RightClick(Bag(0));
    // Both items are dropped while the link waits, so neither may ask for its price yet. After
    // Answered the dialogs come one after the other, and the Run in each round lets the next one
    // open.
    state->link.Request(ToServer::PlayerStore::List{}); // nobody answers it
    for (int place : {1, 2}) Drag(Bag(place), At(Format(L"PlayerStore/SellItemSlotBack/Slots/Slot%d", place)));
    EXPECT_FALSE(FindShown(L"MirvoMoneyDlg"));
    state->link.Answered();
    for (int price : {3, 4}) {
        Run();
        NameAmount(price, 0);
    }
    // Bound once and read again after the deletion, so it has to show the store's present goods.
    const auto& goods = state->store.GetGoods();
    EXPECT_EQ(Describe(goods[0].stack), "IronSword x1 0");
    EXPECT_EQ(Describe(goods[1].stack), "BrassRing x1 0");
    // 3 gold and 4 gold are 30,000 + 40,000 copper.
    EXPECT_EQ(goods[0].price + goods[1].price, 70000u);
    Click(At(L"PlayerStore/SellItemSlotBack/Slots/Slot1"));
    Click(At(L"PlayerStore/Below/ItemDeleteButton"));
    EXPECT_TRUE(!goods[0].stack && goods[1].stack && state->inventory.IsAvailable({1, 1}));
    At(L"PlayerStore/ShopNameEdit").SetText(L"Odds and ends ");
    Click(At(L"PlayerStore/Below/BuyButton"));
    EXPECT_EQ(state->store.GetSigns().at(Me().serial).title, L"Odds and ends");
}

TEST_F(CommerceTest, AStoreNeedsRoomAndAKeeperWhoStays) {
    Begin({Goods(L"MarketPermit", {1, 0}), Goods(L"IronSword", {1, 1})});
    RightClick(Bag(0));
    At(L"PlayerStore/ShopNameEdit").SetText(L"Swords");
    // Walking off while the store is being set up ends it with a box.
    Key(L"R pressed");
    ASSERT_TRUE(Comes([&] { return !GetBoxText().empty(); }));
    Key(L"R released");
    ExpectBox(L"Store_CreateStore_Failed");

    // Puts him 30 units from Bram, who keeps a store himself. Report and the second that follows
    // bring the new position to the client.
    Me().position = Me().stage.FindPlayer(L"Bram")->position + Math::Vector3{30, 0, 0};
    Me().Report();
    Run(1);
    RightClick(Bag(0));
    EXPECT_EQ(At(L"PlayerStore/ShopNameEdit").GetText(), L"") << "another store";
    Drag(Bag(1), At(L"PlayerStore/SellItemSlotBack/Slots/Slot12"));
    NameAmount(0, 0);
    Click(At(L"PlayerStore/Below/BuyButton"));
    // Two boxes come in turn: first the warning about the item priced at nothing, then the refusal
    // because of the neighbour.
    ExpectBox(L"Store_CreaetStore_Warning_HaveNonSettingSellPriceItem");
    ExpectBox(L"Store_OpenStore_Error_NearToStore");
}

TEST_F(CommerceTest, BuysFromAnothersStore) {
    Begin({});
    Practice::Player& bram = *Me().stage.FindPlayer(L"Bram");
    state->store.ListPlayerStore(bram.serial);
    Run();
    EXPECT_EQ(gui->scene.FindObject(bram.serial)->action, StringUtil::Hash(L"Campfire")) << "he sits";
    Click(At(L"PlayerStore/SellItemSlotBack/Slots/Slot2"));
    Save(L"store-visit");
    ExpectShown(At(L"PlayerStore"), "store-visit");
    Click(At(L"PlayerStore/Below/BuyButton"));
    EXPECT_EQ(GetBoxText(), L"Buy Magic Potion ×10 for 2 silver?");
    Press(Event::F1);
    EXPECT_EQ(In({1, 0}), "MagicPotion x10 0");
    // The sold potions leave no gap: the grit has moved up to index 1. As the second slot is still
    // chosen, the next press of the button asks about the grit, and F2 declines.
    EXPECT_EQ(Describe(state->store.GetGoods()[1].stack), "RosyMeltGrit x5 0");
    Click(At(L"PlayerStore/Below/BuyButton"));
    EXPECT_TRUE(GetBoxText().starts_with(L"Buy Rosy Melt Grit ×5")) << "its place is still chosen";
    Press(Event::F2);

    bram.Request(ToServer::PlayerStore::Close{});
    Run();
    ExpectBox(L"Store_BuyItem_Error_ClosePlayerStore");
    EXPECT_EQ(gui->scene.FindObject(bram.serial)->action, StringUtil::Hash(L"Stand")) << "he sits no more";
    EXPECT_FALSE(At(L"PlayerStore").IsVisible());
}

}
