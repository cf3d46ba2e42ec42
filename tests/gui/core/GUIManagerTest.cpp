#include "gui/core/GUIManager.h"
#include "gui/core/Ask.h"
#include "tests/gui/core/GuiTest.h"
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
    gui.HideLoading();

    auto player = [](const wchar_t* name, int type) { return TeamMember{.CharacterName = name, .ClassType = type}; };
    gui.SetPvpTeams(0, {{player(L"은가람", 0), player(L"Ysolde", 3), player(L"Fenn", 2)},
                           {player(L"Torvald", 1), player(L"달빛여우", 5), player(L"Pim", 6), player(L"Bo", 4),
                               player(L"Fifth", 1)}});
    gui.SetLoadingPvp(true);
    gui.SetLoadingPlace(L"Tidering");
    gui.ShowLoading(Stage);
    gui.SetPlayerLoadProgress(L"Ysolde", 0.999f);
    gui.SetPlayerLoadProgress(L"달빛여우", 1);
    Tests::LogLines log;
    gui.SetPlayerLoadProgress(L"Fifth", 0.5f);
    EXPECT_EQ(log.Count(L"Fifth  is not in user list"), 1);
    screen.Run(0.1f);
    screen.Save(L"loading-pvp");
    gui.HideLoading();

    std::wstring steps;
    gui.Load({[&] { steps += L"1"; }, [&] { steps += L"2"; }}, [&] { steps += L"."; });
    gui.Update();
    screen.Run(0.1f);
    screen.Save(L"loading-lobby");
    EXPECT_EQ(steps, L"1");
    gui.Update();
    EXPECT_TRUE(gui.IsLoadingShown());
    gui.Update();
    EXPECT_EQ(steps, L"12.");
    EXPECT_FALSE(gui.IsLoadingShown());
}

}
