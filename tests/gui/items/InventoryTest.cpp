/*
 * Drives the item windows with mouse and keyboard and checks what the bags, boxes, chat lines and
 * sounds then say. A test lists its goods in Begin, drags, clicks or types, and compares the text
 * of a place with the expected one. The steps of a test build on each other: what one drag leaves
 * behind is what the next one moves, so their order can't be changed freely.
 */
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/slots/CMoneyDlg.h"
#include "tests/gui/items/ItemWindowsTest.h"
#include "tests/support/Shown.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using InventoryTest = ItemWindowsTest;

// Looks at the direct children alone; a hidden picture, or one that lies deeper, does not count as
// a shadow.
static bool IsShaded(View slot) {
    for (size_t i = 0; i < slot.Get()->getChildCount(); ++i)
        if (CEGUI::Window* layer = slot.Get()->getChildAtIdx(i);
            layer->isVisible() && layer->getType() == "Image/Picture")
            return true;
    return false;
}

TEST_F(InventoryTest, OneBoxAtATimeAsksForANumber) {
    Begin({});
    bool cancelled = false;
    CMoneyDlg first, second;
    first.Ask(
        100, [](uint32_t) {}, [&] { cancelled = true; });
    // Asking in the second box must call the cancel function of the first and hide it.
    second.Ask(100, [](uint32_t) {});
    EXPECT_TRUE(cancelled && !first.IsVisible() && second.IsVisible());

    uint32_t paid = 0;
    // A silver is 100 copper. Of a limit of 150, 2 silver would be 200 and 1 silver with 51 copper
    // 151, both too much. The 50 copper just fit, but the attempt at 51 leaves the silver alone,
    // so Enter pays 100.
    second.Ask(150, [&](uint32_t money) { paid = money; });
    second.At(L"/Back/SilverSpin").SetValue(2); // more than there is
    second.At(L"/Back/SilverSpin").SetValue(1);
    second.At(L"/Back/CooperSpin").SetValue(50);
    second.At(L"/Back/CooperSpin").SetValue(51);
    Press(Event::Enter);
    EXPECT_EQ(paid, 100u);
    // The cancel button calls the cancel function, the close button merely hides the box. The
    // first box asks before the check, so a function that the closed box had kept would be called
    // by then and be noticed.
    for (auto [button, cancels] : {std::pair(L"/CancelButton", true), {L"/__auto_closebutton__", false}}) {
        cancelled = false;
        second.Ask(
            100, [](uint32_t) {}, [&] { cancelled = true; });
        Click(second.At(button));
        EXPECT_FALSE(second.IsVisible());
        first.Ask(100, [](uint32_t) {});
        EXPECT_EQ(cancelled, cancels);
    }
}

TEST_F(InventoryTest, MovesSplitsAndJoinsByDragAndByClick) {
    Begin({Goods(L"LanternSword", {0, 5}), Goods(L"HealingPotion", {1, 0}, 10), Goods(L"HealingPotion", {1, 1}, 97),
        Goods(L"SteelSword", {1, 2}), Goods(L"YewStaff", {1, 3}), Goods(L"TideChest", {1, 4}),
        Goods(L"BrassRing", {0, 7}), Goods(L"YewBow", {0, 6})});
    Hover(Worn(L"SupportSlot"));
    Save(L"inventory-worn-in-vain");
    Hover(Bag(2));
    Save(L"inventory");
    ExpectShown(At(L"MirvoInventory"), "inventory");
    const View name = FindText(GetScreen(), L"Steel Sword (unappraised)");
    ASSERT_TRUE(name);
    ExpectShown(name.Get()->getParent(), "inventory-tooltip");

    Drag(Bag(2), Bag(3));
    EXPECT_EQ(In({1, 2}), "YewStaff x1 0");
    for (int place : {0, 2}) { // there and back: a part can't be swapped
        Drag(Bag(place), Bag(2 - place));
        EXPECT_FALSE(FindShown(L"MirvoQuantityDlg"));
    }
    EXPECT_EQ(In({1, 0}), "HealingPotion x10 0");
    // A click takes up the stack and a second one on an empty place asks how many. Cancelling must
    // leave both places as they were, so the stack can be taken up again below.
    Click(Bag(0));
    Click(Bag(7));
    Click(FindShown(L"MirvoQuantityDlg").At(L"CancelButton"));
    EXPECT_FALSE(FindShown(L"MirvoQuantityDlg") || state->inventory.At({1, 7}));
    Click(Bag(0));
    Click(At(L"MirvoInventory/Bags/BagBar/Bagbutton02"));
    Click(Bag(7));
    ReleaseKeyboard(); // as a line of the chat does when it is sent
    // This Enter must not answer the box, which has lost the keyboard. The 3 typed afterwards
    // still reaches it and the second Enter confirms it: 3 of the 10 potions go to bag 2 and 7
    // stay.
    Press(Event::Enter);
    Type(L"3");
    Press(Event::Enter);
    EXPECT_EQ(In({2, 7}), "HealingPotion x3 0");

    Click(At(L"MirvoInventory/Bags/BagBar/Bagbutton01"));
    Key(L"LShift Pressed");
    // The 97 potions have room for 2 more up to 99, so of the 7 that are left in place 0 only 2 go
    // over and 5 stay.
    Drag(Bag(0), Bag(1));
    EXPECT_EQ(In({1, 0}), "HealingPotion x5 0");
    EXPECT_EQ(In({1, 1}), "HealingPotion x99 0");

    Click(Bag(0));
    // While something is carried, Escape puts it down and leaves the window open; with an empty
    // cursor, further below, the same key closes the window.
    Press(Event::Escape);
    EXPECT_FALSE(Cursor::Get());
    EXPECT_TRUE(At(L"MirvoInventory").IsVisible());
    Click(Bag(0));
    Hover(Bag(3));
    EXPECT_TRUE(FindText(GetScreen(), L"Steel Sword (unappraised)"));
    screen.MoveMouse(300, 400);
    Run();
    const CEGUI::Window& all = *GetScreen().Get();
    // The carried picture is found as the last child of the screen, so a window added after it
    // would break this check.
    const View carried = all.getChildAtIdx(all.getChildCount() - 1);
    EXPECT_EQ(carried.GetProperty(L"Image"), L"Mirvo/item-potion-hp");
    EXPECT_EQ(Middle(carried), (Math::Vector2{300, 400})) << "it follows the mouse";
    Key(L"Inventory");
    EXPECT_FALSE(Cursor::Get()) << "what is carried stays in the bag";
    Key(L"Inventory");
    Press(Event::Escape);
    EXPECT_FALSE(At(L"MirvoInventory").IsVisible());
    // The bags were opened twice, at the start and by the second press of the key. The last sound
    // belongs to the closing by Escape.
    EXPECT_EQ(std::ranges::count(sounds, L"CameraZoomIn"), 2);
    EXPECT_EQ(sounds.back(), L"CameraZoomOut");
}

TEST_F(InventoryTest, AsksBeforeAPieceIsBoundWhicheverWayItIsPutOn) {
    Begin({Goods(L"HarbourHat", {0, 4}), Goods(L"LanternHelm", {1, 0}), Goods(L"YewStaff", {1, 1}),
        Goods(L"BrassRing", {1, 2}), Goods(L"BrassRing", {1, 3})});
    RightClick(Bag(0));
    // F2 declines, so the helm stays in the bag for the next two attempts.
    Press(Event::F2);
    Drag(Bag(0), Worn(L"FootSlot"));
    EXPECT_EQ(In({0, 4}), "HarbourHat x1 0");

    // Dragging the worn hat onto the helm would swap the two and so put the helm on, which is why
    // the question must come here as well. Once worn, the helm has bit 49 in its instance,
    // 2000000000000 in hexadecimal.
    Drag(Worn(L"HeadSlot"), Bag(0));
    ExpectBox(L"Stage_Ask_EquipBelongItem");
    EXPECT_EQ(In({0, 4}), "LanternHelm x1 2000000000000");
    EXPECT_EQ(In({1, 0}), "HarbourHat x1 0");
    EXPECT_EQ(lines, std::vector{SystemChatText(L"Equip_Error_OtherPlace")}); // of the foot

    Drag(Worn(L"HeadSlot"), Bag(5)); // in silence
    for (int place : {1, 2, 3}) RightClick(Bag(place));
    EXPECT_EQ(In({1, 1}), "YewStaff x1 0");
    EXPECT_EQ(In({0, 8}), "BrassRing x1 0");
    // Putting on is heard, taking off is not: once for the helm, twice for the rings, and not at
    // all for the staff, which stays in the bag.
    for (auto [sound, times] : {std::pair(L"EquipClothes", 1), {L"EquipJewellery", 2}, {L"EquipWeapon", 0}})
        EXPECT_EQ(std::ranges::count(sounds, sound), times);
}

TEST_F(InventoryTest, TheViewComesNearerWhileHeLooksAtHisBagsAndMakesRoomForATrade) {
    Begin({Goods(L"LanternHelm", {1, 0})});
    // Measures how near the camera is by the distance on the screen between the feet and the head.
    // The 1.5 seconds let the camera come to rest first.
    auto getHeight = [this] {
        Run(1.5f);
        const uint32_t me = Me().serial;
        return gui->ToScreen(me, L"root").y - gui->ToScreen(me, L"Head").y;
    };
    const float near = getHeight();
    Key(L"Inventory");
    const float usual = getHeight();
    EXPECT_GT(near, usual * 1.05f);

    const float x = gui->ToScreen(Me().serial, L"Head").x;
    Key(L"Inventory");
    RightClick(Bag(0));
    EXPECT_EQ(GetBoxText(), Message(L"Stage_Ask_EquipBelongItem"));
    // The trade must close the open question, and it moves the view sideways by more than 10
    // pixels. After it is cancelled, height and position return to what they were with the bags
    // closed.
    Say(L".ask trade");
    Run(1.5f);
    EXPECT_EQ(GetBoxText(), L"") << "another business";
    EXPECT_GT(std::abs(gui->ToScreen(Me().serial, L"Head").x - x), 10);
    Click(At(L"Trade/CancelButton"));
    EXPECT_NEAR(getHeight(), usual, 1);
    EXPECT_NEAR(gui->ToScreen(Me().serial, L"Head").x, x, 5);
}

TEST_F(InventoryTest, ThrowsAwayOnlyWhatWasAskedAbout) {
    hero.Quests = {{StringUtil::Hash(L"LetterForPenny")}};
    Begin({Goods(L"HealingPotion", {1, 0}, 2), Goods(L"FoxHood", {1, 1}), Goods(L"IronSword", {1, 2}),
        Goods(L"SoakedLetter", {1, 3})});
    const Math::Vector2 ground{300, 400};
    Put(Bag(0), ground, 1);
    Press(Event::F1);
    EXPECT_EQ(In({1, 0}), "HealingPotion x1 0");

    Drag(Middle(Bag(2)), ground);
    // Another sword takes the place while the box still asks about the first one. The answer must
    // not fall on the newcomer.
    Me().Give(Goods(L"LanternSword", {1, 2}));
    Run();
    Press(Event::F1);
    EXPECT_EQ(In({1, 2}), "LanternSword x1 0");

    Drag(Middle(Bag(3)), ground);
    EXPECT_EQ(GetBoxText(), L"You need this for \"A Letter for Penny\". Throw it away anyway?");
    EXPECT_TRUE(Comes([&] { return GetBoxText().empty(); }, 16)) << "who says nothing keeps it";
    EXPECT_EQ(In({1, 3}), "SoakedLetter x1 0");

    // F1 leads to a second question that wants a word. With "yes" the hood stays, with "discard"
    // it goes.
    for (auto [word, left] : {std::pair{L"yes", "FoxHood x1 0"}, {L"discard", "nothing"}}) {
        Drag(Middle(Bag(1)), ground);
        EXPECT_EQ(GetBoxText(), L"Fox Hood is a cash item. Throw it away anyway?");
        Press(Event::F1);
        Type(word);
        Press(Event::F1);
        EXPECT_EQ(In({1, 1}), left);
    }
}

TEST_F(InventoryTest, DrinksTheLastPotionAndOpensABox) {
    Begin({Goods(L"HealingPotion", {1, 0}), Goods(L"GreatHealingPotion", {1, 1}, 2), Goods(L"TideChest", {1, 2})});
    Hover(Bag(1));
    Say(L".give GreatHealingPotion 1");
    EXPECT_TRUE(FindText(GetScreen(), L"Quantity: 3")) << "the tooltip keeps up";
    lines.clear();
    RightClick(Bag(0));
    RightClick(Bag(1)); // they cool down together
    EXPECT_TRUE(IsShaded(Bag(1))) << "a shadow tells so";
    EXPECT_EQ(In({1, 0}), "nothing");
    EXPECT_EQ(In({1, 1}), "GreatHealingPotion x3 0");

    // Long enough for the cool-down to end, so that the shadow is gone before the box is opened.
    Run(8);
    EXPECT_FALSE(IsShaded(Bag(1)));
    RightClick(Bag(2));
    Run(1);
    Save(L"inventory-opening");
    EXPECT_TRUE(At(L"TreasureBoxOpenProgressBar").IsVisible());
    View gauge = At(L"TreasureBoxOpenProgressBar/GaugeBack/Gauge");
    // A box takes about 3 seconds to open, so a good second after the click the gauge must stand
    // between 0.3 and 0.5.
    EXPECT_NEAR(StringUtil::ToFloat(gauge.GetProperty(L"CurrentProgress")), 0.4f, 0.1f);
    // Dragging the box meanwhile must not disturb its opening: what was in it is found in place 2,
    // where the box lay.
    Drag(Bag(2), Bag(5));
    ASSERT_TRUE(Comes([&] { return At(L"MirvoBoxgetMessagePopup").IsVisible(); }));
    Save(L"inventory-opened");
    EXPECT_FALSE(At(L"TreasureBoxOpenProgressBar").IsVisible());
    EXPECT_NE(In({1, 2}), "TideChest x1 0");
    EXPECT_EQ(At(L"MirvoBoxgetMessagePopup/TopText").GetText(),
        ClientLogic::Item::GetItemDisplayName(*state->inventory.At({1, 2}).info));
    EXPECT_EQ(lines.size(), 2u) << Tests::Join(lines);
    EXPECT_TRUE(Comes([&] { return !At(L"MirvoBoxgetMessagePopup").IsVisible(); }, 5));
    // Raises the news again without another box. A single Escape must then close both the news and
    // the bags.
    state->inventory.boxNews(state->inventory.At({1, 2}));
    Press(Event::Escape);
    EXPECT_FALSE(At(L"MirvoBoxgetMessagePopup").IsVisible() || At(L"MirvoInventory").IsVisible()) << "it is only news";
}

}
