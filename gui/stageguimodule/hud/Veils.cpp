/*
 * Draws two effects on the Hud signal: a screen-wide quad while the player is blind and the
 * mission has not ended, and above it an animation that an action of class FAINT starts and his
 * next action of another class stops.
 */
#include "gui/stageguimodule/hud/Veils.h"

#include "Info/ActionInfo.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

Veils::Veils(StageGUIBase& gui) : Feature(gui.state) {
    Hear(state.objects.actionChanged, [this](const CharacterData& character, const Database::Info::ActionInfo* action) {
        if (!action || !state.objects.IsLocal(character.serial)) return;
        // SetPlay is called only on a change, so one faint action after another leaves the
        // animation running.
        if (bool faints = action->classType == Database::Info::ActionInfo::FAINT; faints != faintOut.IsPlaying())
            faintOut.SetPlay(faints);
    });
    Hear(gui.draw[StageGUIBase::Hud], [this] { Draw(); });
}

void Veils::Draw() {
    if (state.player.HasState(Database::Info::StateInfo::BLIND) && !state.mission.ended) {
        blindScreen.SetVisible(true);
        blindScreen.SetAlpha(230);
        blindScreen.GetQuad(0).size = GetScreen().GetSize();
        blindScreen.Draw();
    }
    if (!faintOut.IsPlaying()) return;
    faintOut.SetOffset(GetScreen().GetSize() * 0.5f);
    faintOut.Draw();
}

}
