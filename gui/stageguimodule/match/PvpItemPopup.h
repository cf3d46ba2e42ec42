#pragma once

#include "gui/slots/Slot.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The one PvP item that the player carries. The box can be dragged anywhere.
class PvpItemPopup : public StageDialog {
public:
    explicit PvpItemPopup(StageGUIBase& gui);
    void Update(float) override;

private:
    void Refresh() override;

    Slot slot{At(L"/Slot")};
    std::optional<Math::Vector2> grip; // from its left top to the mouse
};

}
