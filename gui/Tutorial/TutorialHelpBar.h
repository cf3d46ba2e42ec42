#pragma once

#include "displaydata/TutorialInfoTable.h"
#include "gui/Tutorial/TutorialElements.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The pages of one help.
class TutorialHelpWindow : public Dialog {
public:
    // Hears when the player has read it; minimizing only hides the window.
    TutorialHelpWindow(View parent, std::function<void(int index)> closed);
    void SetHelp(const MirvoBase::Info::HelpTutorial& record, int index);
    void Hide() override;
    void Minimize() { Dialog::Hide(); }
    bool Shows(int index) const { return IsVisible() && helpIndex == index; }

private:
    void Turn(int step);

    const std::function<void(int)> closed;
    const MirvoBase::Info::HelpTutorial* help = nullptr;
    int helpIndex = 0, page = 0;
};

// A question mark for each help that was offered and not yet read. A flash announces a new one.
class TutorialHelpBar : public Feature {
public:
    explicit TutorialHelpBar(StageGUIBase& gui);
    void Update(float seconds) override;

    void ShowHelpButtons();
    void AddHelp(int index);
    void CloseHelp(); // until the next one comes

private:
    struct Button {
        int index;
        Dialog window;
        std::optional<TutorialFlash> flash = {}; // in its place, at first
        Math::Vector2 position = {};             // as it is shown
    };

    void AddButton(int index);
    void Open(int index);
    void Complete(int index);
    Math::Vector2 GetButtonPosition(size_t place) const;

    StageGUIBase& gui;
    MirvoBase::Info::TutorialInfoTable& table;
    const std::wstring& hero = state.session.hero.name;
    TutorialHelpWindow window;
    std::vector<std::unique_ptr<Button>> buttons;
    std::unique_ptr<TutorialPopup> balloon; // explains the first button ever
    bool hidden = false;
};

}
