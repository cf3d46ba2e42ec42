/*
 * Keeps up to five ticked quests in view with their progress. The ticks live in the session's
 * hero, while shown holds those of them that the quest system knows at present. Each change of the
 * ticks raises tickedChanged, which leads to Rebuild and from there to a redraw or to hiding the
 * window.
 */
#include "gui/stageguimodule/quests/QuestProgressDlg.h"

#include "gui/core/Column.h"
#include "gui/stageguimodule/quests/QuestGlobal.h"
#include "net/protocol/stage/Quests.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CQuestProgressDlg::CQuestProgressDlg(StageGUIBase& gui)
    : StageDialog(gui, L"QuestProgressDlg", {{L"/Close", On::Click, [this] { ClearTicked(); }}}),
      ticked(state.session.hero.tickedQuests) {
    for (size_t i = 0; i < MostTicked; ++i)
        At(Format(L"/Quest%d", i)).Bind(On::RightClick, [this, i] {
            // The slots are bound once for good, so a click may meet one that is empty now.
            if (i < shown.size()) SetTicked(shown[i], false);
        });
    Hear(state.quests.completed, [this](const auto& quest) { SetTicked(quest.hash, false); });
    Receive<FromServer::Quest::Drop>([this](const auto& m) { SetTicked(m.QuestHash, false); });
    Hear(state.quests.changed, [this] { Rebuild(); });
    Hear(tickedChanged, [this] { Rebuild(); });
}

bool CQuestProgressDlg::IsTicked(uint32_t quest) const { return std::ranges::count(ticked, quest); }

void CQuestProgressDlg::SetTicked(uint32_t quest, bool on) {
    // Keeps a quest from being listed twice, and spares the signal when nothing changes.
    if (IsTicked(quest) == on) return;
    if (on) ticked.push_back(quest);
    else std::erase(ticked, quest);
    // New ones go to the end, so a sixth pushes out the first.
    if (ticked.size() > MostTicked) ticked.erase(ticked.begin());
    tickedChanged();
}

void CQuestProgressDlg::ClearTicked() {
    ticked.clear();
    tickedChanged();
}

void CQuestProgressDlg::Rebuild() {
    shown = ticked;
    // Only the copy is thinned out; the tick itself remains and shows again once the quest is
    // known.
    std::erase_if(shown, [this](uint32_t quest) { return !state.quests.GetQuest(quest); });
    Invalidate();
    if (shown.empty()) Hide();
    else GetRoot().SetVisible(true); // unlike Show, behind the other windows
}

void CQuestProgressDlg::Refresh() {
    Column column(22);
    // Goes through all five slots, so that those no longer used lose their old text.
    for (size_t i = 0; i < MostTicked; ++i) {
        View title = At(Format(L"/Quest%d", i)), lines = At(Format(L"/Lines%d", i));
        const auto* quest = i < shown.size() ? state.quests.GetQuest(shown[i]) : nullptr;
        column.AddText(title, quest ? Format(L"%s (%s)", quest->GetTitle(), GetQuestStateText(quest->state)) : L"", 5);
        column.AddText(lines, quest ? GetQuestObjectiveText(*quest, state.inventory) : L"", 1);
        if (!quest) continue;
        title.SetColor(quest->state == QuestSystem::Succeeded ? 0xFFFFFF00 : 0xFFFFFFFF);
        title.SetTooltip(GetQuestRewardText(*quest));
        lines.SetColor(GetQuestStateColor(quest->state));
    }
    GetRoot().SetSize(GetRoot().GetSize().x, column.GetBottom() + 9);
}

void CQuestProgressDlg::Update(float seconds) {
    if (IsVisible()) fade.Update(GetRoot(), seconds);
}

}
