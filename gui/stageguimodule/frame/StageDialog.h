#pragma once

#include "gui/core/Dialog.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A window of the stage. It draws from the state, and asks that to act.
class StageDialog : public Feature, public Dialog {
public:
    void Show() override;
    void Hide() override;

protected:
    // Without a parent it is one of the HUD.
    StageDialog(
        StageGUIBase& gui, const std::wstring& layout, const std::vector<Binding>& bindings = {}, View parent = {});

    // Fills the window from the state: when it is shown, and at the end of a frame in which something watched changed.
    virtual void Refresh() {}
    void Watch(auto& changed) {
        Hear(changed, [this](const auto&...) { Invalidate(); });
    }
    void Invalidate() { due = true; }

    StageGUIBase& gui;

private:
    const std::wstring layout;
    bool due = true; // a hidden window waits
};

}
