#pragma once

#include "tools/options/windows/Controls.h"

#include <FL/Fl_Double_Window.H>
#include <FL/Fl_Scroll.H>

namespace Kesk::Options {

// A window without a caption that is dragged by its background, with the buttons Default, Apply and Cancel.
class Frame : public Fl_Double_Window {
public:
    // True when the player has applied his changes.
    bool Run();

protected:
    // No higher than the screen.
    Frame(Area size, Fl_Color background);

    void AddButtons(const Font& font, Area defaults, Area apply, Area cancel);
    void EnableApply() { applyButton->activate(); }

    // What they throw is shown, and the window stays.
    virtual void OnDefault() = 0;
    virtual void OnOK() = 0;

private:
    void show() override;
    int handle(int event) override;

    int lift = 0; // of the buttons, where the screen is too low for the whole window
    Fl_Widget* applyButton = nullptr;
    bool applied = false;
    int grabX = 0, grabY = 0;
};

// Takes the widgets that are made until it ends; a step scrolls a tenth of what doesn't fit.
class ScrollPage : public Fl_Scroll {
public:
    ScrollPage(int x, int y, int width, int height);
    void End(int contentHeight);
};

CHoverButton& AddHoverButton(
    Area area, const std::wstring& text, const Font& font, const std::wstring& strip, std::function<void()> action);

bool ShowBox(const std::wstring& text, const std::wstring& title, bool isQuestion);

}
