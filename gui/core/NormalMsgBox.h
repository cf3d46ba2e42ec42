#pragma once

#include "gui/core/Dialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A text without buttons in a window that grows with it and goes by itself. The game itself doesn't use it.
class NormalMsgBox : public Dialog {
public:
    NormalMsgBox() : Dialog(L"NormalMsgBox") {}

    void Show() override {
        elapsed = 0, displayTime = -1;
        Dialog::Show();
    }

    void Hide() override {
        text.SetText({});
        Dialog::Hide();
    }

    void SetText(const std::wstring& words) const {
        text.SetText(words);
        Math::Vector2 size = GetRoot().GetSize();
        GetRoot().SetSize(size.x, size.y - text.GetSize().y + text.GetTextHeight() + 16);
    }

    // After Show; without a time it goes at once.
    void SetDisplayTime(float seconds) { displayTime = seconds; }

    void Update(float seconds) {
        if (IsVisible() && displayTime < std::exchange(elapsed, elapsed + seconds)) Hide();
    }

private:
    View text = At(L"/Text");
    float displayTime = -1, elapsed = 0;
};

}
