/*
 * Shows a dialog when the mission's title signal arrives with its campfire flag set for a player
 * marked as in a PC room; Update hides it once the timer is over.
 */
#include "gui/stageguimodule/hud/PCRoomExpOutput.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PCRoomExpOutput::PCRoomExpOutput(StageGUIBase& gui) : StageDialog(gui, L"MainPCRoomExpOutput") {
    Hear(state.mission.title, [this](bool campfire) {
        if (!campfire || !state.player.pcRoom) return;
        time = {5};
        Show();
    });
}

void PCRoomExpOutput::Update(float seconds) {
    time.Update(seconds);
    if (IsVisible() && time.IsOver()) Hide();
}

}
