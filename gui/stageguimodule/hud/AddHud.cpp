/*
 * Plugs the HUD's features into a stage's gui: twelve for every place, and three more, for combos
 * and properties, outside the square. The gui's list holds them and its destructor clears it, so
 * nothing is kept or freed here.
 */
#include "gui/stageguimodule/hud/AddHud.h"

#include "gui/stageguimodule/hud/CCharacterDlg.h"
#include "gui/stageguimodule/hud/CStageMainUI.h"
#include "gui/stageguimodule/hud/ChangeStatusDisplay.h"
#include "gui/stageguimodule/hud/ChatReports.h"
#include "gui/stageguimodule/hud/ComboDisplay.h"
#include "gui/stageguimodule/hud/CommonMsg.h"
#include "gui/stageguimodule/hud/DisplayTimer.h"
#include "gui/stageguimodule/hud/FrameRateText.h"
#include "gui/stageguimodule/hud/MainCharacterInfo.h"
#include "gui/stageguimodule/hud/PCRoomExpOutput.h"
#include "gui/stageguimodule/hud/PropertyWindow.h"
#include "gui/stageguimodule/hud/StageCenterMsg.h"
#include "gui/stageguimodule/hud/Veils.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddHud(StageGUIBase& gui) {
    gui.Add<Veils>();
    gui.Add<CStageMainUI>();
    gui.Add<MainCharacterInfo>();
    gui.Add<SlotIconDisplay>();
    gui.Add<DisplayTimer>();
    gui.Add<CommonMsg>();
    gui.Add<StageCenterMsg>();
    gui.Add<PCRoomExpOutput>();
    gui.Add<ChangeStatusDisplay>();
    gui.Add<CCharacterDlg>();
    gui.Add<ChatReports>();
    gui.Add<FrameRateText>();
    // The place is asked once, so it must be known before this call; a later change neither adds
    // nor removes a feature.
    if (gui.state.place.IsSquare()) return;
    gui.Add<ComboDisplay>();
    gui.Add<AirComboDisplay>();
    gui.Add<PropertyWindow>();
}

}
