/*
 * Loads the scheme of the quest windows and adds them to a stage, details and tracker first,
 * because the dialogs for non-players and the list take references to them.
 */
#include "gui/stageguimodule/quests/AddQuests.h"

#include "gui/stageguimodule/quests/NpcQuestDlg.h"
#include "gui/stageguimodule/quests/QuestListDlg.h"
#include "gui/stageguimodule/quests/QuestMarks.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddQuests(StageGUIBase& gui) {
    MirvoCEGUI::LoadScheme(L"Adventure");
    auto& tracker = gui.Add<CQuestProgressDlg>();
    auto& details = gui.Add<CDetailQuestDlg>();
    gui.Add<CNpcQuestDlg>(details);
    gui.Add<CQuestListDlg>(details, tracker);
    gui.Add<QuestMarks>();
}

}
