#pragma once

#include "base/Timer.h"
#include "base/Wait.h"
#include "gui/core/ContextMenu.h"
#include "gui/core/HBase.h"
#include "gui/core/LoadingPage.h"
#include "gui/core/ToolTip.h"
#include "runtime/System.h"
#include "session/Session.h"

#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

enum class ScreenFade { Off, Darken, Brighten };

// What all screens share: the loading page, the fade between them, the menu and the tooltip.
class GUIManager : public HBaseRouter {
public:
    static GUIManager& Instance();

    // The widgets must exist.
    void Init(Framework::System& system);
    void Release();

    // Once a frame, before the widgets'.
    void Update();
    bool OnWindowMessage(const Platform::Message& message);

    // Runs the tasks behind the lobby's loading page, which shows itself only when they take long, then hides it.
    void Load(std::vector<std::function<void()>> tasks, std::function<void()> finished);

    void ShowLoading(GUI::LoadingPage::PageType type);
    void HideLoading();
    void UpdateLoading(float progress);
    void SetLoadingPlace(const std::wstring& name) { loadingPage.SetPlace(name); }
    bool IsLoadingShown() const { return loadingShown; }

    // The teams of the next PvP game, and whether its page comes next.
    void SetPvpTeams(GUI::PvpTeams teams);
    void SetLoadingPvp(bool on);
    void RemoveLoadingUser(const std::wstring& characterName);
    void SetPlayerLoadProgress(const std::wstring& characterName, float progress) {
        loadingPage.SetUserProgress(characterName, progress);
    }

    void FadeScreen(ScreenFade mode, float seconds);
    void UpdateFade(float seconds);
    void DrawFade();

    // Which fade has come to its end: Darken as long as it is dark, Brighten once, else Off.
    ScreenFade GetFadeState();

    // There is one menu at a time. Gives its number, by which it can be hidden without harm to a later one.
    int ShowContextMenu(const std::wstring& title, const std::vector<GUI::ContextMenuItem>& items, float x, float y);
    void HideContextMenu() { HideContextMenu(lastContextMenu); }
    void HideContextMenu(int number) {
        if (number == lastContextMenu) contextMenu.reset();
    }

    // See ToolTip.
    void ShowToolTip(uint64_t owner, const ToolTipLines& lines, int width) { toolTip.Show(owner, lines, width); }
    void HideToolTipOf(uint64_t owner) { toolTip.Hide(owner); }
    void HideToolTip() { toolTip.Hide(); }

    // For a time in milliseconds, or until it is destroyed.
    void CreateGameRatingWindow(int duration = -1);
    void DestroyGameRatingWindow() { ratingWindow.reset(); }

    // For the text writers of the scene; widgets have their own.
    void InitFont(Framework::System& system);

    // Each hero has a folder below "ScreenShots".
    static std::wstring MakeScreenShotFolder(const std::wstring& hero);

    // Gives the name of the picture, or nothing if it can't be saved.
    std::wstring TakeScreenShot();
    std::wstring TakeScreenShotForChat(); // gives the line that says so

    // From pixels of the picture to the widgets' space, of which the next ones speak.
    void ScaleToReference(int& x, int& y) const;

    Math::Vector2 GetScreenSize() const { return screenSize; }
    Math::Vector2 ClampToCentre(Math::Vector2 point) const; // unused by the game
    bool IsOnScreen(Math::Vector2 point) const;
    bool IsNearScreen(Math::Vector2 point) const;

    Framework::System* system = nullptr;
    Session& GetSession() const { return *system->session; }

    bool hudShown = true;

private:
    GUI::LoadingPage loadingPage;
    bool loadingShown = false;
    GUI::PvpTeams loadingTeams;

    struct Loading {
        std::vector<std::function<void()>> tasks;
        size_t done;
        std::function<void()> finished;
    };
    void LoadNext();
    std::optional<Loading> loading;

    ScreenFade fadeMode = ScreenFade::Off;
    float fadeSeconds = 1, fadeAlpha = 0; // 1 is black

    std::unique_ptr<GUI::ContextMenuDlg> contextMenu;
    int lastContextMenu = 0;
    ToolTip toolTip;
    std::unique_ptr<Dialog> ratingWindow;
    Wait ratingLeft; // or until it is destroyed

    float screenScale = 1;
    Math::Vector2 screenSize{1024, 768};

    Timer<float> timer{0.000001f, 5};
};

}
