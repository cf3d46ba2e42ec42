#pragma once

#include "gui/core/Dialog.h"
#include "gui/drawing/FlashBase.h"
#include "gui/lobby/ILobbyGUI.h"
#include "visuals/display/Figure.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr size_t MaxNameLength = 16;

// A page of the lobby lives as long as it is shown. It reads the session, and asks the lobby's listener.
class LobbyPage : public Dialog {
public:
    using Dialog::Dialog;

    void Show() override {
        Dialog::Show();
        TakeKeyboard();
        list.Focus();
    }

    // What the session knows has changed.
    virtual void Refresh() {}
    virtual void Update(float /*seconds*/) {}

protected:
    View list; // of what is chosen here, by the arrow keys, too
};

class LobbyGUIForCEGUI final : public ILobbyGUI {
public:
    LobbyGUIForCEGUI(Framework::System& system, IEventListener& listener) : system(system), listener(listener) {}
    ~LobbyGUIForCEGUI() override { LobbyGUIForCEGUI::Hide(); }

    void ShowMessageBox(const std::wstring& text, MsgType type) override;
    void ShowTimerMessageBox(const std::wstring& text, float seconds) override;
    void HideTimerMessageBox() override;
    void HideEveryMessageBox() override;

    void Show() override;
    void Hide() override;
    void Update(float seconds) override;
    void ChangePage(PageType next) override;

    void Refresh() override {
        if (page) page->Refresh();
    }

    // Loads the databases, then shows the servers.
    void Preload();

    static bool HasMovies();

    // The web page where the account's password is changed. It needs a host and a key in the settings, and a layout
    // that shows its button.
    void OpenAccountPage();

    Framework::System& system;
    IEventListener& listener;

    int populationPeriods = 0;                    // in which the servers were asked how full they are
    std::array<std::wstring, 2> recentCharacters; // the one chosen last, and the last one made since

private:
    void ShowPage();

    PageType currentPage = PageType::StartLogo;
    std::unique_ptr<LobbyPage> page; // none while a movie leads to it, or while the lobby is hidden
    bool hidden = false;
    bool onTheWay = false; // a movie leads to the current page
    FlashBase movies;
    int timerMessageBox = 0;
    std::vector<int32_t> unloadedClasses;
    std::vector<std::shared_ptr<const Display::Figure>> figures; // stay loaded for the pages
};

}
