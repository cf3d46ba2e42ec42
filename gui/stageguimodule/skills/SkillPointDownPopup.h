#pragma once

#include "gui/clientlogic/item/Inventory.h"
#include "gui/stageguimodule/skills/SkillDlg.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What the items do that give skill points back: a level for each of a stack, chosen here, or all at once.
class SkillPointDownPopup : public SkillTable {
public:
    explicit SkillPointDownPopup(StageGUIBase& gui);
    void Hide() override;

private:
    bool MayReset();
    void Open(const HeldItem& used);
    void AskResetAll(const HeldItem& used);

    void Refresh() override;
    int GetLevel(const Group& skill) const override;
    int GetSkillPoint() const override { return state.skills.points + int(lowered.size()); }
    int GetRemaining() const { return item.stack.count - int(lowered.size()); }
    bool IsButtonEnabled(const Group& skill) const override { return GetRemaining() > 0 && GetLevel(skill) > 0; }
    void OnCellButton(const Group& skill) override;

    void Reset();
    void Confirm();
    void Commit();

    HeldItem item;
    std::vector<uint32_t> lowered; // a group for each level
};

}
