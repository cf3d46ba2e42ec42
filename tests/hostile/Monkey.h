#pragma once

#include "gui/core/View.h"
#include "tests/hostile/Dice.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Tests {

// Chooses what to hit next.
class Monkey {
public:
    // What it clicks must not start a browser or a tool.
    Monkey() { setenv("PATH", "/nowhere", 1); }

    // The middle of something that is on the screen; now and then just any point.
    Math::Vector2 Aim() {
        CEGUI::Window* box = CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow();
        targets.clear();
        Collect(box ? *box : *Vorxen::VorxenUIForCEGUI::GetScreen().Get());
        if (targets.empty() || dice.OneIn(10)) return {float(dice.Below(1024)), float(dice.Below(768))};
        return dice.Pick(targets);
    }

    // Of the windows' frames, covered or not.
    std::vector<Math::Vector2> FindCloseButtons() {
        targets.clear();
        Collect(*Vorxen::VorxenUIForCEGUI::GetScreen().Get(), "__auto_closebutton__");
        return targets;
    }

    int ChooseKey() {
        using enum CEGUI::Key::Scan;
        return dice.Pick({Return, Return, Escape, F1, F2, Tab, Backspace, Delete, ArrowUp, ArrowDown});
    }

    std::wstring ChooseText() {
        return dice.Pick({L"1", L"7", L"0", L"-3", L"99999999999", L"Tova", L"/w ", L"한 %s["});
    }

    Dice dice;

private:
    void Collect(const CEGUI::Window& window, const char* name = nullptr) {
        if (!window.isVisible() || window.isDisabled()) return;
        const CEGUI::Rectf& area = window.getOuterRectClipper();
        bool wanted = name ? window.getName() == name : !window.isMousePassThroughEnabled();
        if (wanted && area.getWidth() > 0 && area.getHeight() > 0)
            targets.push_back({(area.left() + area.right()) / 2, (area.top() + area.bottom()) / 2});
        for (size_t i = 0; i < window.getChildCount(); ++i) Collect(*window.getChildAtIdx(i), name);
    }

    std::vector<Math::Vector2> targets;
};

}
