#pragma once

#include "gui/clientlogic/item/CoolDown.h"
#include "gui/core/HoverFade.h"
#include "gui/drawing/ScreenAnimationList.h"
#include "gui/drawing/SlotCoolDown.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct NpcData;

// Where a tamer picks one of his familiars and gives it orders. It is there as long as he has one.
class CFamiliarDlg : public StageDialog {
public:
    explicit CFamiliarDlg(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    static constexpr int Commands = 5, Formations = 4;

    struct FamiliarEntry {
        uint32_t serial;
        View button;
        int command = 0;
        CoolDown coolDown = {};
    };

    void AddFamiliar(const NpcData& familiar);
    void RemoveFamiliar(uint32_t serial);
    void SetFamiliarTargetChange(size_t target);
    void SelectCommand(int command);
    void SetFormation(int value);
    void CreateCommandAnimation(int command);
    void Render();
    size_t GetIndex(uint32_t serial) const;

    std::vector<FamiliarEntry> familiars; // in the order of their taming, as the server counts them
    size_t selected = 0;
    int formation = 0;
    std::deque<SlotCoolDown> gauges;
    HoverFade fade;

    ScreenAnimationList commandAnimation; // of the last command, over its familiar
    uint32_t animationTarget = 0;
};

}
