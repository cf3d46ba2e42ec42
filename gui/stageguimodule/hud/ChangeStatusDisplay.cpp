/*
 * Compares the player's values before a change with those of now and shows the differences as rows
 * of a panel. Each statusChanged event throws the old rows away, builds new ones and sets elapsed
 * back to zero. Update then moves, holds and fades the panel by that one clock and hides it at the
 * end. The event has to come after state.player holds the new values, since these are read there.
 */
#include "gui/stageguimodule/hud/ChangeStatusDisplay.h"

#include "base/Find.h"
#include "gui/clientlogic/SkillBook.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr float RowHeight = 18, Margin = 6;

ChangeStatusDisplay::ChangeStatusDisplay(StageGUIBase& gui) : StageDialog(gui, L"ChangeStatusDisplay") {
    Hear(state.player.statusChanged, [this](const auto& before) { Compare(before); });
}

void ChangeStatusDisplay::Compare(const LocalPlayerData::Before& before) {
    constexpr size_t FirstRate = 10;
    // The list is emptied before any row is added, because AddEntry takes a row's place from
    // entries.size().
    for (View entry : std::exchange(entries, {})) entry.Destroy();
    StatusLines now = state.player.GetStatusLineValues();
    for (size_t line = 0; line < now.size(); ++line)
        AddEntry(GetStatusLabel(line), now[line] - before.lines[line], line >= FirstRate);
    for (const SkillBook::Group& skill : state.skills.GetGroups())
        AddEntry(
            Locale::LocalizeText(skill.DisplayName), FindOrEmpty(state.player.status.skillLevelBonus, skill.Name.hash) -
                                                         FindOrEmpty(before.skillLevelBonus, skill.Name.hash));

    View panel = At(L"/Panel");
    // Three rows make a height of 3 * 18 + 2 * 6 = 66.
    panel.SetSize(panel.GetSize().x, float(entries.size()) * RowHeight + 2 * Margin);
    elapsed = 0;
    entries.empty() ? Hide() : Show();
}

void ChangeStatusDisplay::AddEntry(const std::wstring& name, int change, bool asArrow) {
    if (!change) return;
    View entry = At(L"/Panel").Add(L"ChangeStatusInfo.layout"), value = entry.At(L"/Value");
    entry.SetPosition(10, Margin + float(entries.size()) * RowHeight);
    entry.SetText(name);
    value.SetText(asArrow ? LabelText(change > 0 ? L"UpArrow" : L"DownArrow") : Format(L"%+d", change));
    for (View part : {entry, value}) part.SetColor(change > 0 ? 0xFFFFD24A : 0xFFFF6A4D);
    entries.push_back(entry);
}

void ChangeStatusDisplay::Update(float seconds) {
    constexpr float SlideIn = 0.5f, Hold = 4, FadeOut = 0.3f, Way = 15, LowAlpha = 0.3f;
    if (!IsVisible()) return;
    elapsed += seconds;
    // After 0.25 s come is 0.5: the panel is 7.5 to the right with alpha 0.65. Gone leaves zero at
    // 4.5 s and reaches 1 at 4.8 s.
    float come = std::min(elapsed / SlideIn, 1.f), gone = std::max((elapsed - SlideIn - Hold) / FadeOut, 0.f);
    At(L"/Panel").SetPosition(Way * (1 - come), 0);
    GetRoot().SetAlpha(std::lerp(LowAlpha, 1.f, come - gone));
    if (gone >= 1) Hide();
}

}
