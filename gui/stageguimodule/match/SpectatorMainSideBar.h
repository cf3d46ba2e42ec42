#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"
#include "gui/stageguimodule/match/SpectatorController.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Where a spectator chooses whom to follow, or leaves.
class SpectatorMainSideBar : public StageDialog {
public:
    SpectatorMainSideBar(StageGUIBase& gui, SpectatorController& controller);
    ~SpectatorMainSideBar() override;

private:
    void Refresh() override;
    void OnChosen();

    SpectatorController& controller;
    View choice = At(L"/ComboBox");
    std::vector<uint32_t> serials; // by the ids of the choices
};

}
