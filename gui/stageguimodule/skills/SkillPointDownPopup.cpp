/*
 * Lets the player choose skill levels to give back, one for each item of the stack used. The
 * choices gather in lowered, and the overridden level and point getters make the table show the
 * outcome beforehand. Nothing is sent until Confirm has asked and Commit uses the item. The item
 * that resets everything skips the table and only asks.
 */
#include "gui/stageguimodule/skills/SkillPointDownPopup.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

SkillPointDownPopup::SkillPointDownPopup(StageGUIBase& gui)
    : SkillTable(gui, L"MirvoSkillPointDownPopup", L"/Minus",
          {
              {L"/ResetButton", On::Click, [this] { Reset(); }},
              {L"/LeftButton", On::Click, [this] { Confirm(); }},
              {L"", On::Yes, [this] { Confirm(); }},
              {L"/RightButton", On::Click, [this] { Hide(); }},
              {L"", On::Cancel, [this] { Hide(); }},
          }) {
    Hear(state.inventory.uses[L"SkillReset"], [this](const HeldItem& used) { Open(used); });
    Hear(state.inventory.uses[L"SkillResetAll"], [this](const HeldItem& used) { AskResetAll(used); });
    Hear(gui.updated, [this] {
        if (state.doing.shopping) Hide();
    });
}

bool SkillPointDownPopup::MayReset() {
    if (!state.place.IsSquare()) state.notices.Box(L"Stage_UseReSetSkillItem_Failed_UseOnlySquare");
    return state.place.IsSquare();
}

void SkillPointDownPopup::Open(const HeldItem& used) {
    if (!MayReset()) return;
    item = used;
    lowered.clear();
    Show();
    // Follows the real visibility, so the flag is not left set if the window did not open.
    state.doing.resettingSkills = IsVisible();
}

void SkillPointDownPopup::Hide() {
    // The update handler calls this repeatedly while shopping, so a hidden window must leave the
    // flag and the questions alone.
    if (!IsVisible()) return;
    state.doing.resettingSkills = false;
    CloseQuestions();
    SkillTable::Hide();
}

void SkillPointDownPopup::AskResetAll(const HeldItem& used) {
    if (!MayReset()) return;
    // The item is captured by copy because the answer comes later; whether anything is learnt is
    // tested only then.
    Ask(Message(L"Stage_Ask_UseEveryReSetSkillItem"), [this, used] {
        if (state.skills.HasLearnedAny()) WhenFree([=, this] { state.inventory.UseItemEx(used); });
        else state.notices.Box(L"Stage_ReSetSkill_Failed_HaveNotSkill");
    });
}

void SkillPointDownPopup::Refresh() {
    SkillTable::Refresh();
    At(L"/DownSkillPoint").SetText(std::to_wstring(GetRemaining()));
}

int SkillPointDownPopup::GetLevel(const Group& skill) const {
    // A skill of level 5 that is twice in lowered shows as 3.
    return SkillTable::GetLevel(skill) - int(std::ranges::count(lowered, skill.Name.hash));
}

void SkillPointDownPopup::OnCellButton(const Group& skill) {
    if (!IsButtonEnabled(skill)) return;
    // Levels that come from a plus cannot be given back: level 5 with a plus of 2 can be lowered
    // three times, then is refused at 2.
    if (GetLevel(skill) <= state.skills.GetPlusLevel(skill.Name.hash))
        return state.notices.Box(L"SkillPointDown_Failed_HaveNotSkillLevel");
    lowered.push_back(skill.Name.hash);
    Invalidate();
}

void SkillPointDownPopup::Reset() {
    lowered.clear();
    Invalidate();
}

void SkillPointDownPopup::Confirm() {
    if (lowered.empty()) state.notices.Box(L"SkillPointDown_Failed_NonSelectSkill");
    else Ask(Message(L"SkillPointDown_Ask_UseItem"), [this] { WhenFree([this] { Commit(); }); });
}

void SkillPointDownPopup::Commit() {
    // The window may have closed while the request waited its turn.
    if (!IsVisible()) return;
    std::vector<std::wstring> groups;
    // A skill lowered twice is listed twice, once for each level. If the use fails, the window and
    // the choices stay.
    for (uint32_t hash : lowered) groups.push_back(std::to_wstring(hash));
    if (!state.inventory.UseItemEx(item, groups)) return state.notices.Box(L"Stage_ReSetSkill_Failed_IsNotUseCashItem");
    Hide();
    state.notices.Box(L"Stage_ReSetSkill_Success_UseItem");
}

}
