/*
 * Draws a character into a CEGUI window and compares whole frames as pixel vectors. A test changes
 * the hero through its setters, then Look runs a short frame and reads the render target back, so
 * equality means the entire screen is the same. Wear goes through Equip and Look in one call.
 */
#include "Info/InfoDatabase.h"
#include "gui/core/CharacterDisplayVirtualTexture.h"
#include "net/protocol/Constants.h"
#include "platform/device/IDirect3DDevice9.h"
#include "tests/gui/core/GuiTest.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A hero who stands still, so that equal looks are equal pictures.
class CharacterDisplayTest : public Tests::GuiTest {
protected:
    CharacterDisplayTest() {
        window->setArea(CEGUI::URect({0, 0}, {0, 0}, {0, 480}, {0, 520}));
        screen.widgets->GetRoot().addChild(window);
        hero.ShowIn(*window);
        hero.SetCharacter(Constants::Vire, 0);
    }
    ~CharacterDisplayTest() override { MirvoCEGUI::DestroyWindow(window); }

    std::vector<uint32_t> Look() {
        screen.Run(0.01f);
        return screen.graphics->GetDevice()->GetRenderTarget()->ReadPixels();
    }

    // Names are hashed into item ids, and the list given here replaces the outfit of the call
    // before: the last check of the first test relies on that to get back to the bare look.
    std::vector<uint32_t> Wear(std::initializer_list<const wchar_t*> names) {
        std::vector<uint32_t> items;
        for (const wchar_t* name : names) items.push_back(StringUtil::Hash(name));
        hero.Equip(items);
        return Look();
    }

    CEGUI::Window* window = MirvoCEGUI::CreateWindowFromLookNFeel(L"VirtualTexture/Template");
    // The base class is built before these members, so the shared screen exists when the window
    // and the hero are made. The destructor's body destroys the window while the hero still lives.
    CharacterDisplayVirtualTexture hero{screen.system, L"Test", {480, 520}};
};

TEST_F(CharacterDisplayTest, WearsItsItemsAndNothingElse) {
    // The robe sits in the body slot and also claims leg, weapon and support, so cuirass, greaves,
    // sword and shield must each vanish beneath it.
    Database::Info::ItemInfo robe;
    robe.Id = L"FoxRobe";
    robe.EquipParts = Constants::CashBody;
    robe.OnePiece = {Constants::CashLeg, Constants::CashWeapon, Constants::CashSupport};
    robe.MeshName = L"FoxBody";
    Database::DatabaseInstance().itemInfoManager.Items.Put(StringUtil::Hash(L"FoxRobe"), std::move(robe));

    auto bare = Look(), dressed = Wear({L"FoxRobe"});
    EXPECT_NE(dressed, bare);
    for (const wchar_t* covered : {L"LanternCuirass", L"LanternGreaves", L"IronSword", L"OakShield"})
        EXPECT_EQ(Wear({covered, L"FoxRobe"}), dressed) << StringUtil::ToUtf8(covered);
    EXPECT_NE(Wear({L"LanternCuirass"}), dressed);
    EXPECT_EQ(Wear({L"Unknown"}), bare) << "everything comes back";
}

TEST_F(CharacterDisplayTest, ShowsItsSides) {
    auto right = Look();
    hero.SetRotation(60);
    auto left = Look();
    hero.SetRotation(180);
    auto back = Look();
    EXPECT_NE(left, right);
    EXPECT_NE(back, left);
    // A fresh hero must look the same as one rotated to 300, which makes the first picture the
    // reference here.
    hero.SetRotation(300);
    EXPECT_EQ(Look(), right);
    hero.SetTurnSpeed(1);
    screen.Run(2);
    EXPECT_NE(Look(), right);
}

TEST_F(CharacterDisplayTest, IsEmptyWithoutACharacter) {
    Look();
    hero.ClearCharacter();
    auto cleared = Look();
    window->hide();
    EXPECT_EQ(Look(), cleared);
}

TEST_F(CharacterDisplayTest, PlaysOneAnimationAfterTheOther) {
    auto standing = Look();
    auto lookAtBeginning = [&](const std::vector<std::wstring>& names) {
        hero.PlayAnimations(names);
        screen.Run(0.5f);
        return Look();
    };
    const auto laughs = lookAtBeginning({L"Laugh"}), greets = lookAtBeginning({L"Greeting", L"Laugh"});
    EXPECT_TRUE(greets != standing && greets != laughs);
    // By now the greeting is over. Two frames 0.2 seconds apart still differ, so the laugh is
    // repeating rather than frozen at its end.
    screen.Run(3);
    auto laughing = Look();
    screen.Run(0.2f);
    EXPECT_NE(Look(), laughing) << "the last one goes on";
}

}
