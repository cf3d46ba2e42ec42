/*
 * Exercises the GUI manager on the shared test screen: loading pages, fades, the rating window,
 * screenshots and the context menu. The manager is a singleton, so the fixture calls Init before a
 * test and Release after it to keep state from leaking into the next one. Time moves either
 * through values passed to UpdateFade or through real sleeps followed by Update. Results are read
 * from the widgets, from pixels or from the disk.
 */
#include "gui/core/GUIManager.h"

#include "displaydata/DisplayDatabase.h"
#include "runtime/locale/Locale.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Shown.h"
#include "tests/support/Support.h"

#include <CEGUI/InputEvent.h>
#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

class GUIManagerTest : public Tests::GuiTest {
protected:
    GUIManagerTest() { gui.Init(screen.system); }
    ~GUIManagerTest() override { gui.Release(); }

    GUIManager& gui = GUIManager::Instance();
};

TEST_F(GUIManagerTest, ShowsTheLoadingPages) {
    using enum GUI::LoadingPage::PageType;
    gui.SetLoadingPlace(L"Saltwind Steps");
    gui.ShowLoading(Stage);
    gui.UpdateLoading(0.68f);
    screen.Run(0.1f);
    screen.Save(L"loading-stage");
    EXPECT_NE(GetScreen().Find(L"LoadingPage_Empty/LoadingPage_Stage/TodayTip").GetText(), L"");
    const View page = GetScreen().At(L"LoadingPage_Empty");
    const Math::Rect bar = page.At(L"/ProgressBar").GetArea(), spark = page.At(L"/Spark").GetArea();
    EXPECT_NEAR((spark.left + spark.right) / 2, bar.left + 0.696f * bar.Width(), 2);
    EXPECT_EQ(page.At(L"/Percent").GetText(), L"68%");
    EXPECT_EQ(page.At(L"/LoadingPage_Stage/Name").GetText(), L"Saltwind Steps");
    EXPECT_NE(page.At(L"/DecoCharacter_Image").GetProperty(L"Image.Upper"), L"") << "a hero stands there";
    gui.HideLoading();

    auto player = [](const wchar_t* name, int type) { return TeamMember{.CharacterName = name, .ClassType = type}; };
    // The second team has five players, but a side has room for four, so the fifth is left out and
    // setting his progress just logs a line. Fenn is removed before the page is shown, which
    // leaves Left3 without a name at 0% though it still has a picture.
    gui.SetPvpTeams({{player(L"은가람", 0), player(L"Ysolde", 3), player(L"Fenn", 2)},
        {player(L"Torvald", 1), player(L"달빛여우", 5), player(L"Pim", 6), player(L"Bo", 4), player(L"Fifth", 1)}});
    gui.RemoveLoadingUser(L"Fenn");
    gui.SetLoadingPvp(true);
    gui.SetLoadingPlace(L"Tidering");
    gui.ShowLoading(Stage);
    // Progress is cut and not rounded: 0.999 reads 99%, and 100% appears only at 1.
    gui.SetPlayerLoadProgress(L"Ysolde", 0.999f);
    gui.SetPlayerLoadProgress(L"달빛여우", 1);
    Tests::LogLines log;
    gui.SetPlayerLoadProgress(L"Fifth", 0.5f);
    EXPECT_EQ(log.Count(L"Fifth  is not in user list"), 1);
    for (auto [place, name, rate] : {std::tuple(L"Left1", L"은가람", L"0%"), {L"Left2", L"Ysolde", L"99%"},
             {L"Left3", L"", L"0%"}, {L"Right2", L"달빛여우", L"100%"}}) {
        View slot = GetScreen().At(L"LoadingPage_Empty/LoadingPage_Pvp").At(place);
        EXPECT_EQ(slot.GetProperty(L"UserNameText"), name);
        EXPECT_EQ(slot.GetProperty(L"RateText"), rate);
        EXPECT_NE(slot.GetProperty(L"CharacterImage"), L"");
    }
    screen.Run(0.1f);
    screen.Save(L"loading-pvp");
    ExpectShown(GetScreen().At(L"LoadingPage_Empty/LoadingPage_Pvp"), "loading-pvp");
    gui.HideLoading();

    std::wstring steps;
    // Slow enough to use up one Update by itself, so the second step has to wait for the next call
    // and the loading page can be drawn in between.
    auto slow = [&] {
        steps += L"1";
        std::this_thread::sleep_for(std::chrono::milliseconds(350));
    };
    gui.Load({slow, [&] { steps += L"2"; }}, [&] { steps += L"."; });
    gui.Update();
    screen.Run(0.1f);
    screen.Save(L"loading-lobby");
    EXPECT_EQ(steps, L"1");
    EXPECT_TRUE(gui.IsLoadingShown());
    // The second Update runs the remaining step, then the closing callback, and takes the page
    // away.
    gui.Update();
    EXPECT_EQ(steps, L"12.");
    EXPECT_FALSE(gui.IsLoadingShown());
}

// Draws the fade as the game module does.
struct FadeDrawer : Graphics::IRasterizer::IQueueListener {
    // Registers itself for its own lifetime, so the rasterizer must outlive it.
    explicit FadeDrawer(Graphics::IRasterizer& rasterizer) : rasterizer(rasterizer) {
        rasterizer.AddQueueListener(this);
    }
    ~FadeDrawer() override { rasterizer.RemoveQueueListener(this); }
    void OnRenderQueue() override { GUIManager::Instance().DrawFade(); }

    Graphics::IRasterizer& rasterizer;
};

TEST_F(GUIManagerTest, FadesBetweenScreens) {
    FadeDrawer drawer(screen.graphics->GetRasterizer());
    const View ground = GetScreen().Add(L"Image/Picture");
    ground.SetSize(1024, 768);
    ground.SetImage(L"Mirvo/solid");
    Dialog page(L"Hero");
    page.Show();
    page.ShowMessage(L"Party_SentAway");
    page.ShowMessage(L"NoResponse");
    // Of the two messages, one becomes a box and the other doesn't. Darkening the screen must
    // close that box.
    EXPECT_EQ(screen.widgets->GetMessageBoxManager().GetActiveMessageBoxCount(), 1);
    auto getBrightness = [&] {
        screen.Run(0.01f);
        // Takes one colour channel, bits 8 to 15, as the measure of brightness.
        return int(screen.GetPixel(485, 170) >> 8 & 255); // on a banner
    };

    gui.FadeScreen(ScreenFade::Darken, 1);
    EXPECT_EQ(screen.widgets->GetMessageBoxManager().GetActiveMessageBoxCount(), 0);
    int bright = getBrightness();
    // Half of a one-second fade gives half the brightness, with 2 steps of tolerance for rounding.
    // The state reads Off while the fade is still running, and the next 0.6 seconds bring it past
    // its end to black.
    gui.UpdateFade(0.5f);
    EXPECT_EQ(gui.GetFadeState(), ScreenFade::Off);
    EXPECT_NEAR(getBrightness(), bright / 2, 2);
    gui.UpdateFade(0.6f);
    EXPECT_EQ(getBrightness(), 0);
    for (int y : {1, 766}) EXPECT_EQ(screen.GetPixel(1022, y) & 0xFFFFFF, 0u) << "to the last corner";
    // A finished darkening keeps being reported however often it is asked for, since the screen
    // stays black. A finished brightening is reported once and then turns to Off.
    EXPECT_EQ(gui.GetFadeState(), ScreenFade::Darken);
    EXPECT_EQ(gui.GetFadeState(), ScreenFade::Darken);

    gui.FadeScreen(ScreenFade::Brighten, 1);
    gui.UpdateFade(2);
    EXPECT_EQ(getBrightness(), bright);
    EXPECT_EQ(gui.GetFadeState(), ScreenFade::Brighten);
    EXPECT_EQ(gui.GetFadeState(), ScreenFade::Off);
    // The picture was added straight to the screen that later tests share, so it is taken down
    // here.
    ground.Destroy();
}

TEST_F(GUIManagerTest, TheRatingIsSeenForItsTime) {
    // An hour can't run out during the test, while 1 millisecond is over after the sleep of 2.
    // Update is what removes the expired window.
    for (int milliseconds : {3'600'000, 1}) {
        gui.CreateGameRatingWindow(milliseconds);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        gui.Update();
        EXPECT_EQ(bool(GetScreen().Find(L"MirvoGameRating")), milliseconds > 1);
    }
    gui.CreateGameRatingWindow(3'600'000);
    // Release takes the window away long before its time is up. The fixture's destructor calls
    // Release again, so a second call must do no harm.
    gui.Release();
    EXPECT_FALSE(GetScreen().Find(L"MirvoGameRating")) << "no window outlives the widgets";
}

TEST_F(GUIManagerTest, KnowsTheMiddleOfTheScreen) {
    // The middle is the inner half of a 1024 by 768 screen: x from 256 to 768, y from 192 to 576.
    // So 10 is raised to 256 and 790 lowered to 576, while a point inside is left as it is.
    EXPECT_EQ(gui.ClampToCentre({10, 790}), (Math::Vector2{256, 576}));
    EXPECT_EQ(gui.ClampToCentre({400, 300}), (Math::Vector2{400, 300}));
}

TEST_F(GUIManagerTest, KeepsPicturesInTheCharactersFolder) {
    Tests::TemporaryFolder folder;
    screen.Run(0.01f);
    // Slashes in the name become underscores and a leading dot gets one in front, so "../../"
    // turns into "_.._.._" and the picture stays below ScreenShots.
    screen.session.hero.name = L"../../은가람";
    std::wstring name = gui.TakeScreenShot();
    // std::size counts the closing zero, hence the subtraction: 14 characters remain.
    EXPECT_EQ(name.size(), std::size(L"MMddHHmmss.bmp") - 1);
    EXPECT_TRUE(std::filesystem::exists(folder.path / "ScreenShots" / StringUtil::ToUtf8(L"_.._.._은가람/" + name)));
    // A plain file takes the place of the character's folder, so nothing can be saved there and
    // the returned name is empty.
    Tests::WriteFile(folder.path / "ScreenShots/Blocked", "");
    screen.session.hero.name = L"Blocked";
    EXPECT_EQ(gui.TakeScreenShot(), L"");
}

TEST_F(GUIManagerTest, ShowsAMenu) {
    std::wstring chosen;
    std::vector<GUI::ContextMenuItem> items = {{L"Follow", [&] { chosen = L"follow"; }},
        {L"Invite to the party", [&] { chosen = L"invite"; }}, {L"Trade", [&] { chosen = L"trade"; }, false}};
    gui.ShowContextMenu(L"달빛여우", items, 400, 300);
    screen.MoveMouse(430, 365);
    screen.Run(0.1f);
    screen.Save(L"menu");
    ExpectShown(GetScreen().At(L"ContextMenuDlg"), "menu");
    const View menu = GetScreen().At(L"ContextMenuDlg"), longest = FindText(menu, L"Invite to the party");
    EXPECT_GT(menu.GetSize().x, longest.GetTextWidth());
    EXPECT_NEAR(menu.GetArea().bottom, FindText(menu, L"Trade").GetArea().bottom, 12) << "it ends with its last row";
    screen.Click(430, 390); // Trade is disabled
    EXPECT_EQ(chosen, L"");
    // The click on the disabled row left the menu open, otherwise this one would choose nothing.
    // Choosing a row closes it.
    screen.Click(430, 365);
    EXPECT_EQ(chosen, L"invite");
    EXPECT_FALSE(GetScreen().Find(L"ContextMenuDlg").IsVisible());

    Dialog other(L"Servers");
    other.Show();
    // The point lies far outside, so the menu is pushed back until its bottom edge meets the
    // screen's at 768. A click on another window then closes it without a choice.
    gui.ShowContextMenu(L"", items, 2000, 2000);
    EXPECT_EQ(menu.GetArea().bottom, 768) << "it stays on the screen";
    screen.Click(*other.At(L"/Refresh").Get());
    EXPECT_FALSE(GetScreen().Find(L"ContextMenuDlg").IsVisible());
}

}
