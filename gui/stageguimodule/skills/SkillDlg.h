#pragma once

#include "gui/clientlogic/SkillBook.h"
#include "gui/slots/Slot.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The skills of the player's class, a tab for each category and a cell with a button for each skill.
class SkillTable : public StageDialog {
protected:
    using Group = SkillBook::Group;

    // The cells show the button of this name.
    SkillTable(StageGUIBase& gui, const std::wstring& layout, std::wstring button, const std::vector<Binding>& = {});
    void Refresh() override;

    virtual int GetLevel(const Group& skill) const { return state.skills.GetLevel(skill.Name.hash); }
    virtual int GetSkillPoint() const { return state.skills.points; }
    virtual bool IsButtonEnabled(const Group& skill) const = 0;
    virtual void OnCellButton(const Group& skill) = 0;

private:
    static constexpr size_t Tabs = 5, Cells = 12;
    using Page = std::array<const Group*, Cells>;

    void InitPlayerClass();
    void AddTab(const std::wstring& category);
    SlotContent GetContent(size_t cell) const;
    void Pick(const Group& skill);
    void Use(const Group& skill);

    const std::wstring button;
    std::optional<int> classType;
    std::array<Page, Tabs> pages{};
    Page page{};
    std::deque<Slot> slots;
};

// Where skills are learnt, used, and picked up for the quick slots.
class SkillDlg : public SkillTable {
public:
    explicit SkillDlg(StageGUIBase& gui);

private:
    bool IsButtonEnabled(const Group& skill) const override { return state.skills.CanLevelUp(skill.Name.hash); }
    void OnCellButton(const Group& skill) override;
};

// Reminds of the point that came with a new level, until the skills are opened.
class SkillPlusButton : public StageDialog {
public:
    explicit SkillPlusButton(StageGUIBase& gui);
    void Update(float) override;

private:
    bool& isNew = state.session.hero.newSkillPoints;
};

}
