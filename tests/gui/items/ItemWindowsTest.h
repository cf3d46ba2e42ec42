#pragma once

#include "gui/clientlogic/item/Shop.h"
#include "gui/enchantguimodule/AddEnchant.h"
#include "gui/slots/Cursor.h"
#include "gui/stageguimodule/cash/AddCash.h"
#include "gui/stageguimodule/commerce/AddCommerce.h"
#include "gui/stageguimodule/items/AddItems.h"
#include "tests/gui/items/Goods.h"
#include "tests/stage/StageTest.h"

#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A hero of level 20 with all windows for items. Each test ends with client and server in agreement.
class ItemWindowsTest : public Tests::StageTest {
protected:
    ItemWindowsTest() : StageTest({AddItems, AddCommerce, AddCash, AddEnchant}) {}

    // The hero has only these things, and the inventory is open.
    void Begin(std::vector<ItemSlot> items, const std::wstring& stage = L"square") {
        hero.Items.slots = std::move(items);
        hero.Items.open.resize(2);
        Enter(stage, hero);
        Key(L"Inventory");
    }

    void TearDown() override {
        if (!gui) return;
        EXPECT_TRUE(Agree(*state, hero));
        EXPECT_FALSE(state->link.IsWaiting());
    }

    void Visit(Constants::ShopType shop) {
        gui->ProcessCommand(Format(L"OpenShopArea %d", shop));
        ASSERT_TRUE(Comes([&] { return state->doing.shopping; }));
        Run();
    }

    View Bag(int place) const { return At(Format(L"MirvoInventory/IconSlotGroup/Slot%d", place + 1)); }
    View Worn(const std::wstring& slot) const { return At(L"MirvoInventory/Worn/EquipmentSlots/EquipItem/" + slot); }

    // "HealingPotion x5 0"
    std::string In(ItemPosition position) const { return Describe(state->inventory.At(position)); }

    // Carries a stack, and leaves so many of it there.
    template <class Place> void Put(View from, Place to, int count) {
        Click(from);
        Click(to);
        ASSERT_TRUE(FindShown(L"MirvoQuantityDlg"));
        Type(std::to_wstring(count));
        Press(Event::Enter);
    }

    void NameAmount(int gold, int silver) {
        View window = FindShown(L"MirvoMoneyDlg");
        window.At(L"Back/GoldSpin").SetValue(gold);
        window.At(L"Back/SilverSpin").SetValue(silver);
        Click(window.At(L"OkButton"));
    }

    // Of the windows of a layout, the one that is open.
    View FindShown(const std::wstring& layout) const {
        for (View parent : {GetScreen(), gui->GetRoot()})
            for (size_t i = 0; i < parent.Get()->getChildCount(); ++i)
                if (View child = parent.Get()->getChildAtIdx(i);
                    child.IsVisible() && child.GetProperty(L"Name").starts_with(layout))
                    return child;
        return {};
    }

    void ExpectBox(const std::wstring& key) {
        EXPECT_EQ(GetBoxText(), Message(key));
        EXPECT_FALSE(GetBoxText().starts_with(L'$'));
        Press(Event::F1);
    }

    Practice::Character& hero = Veteran();
};

}
