/*
 * Opens and closes the character window on the command "StateInfo" and refills its numbers when
 * the player changes. The PvP record takes another path: it is asked for when the player's own
 * object enters the stage.
 */
#include "gui/stageguimodule/hud/CCharacterDlg.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CCharacterDlg::CCharacterDlg(StageGUIBase& gui) : StageDialog(gui, L"CharacterInfo") {
    Hear(gui.commands[L"StateInfo"], [this](const auto&) {
        // Only opening is refused during a skill reset; an open window can still be closed.
        if (!IsVisible() && state.doing.resettingSkills)
            state.notices.Box(L"Stage_OpenCharacterStatePage_Error_NowSkillReSet");
        else if (state.player.IsCreated()) Toggle();
    });
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (state.objects.IsLocal(object.serial)) record.Ask(state.player.name);
    });
    Hear(gui.windowShown, [this](const std::wstring& layout, bool shown) {
        // Gives way to these two windows when either is shown.
        if (shown && (layout == L"NpcQuestListWindow" || layout == L"MirvoSkillPointDownPopup")) Hide();
    });
    Watch(state.player.changed);
}

void CCharacterDlg::Refresh() { stats.Show(state.player); }

}
