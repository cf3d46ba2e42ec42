/*
 * Adds the minimap dialog and then the guide arrow to a stage's GUI.
 */
#include "gui/stageguimodule/minimap/AddMinimap.h"

#include "gui/stageguimodule/minimap/CMinimapDlg.h"
#include "gui/stageguimodule/minimap/GuideArrow.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddMinimap(StageGUIBase& gui) {
    gui.Add<CMinimapDlg>();
    gui.Add<GuideArrow>();
}

}
