#pragma once

#include "gui/slots/CharacterStatus.h"
#include "gui/slots/PlayerPages.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The player's own numbers, and his record in PvP.
class CCharacterDlg : public StageDialog {
public:
    explicit CCharacterDlg(StageGUIBase& gui);

private:
    void Refresh() override;

    CharacterStatus stats{At(L"/InfoTab/BasicInfo")};
    PvpRecordPage record{At(L"/InfoTab/PvPInfo")};
};

}
