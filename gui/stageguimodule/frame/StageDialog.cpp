/*
 * Ties a window to the stage's frame: changes only mark it as due, and the stage's updated signal
 * then runs Refresh once, however many changes came before.
 */
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

StageDialog::StageDialog(
    StageGUIBase& gui, const std::wstring& layout, const std::vector<Binding>& bindings, View parent)
    : Feature(gui.state), Dialog(layout, bindings, parent ? parent : gui.GetRoot()), gui(gui), layout(layout) {
    Hear(gui.updated, [this] {
        // Visibility is tested first, so a hidden window keeps its mark.
        if (IsVisible() && std::exchange(due, false)) Refresh();
    });
}

void StageDialog::Show() {
    bool was = IsVisible();
    Dialog::Show();
    due = true;
    // Told only when the window was hidden before; a repeated Show just refills it.
    if (!was) gui.windowShown(layout, true);
}

void StageDialog::Hide() {
    bool was = IsVisible();
    Dialog::Hide();
    if (was) gui.windowShown(layout, false);
}

}
