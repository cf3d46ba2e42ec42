/*
 * Adds the stage's talk; the chat window comes first, since the edit line holds a reference to it.
 */
#include "gui/stageguimodule/talk/AddTalk.h"

#include "gui/stageguimodule/talk/CChattingEditDlg.h"
#include "gui/stageguimodule/talk/Voices.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddTalk(StageGUIBase& gui) {
    gui.Add<Voices>();
    gui.Add<CChattingEditDlg>(gui.Add<CChattingDlg>());
}

}
