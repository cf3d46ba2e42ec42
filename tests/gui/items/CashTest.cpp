/*
 * Plays the cash item windows as a user would, with clicks, drags and keys, against a practice
 * server whose state the tests read and change directly. Begin starts the game with the given
 * things in the bags, and Run lets frames pass so that answers reach the windows. The steps of a
 * test build on one another: goods go from the purchases to the bags and on to the storage, and
 * some are used up.
 */
#include "base/cryption/Encrypt.h"
#include "displaydata/DisplayDatabase.h"
#include "net/protocol/stage/CashItems.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Party.h"
#include "net/protocol/stage/PlayerStore.h"
#include "net/protocol/stage/Trade.h"
#include "runtime/config/Config.h"
#include "tests/gui/items/ItemWindowsTest.h"
#include "tests/support/Shown.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using CashTest = ItemWindowsTest;

// Follows bought goods into the bags, into the storage and out again. A position is a pair of bag
// and place: bag 0 is what he wears, and Bag(2) is the same place as {1, 2}.
TEST_F(CashTest, CollectsPurchasesAndLeavesThemInTheStorage) {
    Begin({Goods(L"IronSword", {1, 0}), Goods(L"HarbourHat", {0, 4})});
    Click(At(L"MirvoInventory/CashInventoryButton"));
    Run();
    EXPECT_EQ(At(L"CashInventory/Tabs/BuyItem").GetText(), L"Bought (6)");
    EXPECT_EQ(At(L"CashInventory/Tabs/PresentItem").GetText(), L"Gifts (1)");
    View second = At(L"CashInventory/Goods/Rows/Row2");
    // The unanswered request keeps the link waiting, so the click on the tab falls into the wait
    // and has to take effect once Answered ends it. The single gift leaves Row2 hidden; five of
    // the six purchases fill the first page.
    for (auto [tab, rows] : {std::pair{L"PresentItem", 1}, {L"BuyItem", 5}}) {
        state->link.Request(ToServer::PlayerStore::List{}); // nobody answers it
        Click(At(L"CashInventory/Tabs").At(tab));
        state->link.Answered();
        Run();
        EXPECT_EQ(second.IsVisible(), rows > 1) << StringUtil::ToNarrow(tab);
    }
    Click(At(L"CashInventory/Goods/Rows/Row3"));
    Click(At(L"MirvoInventory/CashItemStorageButton"));
    Save(L"cash");
    ExpectShown(At(L"CashInventory"), "cash");
    state->doing.selling = true;
    Click(At(L"CashInventory/MoveItem"));
    ExpectBox(L"CashBag_MoveItem_Failed");
    state->doing.selling = false;

    // The only entry of the last page.
    Click(At(L"CashInventory/Pager/Pager/RightArrowButton"));
    // Six purchases at five to a page leave one for the second.
    EXPECT_EQ(At(L"CashInventory/Pager/Pager/Page").GetText(), L"2 / 2");
    Click(At(L"CashInventory/Tabs/PresentItem"));
    // The first click closes the window and the second opens it again, which goes back to the
    // first page.
    for (int click = 0; click < 2; ++click) Click(At(L"MirvoInventory/CashInventoryButton"));
    Run();
    Click(At(L"CashInventory/Tabs/BuyItem"));
    EXPECT_EQ(At(L"CashInventory/Pager/Pager/Page").GetText(), L"1 / 2") << "it begins anew";
    Click(At(L"CashInventory/Pager/Pager/RightArrowButton"));
    // Two clicks on the row raise the question without MoveItem. The request for a trade arrives
    // while it is open and is turned down, and F1 then still answers the question.
    Click(At(L"CashInventory/Goods/Rows/Row1"));
    Click(At(L"CashInventory/Goods/Rows/Row1"));
    Tell(FromServer::RequestTrade{Me().stage.FindPlayer(L"Tova")->serial});
    EXPECT_FALSE(state->doing.trading) << "he is being asked";
    Run();
    ExpectBox(L"Stage_Trade_Failed");
    Press(Event::F1);
    Run();
    EXPECT_EQ(In({1, 1}), "ForgetfulTea x3 0");
    EXPECT_EQ(At(L"CashInventory/Pager/Pager/Page").GetText(), L"1 / 1");

    View place = At(L"CashItemStorage/Goods/Rows/Row3");
    Click(At(L"CashItemStorage/Pager/Pager/RightArrowButton"));
    Drag(Bag(0), place);
    ExpectBox(L"CashItemStorage_Fail_NotCashItem");
    Drag(Bag(2), place);
    EXPECT_EQ(In({1, 2}), "nothing");
    EXPECT_TRUE(Me().GetAccount().CashStorage.Holds(Goods(L"OblivionTea", {1, 2})));
    ExpectShown(At(L"CashItemStorage"), "cash-storage");
    // The refusals leave the tea where it is, so the next drag can start from the same row.
    // Between the storage and what he wears nothing passes directly, in either direction.
    Drag(place, Bag(0));
    ExpectBox(L"CashItemStorage_Fail_AlreadyExistItem");
    Drag(place, At(L"CashItemStorage/Goods/Rows/Row4"));
    ExpectBox(L"Stage_CashItemStorage_Failed_NotMoveFromCashItemStorageToCashItemStorage");
    Drag(place, Worn(L"HeadSlot"));
    ExpectBox(L"Stage_CashItemStorage_Failed_NotMoveFromCashItemStorage");
    Drag(Worn(L"HeadSlot"), At(L"CashItemStorage/Goods/Rows/Row4"));
    ExpectBox(L"Stage_CashItemStorage_Failed_NotMoveToCashItemStorage");
    Drag(place, Bag(9));
    EXPECT_EQ(In({1, 9}), "OblivionTea x1 0");
    EXPECT_EQ(place.At(L"Name").GetText(), L"");
    Drag(Bag(9), place);
    // Place 2 is the first free one in the bag, so it would show whether a right click takes the
    // tea out.
    RightClick(place);
    EXPECT_EQ(In({1, 2}), "nothing");
    // The drag is made while the link waits and has to be carried out after Answered, not lost.
    state->link.Request(ToServer::PlayerStore::List{}); // nobody answers it
    Drag(place, Bag(2));
    state->link.Answered();
    Run();
    EXPECT_EQ(In({1, 2}), "OblivionTea x1 0");

    using Answer = FromServer::CashItemMove;
    for (auto [outcome, refusal] :
        {std::pair(Answer::NotYours, L"ItemNoPermissions"), {Answer::Outcome(9), L"NoResponse"}}) {
        Tell(Answer{outcome});
        ExpectBox(refusal);
    }
    Tell(Answer{Answer::BagsFull});
    EXPECT_EQ(lines.back(), Message(L"InventoryFull"));
    for (bool shown : {false, true}) {
        for (const wchar_t* button : {L"CashInventoryButton", L"CashItemStorageButton"})
            Click(At(L"MirvoInventory").At(button));
        EXPECT_EQ(At(L"CashInventory").IsVisible(), shown);
        EXPECT_EQ(At(L"CashItemStorage").IsVisible(), shown);
    }
    Key(L"Inventory");
    EXPECT_FALSE(At(L"CashItemStorage").IsVisible()) << "without the bags there is nothing to put into it";
    Key(L"Inventory");
    Click(At(L"MirvoInventory/CashItemStorageButton"));
    Say(L".ask trade");
    EXPECT_FALSE(At(L"CashItemStorage").IsVisible());
    Click(At(L"Trade/CancelButton"));
    Key(L"Inventory");
    Click(At(L"MirvoInventory/CashItemStorageButton"));
    Visit(Constants::WeaponShop);
    EXPECT_FALSE(At(L"CashInventory").IsVisible() || At(L"CashItemStorage").IsVisible()) << "one business at a time";
}

TEST_F(CashTest, WhoHasBoughtNothingReadsSo) {
    Begin({});
    Me().GetAccount().Purchases.clear();
    Click(At(L"MirvoInventory/CashInventoryButton"));
    Run();
    EXPECT_TRUE(At(L"CashInventory/Goods/Empty").IsVisible());
    EXPECT_EQ(At(L"CashInventory/Pager/Pager/Page").GetText(), L"1 / 1");
}

TEST_F(CashTest, ASlowServerIsWaitedFor) {
    // The line stands between the client and the server's port, so it is set up before Begin; its
    // delay comes afterwards, so that entering isn't slowed.
    line.emplace(server.GetStagePort());
    Begin({});
    line->delay = [] { return 60; }; // a second each way
    Click(At(L"MirvoInventory/CashInventoryButton"));
    // The answer takes two seconds, one there and one back, so it arrives within these 2.5 seconds
    // and must not open the window.
    state->shop.visitChanged();
    Run(2.5f);
    EXPECT_FALSE(At(L"CashInventory").IsVisible()) << "he has gone on to something else";
    Click(At(L"MirvoInventory/CashInventoryButton"));
    EXPECT_EQ(GetBoxText(), L"") << "it may answer at once";
    Run(1);
    EXPECT_EQ(GetBoxText(), L"Fetching your cash items...");
    ASSERT_TRUE(Comes([&] { return At(L"CashInventory").IsVisible() && !state->link.IsWaiting(); }));
    Run();
    EXPECT_EQ(GetBoxText(), L"");
    Click(At(L"CashInventory/Goods/Rows/Row1"));
    Click(At(L"CashInventory/MoveItem"));
    EXPECT_NE(GetBoxText(), L"");
    state->shop.visitChanged();
    EXPECT_EQ(GetBoxText(), L"") << "its question goes with the window";
}

TEST_F(CashTest, APurchaseNeedsRoom) {
    std::vector<ItemSlot> full;
    // Fills both bags he has: place / BagSize is 0 or 1, and 1 is added because bag 0 is what he
    // wears, so place BagSize becomes {2, 0}. The counter is a uint8_t, so 2 * BagSize may be at
    // most 255 or the loop won't end.
    for (uint8_t place = 0; place < 2 * BagSize; ++place)
        full.push_back(Goods(L"BrassRing", {uint8_t(1 + place / BagSize), uint8_t(place % BagSize)}));
    Begin(full);
    Click(At(L"MirvoInventory/CashInventoryButton"));
    Run();
    Click(At(L"CashInventory/Goods/Rows/Row1"));
    Click(At(L"CashInventory/MoveItem"));
    ExpectBox(L"Stage_MoveCashItem_Failed_HaveNotInventorySlot");
}

TEST_F(CashTest, RentsABagWithTheItemThatWasClicked) {
    Begin({Goods(L"TravelBag", {1, 0}, 2), Goods(L"Strongbox", {1, 1})});
    int chosen = 0;
    auto choose = [&](int place, const wchar_t* bag) {
        RightClick(Bag(place));
        Click(FindShown(L"CashInventorySelect").At(bag));
        Save(L"cash-bags");
        if (!chosen++) ExpectShown(FindShown(L"CashInventorySelect"), "cash-bags");
        Press(Event::F1);
    };
    choose(0, L"Bags/Bag1");
    ExpectBox(L"CashBag_AddCashBag_Failed_NonLimitBag");
    RightClick(Bag(0));
    Click(FindShown(L"CashInventorySelect").At(L"Cancel"));
    EXPECT_FALSE(FindShown(L"CashInventorySelect"));
    RightClick(Bag(0));
    Press(Event::F1);
    ExpectBox(L"CashBag_AddCashBag_Failed_NonSelectBag");
    // The strongbox opens bags of the bank, where Bag1 is bag 1. For the travel bag the buttons
    // are one behind the inventory's numbers: Bag3 below opens bag 4.
    choose(1, L"Bags/Bag1");
    ExpectBox(L"CashBank_Ask_Use_AddCashBank");
    EXPECT_TRUE(state->bank.GetBags().IsOpen({1, 0}));
    choose(0, L"Bags/Bag3");
    ExpectBox(L"CashBag_Ask_Use_AddCashBag");
    EXPECT_TRUE(state->inventory.IsAvailable({4, 0}));
    constexpr uint32_t Hour = 3600, Day = 24 * Hour;
    DateTime past{{2001, 1, 1}, {}}, inAMonth = DateTime::Now(), today = inAMonth;
    // 30 days less an hour is shown as 30 days, so the days aren't cut off. The hours are: 3 *
    // 3600 - 600 seconds are 2 hours 50 minutes and are shown as 2 h.
    inAMonth.AddSeconds(30 * Day - Hour);
    today.AddSeconds(3 * Hour - 600);
    for (auto [end, term] :
        {std::pair(past, L"This bag has expired."), {inAMonth, L"Time left\n30 days"}, {today, L"Time left\n2 h"}}) {
        Tell(FromServer::ChangeBagState{false, {4, end}});
        Hover(At(L"MirvoInventory/Bags/BagBar/Bagbutton04"));
        EXPECT_TRUE(FindText(GetScreen(), term)) << StringUtil::ToUtf8(term);
        Hover(At(L"MirvoInventory/Bags/BagBar/Bagbutton01"));
        EXPECT_FALSE(FindText(GetScreen(), term)) << "the first bag is his for ever";
    }

    // The second travel bag is chosen, but before he confirms, another thing comes to lie in its
    // place. F1 must not use up the permit in its stead.
    choose(0, L"Bags/Bag4");
    Me().Give(Goods(L"HeroPermit", {1, 0}));
    Run();
    Press(Event::F1);
    EXPECT_EQ(In({1, 0}), "HeroPermit x1 0");
}

TEST_F(CashTest, CallsThePedlarOnlyWhereHeComes) {
    Begin({Goods(L"PedlarsBell", {1, 0}, 2), Goods(L"Megaphone", {1, 1}), Goods(L"HeroPermit", {1, 2})});
    RightClick(Bag(0));
    ExpectBox(L"UseItem_ThisPlace_Impossible");
    RightClick(Bag(1));
    Type(L" Ahoy ");
    std::wstring said;
    // Listens on the client's own parser. It is declared after the string its handler writes to,
    // so it is destroyed first.
    Kesk::Net::Bindings hearing(Vorxen::Net::ClientHolder::Instance().GetStageClient().GetParser());
    hearing.On<FromServer::Chat>([&](const auto& chat) {
        if (chat.chattype == Constants::GlobalShoutChat) said = chat.message;
    });
    Press(Event::F1);
    ExpectBox(L"Stage_UseItem_Megaphone");
    EXPECT_EQ(In({1, 1}), "nothing");
    EXPECT_EQ(said, L"Aldric : Ahoy");
    RightClick(Bag(2));
    ExpectBox(L"Stage_Ask_AddCharacterSlot");
    EXPECT_EQ(In({1, 2}), "nothing");

    Say(L".go NormalScenario 0");
    ASSERT_TRUE(Comes([&] { return gui && !state->place.IsSquare() && state->player.IsCreated(); }));
    Run(1);
    state->inventory.Use({1, 0});
    Press(Event::F1);
    EXPECT_TRUE(At(L"ShopWeaponNArmor").IsVisible());
    EXPECT_EQ(hero.Money, 499'950u);
}

TEST_F(CashTest, TheWebShopIsToldWhoComesButTheLogIsNot) {
    Begin({});
    auto& display = MirvoBase::DisplayDatabase::Instance();
    // Stands in for the browser. It writes to another name and then renames the file, so that the
    // test can't read half an address.
    Tests::WriteScript("browser", "printf %s \"$1\" > part && mv part address");
    Config::ConfigInstance().Set(L"web", L"browser", L"browser");
    Config::ConfigInstance().Set(L"web", L"queryKey", L"twelve marks");
    display.ServerTable[1].CashWebpageAddr = L"http://shop.example/";
    screen.session.account = "wren";
    screen.session.passwordDigest = "digest";
    screen.session.serverCode = 1;
    Tests::LogLines log;
    gui->ProcessCommand(L"WebItemShop");
    std::wstring address = StringUtil::FromUtf8(Tests::AwaitFile("address"));
    EXPECT_EQ(Cryption::Decrypt(address.substr(address.find(L'?') + 1), "twelve marks"),
        "accountname=wren&passwd=digest&servercode=1&charactername=Aldric&level=20&class=0");
    // The address carries the account and the digest of the password, so no line of the log may
    // contain it.
    EXPECT_EQ(log.Count(L"shop.example"), 0);
}

}
