/*
 * Lays out the skills of the player's class in tabs and cells, and turns clicks into use, dragging
 * and level requests. A refresh rebuilds the pages if the class has changed, copies the chosen
 * page and redraws the cells from it; slots and click handlers read that copy by cell index.
 * Virtual methods supply the levels, the points and the cell button's action, so a subclass can
 * show other numbers in the same table. While state.doing.resettingSkills is set, skills can be
 * neither used nor dragged.
 */
#include "gui/stageguimodule/skills/SkillDlg.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/drawing/UiTables.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

// Grey for level 0, white below the maximum, gold from the maximum on: with a maximum of 10, level
// 9 is white and 10 gold.
static uint32_t GetLevelColor(int level, int most) {
    return !level ? 0xFF8FA3A8 : level < most ? 0xFFFFFFFF : 0xFFFFBA45;
}

SkillTable::SkillTable(
    StageGUIBase& gui, const std::wstring& layout, std::wstring buttonName, const std::vector<Binding>& bindings)
    : StageDialog(gui, layout, bindings), button(std::move(buttonName)) {
    At(L"/Tab").Bind(On::Change, [this] {
        At(L"/Cells").SetValue(0);
        Invalidate();
    });
    for (size_t i = 0; i < Cells; ++i) {
        // Wraps an action so that it looks its skill up when it runs, not when it is bound. The
        // handlers therefore stay right after a change of tab, and do nothing on an empty cell.
        auto withSkill = [this, i](auto act) {
            return [this, i, act] {
                if (page[i]) act(*page[i]);
            };
        };
        View cell = At(Format(L"/Cells/Cell%d", i));
        // Both buttons start hidden; Refresh shows only the one named by the subclass.
        for (const wchar_t* either : {L"/Plus", L"/Minus"}) cell.At(either).SetVisible(false);
        cell.At(button).Bind(On::Click, withSkill([this](const Group& skill) { OnCellButton(skill); }));
        slots.emplace_back(
            cell.At(L"/Slot"), [this, i] { return GetContent(i); },
            Slot::Handlers{.pick = withSkill([this](const Group& skill) { Pick(skill); }),
                .use = withSkill([this](const Group& skill) { Use(skill); })});
    }
    Watch(state.skills.changed);
}

void SkillTable::InitPlayerClass() {
    // Set before the lookup, so that a class without display data is logged once and not at every
    // refresh. Its pages stay empty.
    classType = state.player.classType;
    pages = {};
    At(L"/Tab").ClearChoices();
    const auto* look = Find(MirvoBase::DisplayDatabase::Instance().CharacterInfos, uint32_t(*classType));
    if (!look)
        return Log(Level::Data, L"Skill Slot Setting Failed, Can not found Characater info ClassType : %d", *classType);
    for (const auto& [key, category] : GetUiTable<StringIndexTable>(look->SkillCategoryFile) | std::views::take(Tabs))
        AddTab(category.WString);
    At(L"/Tab").ChooseIndex(0);
    Log(Level::Info, L"class type %d", *classType);

    auto categories = state.skills.GetCategories();
    for (const Group& skill : state.skills.GetGroups()) {
        const auto* category = Database::Info::FindNamed(categories, skill.Category.hash);
        const auto* cell = Find(GetUiTable<SkillPosInfos>(look->SkillSlptPositionFile), skill.Name.text);
        if (!category) continue;
        // The cast makes a negative position huge, so one comparison rejects both ends. A skill
        // with Order 1 and Pos 4 lands in pages[1][4]. The pages keep pointers, so the groups must
        // outlive them.
        if (cell && category->Order < Tabs && size_t(cell->Pos) < Cells) pages[category->Order][cell->Pos] = &skill;
        else Log(Level::Trace, L"GUI: Warning can not found skill slot position %s", skill.Name.text);
    }
}

void SkillTable::AddTab(const std::wstring& category) {
    View tabs = At(L"/Tab");
    int index = tabs.CountChoices();
    // These two categories share their names among the classes; others carry the class number. For
    // class 3, "fire" gives $SkillsCategory.Category_3_fire$.
    bool common = category == L"buff" || category == L"passive";
    std::wstring name = common ? category : Format(L"%d_%s", *classType, category);
    tabs.AddChoice(LocalizeText(Format(L"$SkillsCategory.Category_%s$", name)), index);
    tabs.GetTabButton(index).SetTooltip(LocalizeText(
        Format(L"$UI.Global.ToolTipLabel.SkillCategory_%s_%s_Label$", Constants::GetClassStr(*classType), category)));
}

void SkillTable::Refresh() {
    // classType starts empty, so the first refresh with a known class fills the pages.
    if (classType != state.player.classType) InitPlayerClass();
    // With no tab chosen the index may be negative, and the first page is taken.
    page = pages[size_t(std::max(At(L"/Tab").GetChoiceIndex(), 0))];
    for (size_t i = 0; i < Cells; ++i) {
        const Group* skill = page[i];
        View cell = At(Format(L"/Cells/Cell%d", i));
        cell.SetColor(skill ? 0x9934525E : 0x2E34525E);
        for (const std::wstring& part : {button, {L"/Slot"}, {L"/Level"}}) cell.At(part).SetVisible(skill);
        if (!skill) continue;
        int plus = state.skills.GetPlusLevel(skill->Name.hash);
        // Level 3 of 10 with a plus of 2 reads "3/10+2"; a plus of 0 adds nothing.
        cell.At(L"/Level").SetText(
            Format(L"%d/%d", GetLevel(*skill), skill->CommonerMaxLv) + (plus ? Format(L"%+d", plus) : L""));
        cell.At(L"/Level").SetColor(plus > 0 ? 0xFFC6E85A : GetLevelColor(GetLevel(*skill), skill->CommonerMaxLv));
        cell.At(button).SetEnabled(IsButtonEnabled(*skill));
    }
    At(L"/Points").SetText(std::to_wstring(GetSkillPoint()));
}

SlotContent SkillTable::GetContent(size_t cell) const {
    const Group* skill = page[cell];
    if (!skill) return {};
    // Marks the skills that can be raised now, but not during a reset.
    return {.skill = skill,
        .skillLevel = GetLevel(*skill),
        .classType = state.player.classType,
        .selected = state.skills.CanLevelUp(skill->Name.hash) && !state.doing.resettingSkills,
        .coolDown = state.skills.GetCoolDown(skill->Name.hash)};
}

// Only a learnt, active skill can be dragged. The level is the virtual one, as the table shows it.
void SkillTable::Pick(const Group& skill) {
    if (SkillBook::IsPassive(skill) || state.doing.resettingSkills || GetLevel(skill) <= 0) return;
    Cursor::Begin({.source = Drag::Skill, .id = skill.Name.hash, .image = GetSkillImage(skill)});
}

void SkillTable::Use(const Group& skill) {
    if (!SkillBook::IsPassive(skill) && !state.doing.resettingSkills) state.skills.CheckUseSkill(skill.Name.hash);
}

SkillDlg::SkillDlg(StageGUIBase& gui) : SkillTable(gui, L"MirvoSkillPopup", L"/Plus") {
    Hear(gui.commands[L"MagicInfo"], [this](const auto&) {
        if (state.doing.resettingSkills) state.notices.Box(L"Stage_OpenSkillPopup_NowSkillReSet");
        else Toggle();
    });
    // Closes the window once a reset begins, so that both tables are not open together.
    Hear(gui.updated, [this] {
        if (state.doing.resettingSkills) Hide();
    });
}

void SkillDlg::OnCellButton(const Group& skill) {
    // A click while the cursor carries something must not spend a point.
    if (!Cursor::Get()) state.skills.RequestSetSkillLevel(skill.Name.hash);
}

SkillPlusButton::SkillPlusButton(StageGUIBase& gui)
    : StageDialog(gui, L"MainSkillPlusButton", {{L"", On::Click, [&gui] { gui.ProcessCommand(L"MagicInfo"); }}}) {
    // Level-ups of other players arrive here too, hence the test for the local one. The |= keeps
    // an earlier reminder alive; the flag lives in the session, not in this button.
    Hear(state.objects.levelUp,
        [this](const PlayerData& player, bool story) { isNew |= story && state.objects.IsLocal(player.serial); });
    Hear(gui.commands[L"MagicInfo"], [this](const auto&) { isNew = false; });
}

void SkillPlusButton::Update(float) {
    // At a campfire the mission's end does not hide the button.
    bool resultShown = state.mission.ended && !state.mission.campfire;
    GetRoot().SetVisible(isNew && state.skills.points > 0 && !state.doing.shopping && !resultShown);
}

}
