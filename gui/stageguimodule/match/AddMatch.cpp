/*
 * Picks the match features by the kind of place, in widening steps: the channel door is added
 * everywhere, the kill display outside squares, and the rest only in PvP places. There the
 * spectator flag and the group's rules choose the last few.
 */
#include "gui/stageguimodule/match/AddMatch.h"

#include "gui/stageguimodule/match/CPVPBattleGroundRebirthDlg.h"
#include "gui/stageguimodule/match/KillImpactDisplay.h"
#include "gui/stageguimodule/match/MatchScene.h"
#include "gui/stageguimodule/match/PointDisplay.h"
#include "gui/stageguimodule/match/PvPWaitBox.h"
#include "gui/stageguimodule/match/PvpChannelDoor.h"
#include "gui/stageguimodule/match/PvpItemPopup.h"
#include "gui/stageguimodule/match/PvpResultPopup.h"
#include "gui/stageguimodule/match/SpectatorInformation.h"
#include "gui/stageguimodule/match/SpectatorMainSideBar.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddMatch(StageGUIBase& gui) {
    const Place& place = gui.state.place;
    gui.Add<PvpChannelDoor>();
    if (place.IsSquare()) return;
    MirvoCEGUI::LoadScheme(L"Ring");
    gui.Add<KillImpactDisplay>();
    if (!place.IsPvp()) return;

    gui.Add<MatchScene>();
    gui.Add<PvPWaitBox>();
    gui.Add<PvpState>();
    gui.Add<SpectatorInformation>();
    gui.Add<PvpResultPopup>();
    gui.Add<PointDisplay>();
    // The inner Add runs first and its result is handed to the side bar, so the controller is
    // there before the bar is built.
    if (place.spectator) gui.Add<SpectatorMainSideBar>(gui.Add<SpectatorController>());
    // A spectator gets neither the item popup nor the rebirth dialog.
    if (!place.spectator && place.group->UseItem) gui.Add<PvpItemPopup>();
    if (!place.spectator && place.IsBattleGround()) gui.Add<CPVPBattleGroundRebirthDlg>();
}

}
