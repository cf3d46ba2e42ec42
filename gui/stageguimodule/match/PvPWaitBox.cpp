/*
 * Shows a box on creation and hides it once a match change finds nobody waiting.
 */
#include "gui/stageguimodule/match/PvPWaitBox.h"

#include "gui/clientlogic/Match.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PvPWaitBox::PvPWaitBox(StageGUIBase& gui) : StageDialog(gui, L"PvPWaitBox") {
    Watch(state.match.changed);
    Show();
}

void PvPWaitBox::Refresh() {
    if (!state.match.waiting) Hide();
}

}
