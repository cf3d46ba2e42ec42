#pragma once

#include "gui/drawing/TrailingBar.h"
#include "gui/slots/Slot.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The bottom row: the buttons that open windows, the quick slots, and the strip of experience and fame.
class CStageMainUI : public StageDialog {
public:
    explicit CStageMainUI(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    void BindButtons();
    void AddQuickSlot(int key);
    SlotContent GetContent(int key) const;
    void OnQuickSlotKey(int key);
    void Refresh() override;

    Dialog leftButtons, rightButtons, quickSlots;
    TrailingBar experience{At(L"/EXPStageProgressBar"), At(L"/EXPStageProgressBar2"), TrailingBar::Rising, 0.01f};
    std::deque<Slot> slots;
};

}
