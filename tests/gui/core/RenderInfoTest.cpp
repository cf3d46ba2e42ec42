/*
 * Plays animation tables from small XML files on a figure and judges by the drawn pixels alone
 * what is shown. One display draws into one window of 400 by 400; LoadRenderInfo gives it a new
 * table, PlayAnimationList starts the list at a key, and screen.Run lets the time pass in which
 * the items follow one another. The steps share this display, so their order counts: several begin
 * where the one before left it.
 */
#include "gui/core/CharacterDisplayVirtualTexture.h"
#include "net/protocol/Constants.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Support.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Tests::GuiTest;

TEST_F(GuiTest, PlaysTheAnimationsOfAFile) {
    CEGUI::Window& window = *MirvoCEGUI::CreateWindowFromLookNFeel(L"VirtualTexture/Template");
    window.setArea(CEGUI::URect({0, 0}, {0, 0}, {0, 400}, {0, 400}));
    screen.widgets->GetRoot().addChild(&window);
    CharacterDisplayVirtualTexture display(screen.system, L"Test", {400, 400});
    display.ShowIn(window);
    // Opaque black is the empty background, so any other colour on the column x = 200, looked at
    // every ten pixels, counts as the figure.
    auto isSeen = [&] {
        for (int y = 100; y < 400; y += 10)
            if (screen.GetPixel(200, y) != 0xFF000000) return true;
        return false;
    };

    display.LoadRenderInfo(L"Display/Database/Character/WardenSuccess.xml");
    display.SetClassType(Constants::Duz);
    display.Equip({StringUtil::Hash(L"LanternHelm")});
    display.PlayAnimationList();
    screen.Run(0.4f);
    screen.Save(L"cheer");
    EXPECT_TRUE(isSeen());

    Tests::TemporaryFolder folder;
    Tests::WriteFile("Info.xml", R"xml(<Display><RenderingInfo CharacterPath="Scene/figures/warden.xml" RenderPass="0"
        CameraPosition="(0, 11, 0)" HeightCurrent="0.25" ZoomCurrent="0.4"/>
        <AnimationTable><item key="-1"><value Animaiton="Stand" Delay="0"/></item>
        <item key="4"><value Animaiton="Run" Delay="0.3" Show="0"/></item>
        <item key="5"><value Animaiton="Cheer" Delay="0.3"/></item></AnimationTable></Display>)xml");
    display.LoadRenderInfo(L"Info.xml");
    screen.Run(0.02f);
    const auto standing = screen.GetPixels();
    screen.Run(0.5f);
    EXPECT_TRUE(screen.GetPixels() != standing) << "it breathes from the beginning";
    // Key 4 comes first and is hidden for 0.3 seconds: after 0.2 nothing is seen, after 0.4 the
    // Cheer of key 5 is.
    display.PlayAnimationList(7);
    screen.Run(0.2f);
    EXPECT_FALSE(isSeen()) << "a missing number means the first one";
    screen.Run(0.2f);
    EXPECT_TRUE(isSeen());
    // Started over at key 4, the figure would still be hidden after 0.1 seconds.
    display.PlayAnimationList(-1);
    screen.Run(0.1f);
    EXPECT_TRUE(isSeen()) << "goes on with the second";
    display.PlayAnimationList(4);
    // Without the stop, 0.4 seconds would be past the 0.3 of key 4 and show the Cheer.
    display.StopAnimationList();
    screen.Run(0.4f);
    EXPECT_FALSE(isSeen()) << "stays with the first";

    Tests::WriteFile("Tired.xml", R"xml(<Display><RenderingInfo CharacterPath="Scene/figures/warden.xml" RenderPass="0"
        CameraPosition="(0, 11, 0)" HeightCurrent="0.25" ZoomCurrent="0.4"/>
        <AnimationTable><item key="-1"><value Animaiton="Stand" Delay="0" Show="0"/></item>
        <item key="0"><value Animaiton="Cheer" Delay="0.3"/></item></AnimationTable></Display>)xml");
    display.LoadRenderInfo(L"Tired.xml");
    display.PlayAnimationList();
    // 0.2 seconds lie within the Cheer of 0.3; 0.4 lie behind it, where the hidden Stand of key -1
    // is back.
    for (bool cheers : {true, false}) {
        screen.Run(0.2f);
        EXPECT_EQ(isSeen(), cheers) << "in the end it does what it began with";
    }

    // The camera stands aside of the figure, and only a target turns it there.
    for (auto [file, target] : {std::pair(L"Aside.xml", ""), {L"Turned.xml", "CameraTaget='(0, 11, 0)'"}}) {
        Tests::WriteFile(file, Format("<Display><RenderingInfo CharacterPath='Scene/figures/warden.xml' RenderPass='0' "
                                      "CameraPosition='(100, 11, 0)' HeightCurrent='0.25' ZoomCurrent='0.4' %s/>"
                                      "<AnimationTable/></Display>",
                                   target));
        display.LoadRenderInfo(file);
        screen.Run(0.02f);
        EXPECT_EQ(isSeen(), *target != 0);
    }
    // The window goes first; the display lives on to the end of the test.
    MirvoCEGUI::DestroyWindow(&window);
}

}
