#include "gui/stageguimodule/quests/QuestListDlg.h"

#include "gui/core/Column.h"
#include "gui/stageguimodule/quests/QuestGlobal.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

constexpr int MissionMessage = 3;
constexpr auto List = L"/TabControl/Quests/MyQuestList.TListBox";

CQuestListDlg::CQuestListDlg(StageGUIBase& gui, CDetailQuestDlg& details, CQuestProgressDlg& tracker)
    : StageDialog(gui, L"QuestList",
          {
              {L"/Detail.Button", On::Click, [this] { OpenDetail(); }},
              {List, On::Change, [this] { ShowObjectives(); }},
          }),
      details(details), tracker(tracker),
      rows(At(List), L"TListBox/QuestListInfoItem",
          {
              {L"", On::Click, [this](const Row& row) { Fold(row); }},
              {L"", On::DoubleClick, [this](const Row& row) { row.quest ? OpenDetail() : Fold(row); }},
              {L"/Tracked", On::Change, [this](const Row& row) { Tick(row); }},
          }) {
    View mission = At(L"/TabControl/Mission/MissionText.Text");
    mission.SetText(LocalizeText(state.place.info->MissionDescription));
    Hear(state.notices.message, [mission](int kind, const std::wstring& text) {
        if (kind == MissionMessage) mission.SetText(text);
    });
    Hear(gui.commands[L"MissionInfo"], [this](const auto&) {
        At(L"/TabControl").ChooseIndex(0);
        Toggle();
    });
    Watch(state.quests.changed);
    Watch(tracker.tickedChanged);
    CloseOnEsc();
}

void CQuestListDlg::Refresh() {
    const auto& working = state.quests.GetWorkingQuests();
    std::map<std::wstring, std::vector<const QuestSystem::QuestInfo*>> groups;
    for (const auto& [hash, quest] : working) groups[LocalizeText(quest.displayInfo->Category)].push_back(&quest);
    filling = true;
    rows.Fill([&] {
        for (const auto& [category, quests] : groups) {
            AddRow(category, nullptr);
            if (folded.contains(category)) continue;
            for (const auto* quest : quests) AddRow(category, quest);
        }
    });
    filling = false;
    At(L"/QuestCount.Text").SetText(Format(L"(%d/%d)", working.size(), QuestSystem::MostQuests));
    ShowObjectives();
}

// Without a quest it is the heading.
void CQuestListDlg::AddRow(const std::wstring& category, const QuestSystem::QuestInfo* quest) {
    View row = rows.Add({category, quest ? quest->hash : 0}), tick = row.At(L"/Tracked");
    row.At(L"/Heading").SetVisible(!quest);
    row.At(L"/Fold").SetImage(quest ? L"" : folded.contains(category) ? L"Mirvo/glyph-right" : L"Mirvo/glyph-down");
    row.At(L"/Title").SetText(quest ? quest->GetTitle() : category);
    row.At(L"/Title").SetColor(quest ? 0xFFFFFFFF : 0xFFECD39A);
    row.At(L"/State").SetText(quest ? GetQuestStateText(quest->state) : L"");
    row.SetTooltip(quest ? GetQuestRewardText(*quest) : L"");
    tick.SetVisible(quest);
    if (!quest) return;
    row.At(L"/State").SetColor(GetQuestStateColor(quest->state));
    tick.SetSelected(tracker.IsTicked(quest->hash));
    tick.SetTooltip(LocalizeText(L"$UI.Global.Label.QuestListDlg_CheckBoxExplain$"));
}

const QuestSystem::QuestInfo* CQuestListDlg::GetSelectedQuest() const {
    return state.quests.GetQuest(rows.GetSelected().value_or(Row()).quest);
}

void CQuestListDlg::ShowObjectives() {
    if (filling) return;
    const auto* quest = GetSelectedQuest();
    Column column(0);
    column.AddText(At(L"/Objective/Lines"), quest ? GetQuestObjectiveText(*quest, state.inventory) : L"", 4);
    column.AddText(
        At(L"/Objective/Task"), quest ? LocalizeText(quest->displayInfo->ClearConditionDescription) : L"", 6);
    if (quest) At(L"/Objective/Lines").SetColor(GetQuestStateColor(quest->state));
}

void CQuestListDlg::Fold(const Row& row) {
    if (row.quest) return;
    if (!folded.erase(row.category)) folded.insert(row.category);
    rows.Unselect();
    Invalidate();
}

void CQuestListDlg::Tick(const Row& row) {
    if (filling) return;
    rows.Select(row);
    tracker.SetTicked(row.quest, rows.Find(row).At(L"/Tracked").IsSelected());
}

void CQuestListDlg::OpenDetail() {
    if (const auto* quest = GetSelectedQuest()) details.OpenQuestDetail(quest->hash, CDetailQuestDlg::FromList);
    else state.notices.Box(L"Stage_NotSelectQuest");
}

}
