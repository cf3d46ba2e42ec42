/*
 * Shows the quests being worked on, grouped under headings that fold, with the objectives of the
 * selected one below. Refresh builds the rows from the quest system and the folded set, and
 * FillRow draws each of them. Ticks are not kept here but in the tracker, whose signal brings a
 * refresh. Headings and quests share one row type, and a quest hash of 0 marks the heading.
 */
#include "gui/stageguimodule/quests/QuestListDlg.h"

#include "gui/core/Column.h"
#include "gui/stageguimodule/quests/QuestGlobal.h"
#include "net/protocol/stage/Display.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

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
              {L"/Tracked", On::Click, [this](const Row& row) { Tick(row); }},
          }) {
    View mission = At(L"/TabControl/Mission/MissionText.Text");
    mission.SetText(LocalizeText(state.place.info->MissionDescription));
    // Later mission messages from the server replace the description that the stage came with.
    Hear(state.notices.message, [mission](int kind, const std::wstring& text) {
        if (kind == FromServer::DisplayText::Mission) mission.SetText(text);
    });
    Hear(gui.commands[L"MissionInfo"], [this](const auto&) {
        At(L"/TabControl").ChooseIndex(0);
        Toggle();
    });
    Watch(state.quests.changed);
    // Ticks can also be taken away in the tracker's own window, and the boxes here must follow.
    Watch(tracker.tickedChanged);
}

void CQuestListDlg::Refresh() {
    const auto& working = state.quests.GetWorkingQuests();
    // The map sorts the groups by their translated names. The first quest of a category brings its
    // heading, and a folded category keeps only that. Two quests in one category and one in
    // another make five rows; folding the first leaves three.
    std::map<std::wstring, std::vector<Row>> groups;
    for (const auto& [hash, quest] : working) {
        std::wstring category = LocalizeText(quest.displayInfo->Category);
        auto& group = groups.try_emplace(category, std::vector{Row{category}}).first->second;
        if (!folded.contains(category)) group.push_back({category, hash});
    }
    auto shown = groups | std::views::values | std::views::join;
    rows.Show(shown, std::identity(), [this](View view, const Row& row) { FillRow(view, row); });
    // Counts the quests themselves, so folding does not change the number.
    At(L"/QuestCount.Text").SetText(Format(L"(%d/%d)", working.size(), QuestSystem::MostQuests));
    ShowObjectives();
}

void CQuestListDlg::FillRow(View view, const Row& row) const {
    // Finds nothing for a heading, and the parts that belong to a quest are then emptied or
    // hidden, in case the view showed one before.
    const auto* quest = state.quests.GetQuest(row.quest);
    View tick = view.At(L"/Tracked");
    view.At(L"/Heading").SetVisible(!quest);
    view.At(L"/Fold").SetImage(quest                           ? L""
                               : folded.contains(row.category) ? L"Mirvo/glyph-right"
                                                               : L"Mirvo/glyph-down");
    view.At(L"/Title").SetText(quest ? quest->GetTitle() : row.category);
    view.At(L"/Title").SetColor(quest ? 0xFFFFFFFF : 0xFFECD39A);
    view.At(L"/State").SetText(quest ? GetQuestStateText(quest->state) : L"");
    view.SetTooltip(quest ? GetQuestRewardText(*quest) : L"");
    tick.SetVisible(quest);
    if (!quest) return;
    view.At(L"/State").SetColor(GetQuestStateColor(quest->state));
    tick.SetSelected(tracker.IsTicked(quest->hash));
    tick.SetTooltip(LabelText(L"QuestListDlg_CheckBoxExplain"));
}

const QuestSystem::QuestInfo* CQuestListDlg::GetSelectedQuest() const {
    // Without a selection an empty row stands in; its hash is 0, so the answer is null, as for a
    // heading.
    return state.quests.GetQuest(rows.GetSelected().value_or(Row()).quest);
}

void CQuestListDlg::ShowObjectives() {
    const auto* quest = GetSelectedQuest();
    Column column(0);
    // Both texts are set even without a quest, which clears what the last selection left.
    column.AddText(At(L"/Objective/Lines"), quest ? GetQuestObjectiveText(*quest, state.inventory) : L"", 4);
    column.AddText(
        At(L"/Objective/Task"), quest ? LocalizeText(quest->displayInfo->ClearConditionDescription) : L"", 6);
    if (quest) At(L"/Objective/Lines").SetColor(GetQuestStateColor(quest->state));
}

void CQuestListDlg::Fold(const Row& row) {
    if (row.quest) return;
    // Erase returns 0 if the category was not folded, and only then is it inserted. The selection
    // goes too, since a chosen quest may vanish with the fold.
    if (!folded.erase(row.category)) folded.insert(row.category);
    rows.Unselect();
    Invalidate();
}

void CQuestListDlg::Tick(const Row& row) {
    // Ticking the box also selects its row.
    rows.Select(row);
    tracker.SetTicked(row.quest, !tracker.IsTicked(row.quest));
}

void CQuestListDlg::OpenDetail() {
    if (const auto* quest = GetSelectedQuest()) details.OpenQuestDetail(quest->hash, CDetailQuestDlg::FromList);
    else state.notices.Box(L"Stage_NotSelectQuest");
}

}
