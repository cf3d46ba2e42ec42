/*
 * Turns a quest's data into the texts, colours and picture names that the quest windows show. Most
 * functions depend only on their arguments and the translated labels; the reward and objective
 * texts also look up items in the database, and the objectives count what the inventory holds.
 * QuestHeading::Show puts several of them together to fill one heading.
 */
#include "gui/stageguimodule/quests/QuestGlobal.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/Notices.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/core/ToolTip.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using ClientLogic::Item::GetItemDisplayName, Database::DatabaseInstance, Locale::LocalizeText;

// All three parts are written, even those that are zero.
static std::wstring Coins(uint32_t money) {
    auto [gold, silver, copper] = SplitMoney(money);
    return Format(L"%d[%s] %d[%s] %d[%s]", gold, LabelText(L"QuestGlobal_Gold"), silver,
        LabelText(L"QuestGlobal_Silver"), copper, LabelText(L"QuestGlobal_Cooper"));
}

// Pictures count from 1: type 0 gives QuestIcon01 and type 11 gives QuestIcon12.
std::wstring GetQuestIconName(uint8_t type) {
    return type < 12 ? Format(L"AdventureBackdrop/QuestIcon%02d", type + 1) : L"";
}

// State 0 takes label 2, since label 1 belongs to the filter that shows all. Past Failed the quest
// is not being worked on, and acceptable decides.
std::wstring GetQuestStateText(uint8_t state, bool acceptable) {
    if (state <= QuestSystem::Failed) return LabelText(Format(L"CNpcQuestDlg_ComboText%d", state + 2));
    return LabelText(acceptable ? L"QuestGlobal_AcceptQuest" : L"QuestGlobal_NotAcceptQuest");
}

// The colours stand in the order of the states, and the comparison with Failed keeps the index
// inside the table.
uint32_t GetQuestStateColor(uint8_t state, bool acceptable) {
    constexpr uint32_t Colors[] = {0xFF33FF00, 0xFFFFFF00, 0xFFFF3300};
    return state <= QuestSystem::Failed ? Colors[state] : acceptable ? 0xFFFFFFFF : 0xFFFF0000;
}

uint32_t GetAcceptColor(bool acceptable) { return acceptable ? 0xFF33FF00 : 0xFFFF0000; }

std::wstring GetRepeatText(bool repeatable) { return repeatable ? LabelText(L"QuestGlobal_RepeatQuest") : L""; }

std::wstring GetOptimumLevelText(const QuestSystem::QuestInfo& quest) {
    return Format(L"%s : Lv.%d %s", LabelText(L"QuestGlobal_OptimumLevel"), quest.info->AcceptCondition.Level,
        LabelText(L"QuestGlobal_OptimumLevel2"));
}

std::wstring GetQuestRewardText(const QuestSystem::QuestInfo& quest) {
    const auto& reward = quest.info->CompleteReward;
    std::wstring text;
    // Item lines end in a line break of their own, so the one added here leaves an empty line
    // between paragraphs, but none at the top.
    auto paragraph = [&](const std::wstring& start) { text += (text.empty() ? L"" : L"\n") + start; };
    auto list = [&](const wchar_t* title, const auto& items, bool all) {
        if (!items.empty()) paragraph(L'[' + LabelText(title) + L"]\n");
        for (const auto& item : items) {
            // Items marked TakeAway are left out of the fixed rewards, yet stay in the list to
            // choose from.
            if (item.TakeAway && !all) continue;
            const auto* info = DatabaseInstance().itemInfoManager.Retrieve(item.ItemHash);
            if (!info) Log(Level::Error, L"GetQuestRewardText::can not found item = %d", item.ItemHash);
            else text += GetItemDisplayName(*info) + (item.Count > 1 ? Format(L"[%d]\n", item.Count) : L"\n");
        }
    };
    list(L"DetailQuestDlg_RewardBtn", reward.Items, false);
    list(L"DetailQuestDlg_SelectRewardBtn", reward.SelectableItems, true);
    if (reward.Money > 0) paragraph(Coins(reward.Money) + L'\n');
    // Experience is only mentioned, without its amount.
    if (reward.Exp) paragraph(LabelText(L"RewardQuestDlg_ExistExpRewatd"));
    return text;
}

std::wstring GetQuestObjectiveText(const QuestSystem::QuestInfo& quest, const Inventory& inventory) {
    std::wstring text;
    auto progress = [&](const std::wstring& name, uint32_t count, uint32_t goal) {
        // The count is capped at the goal: 12 of 10 reads 10 / 10.
        text += Format(L"[%s] %d / %d\n", name, std::min(count, goal), goal);
    };
    for (size_t i = 0; const auto& [type, goal] : quest.info->Objectives) {
        // The index moves on before a nameless objective is skipped, so the others keep their own
        // counts: if the first is skipped, the second still reads params[1].
        uint32_t count = quest.params[i++];
        std::wstring name = type.empty() ? L"" : GetObjectName(goal.Targets);
        if (name.empty()) continue;
        if (type == L"ProtectNpc") text += L'[' + name + L']' + LabelText(L"QuestGlobal_ProtectNpcTypeMsg") + L'\n';
        else progress(name, quest.state == QuestSystem::Succeeded ? goal.Count : count, goal.Count);
    }

    const auto& needed = quest.info->CompleteCondition;
    for (const auto& [item, count] : needed.Items)
        if (const auto* info = DatabaseInstance().itemInfoManager.Retrieve(item))
            progress(GetItemDisplayName(*info), inventory.GetItemCount(item), count);
    // A level of 1 or less, or of exactly 99, gets no line.
    for (auto [label, level] :
        {std::pair(L"QuestGlobal_ObjectLevel", needed.Level), {L"QuestGlobal_ObjectPvpLevel", needed.PvpLevel}})
        if (level > 1 && level != 99) text += Format(L"%s[%d]\n", LabelText(label), level);
    if (needed.Life) text += Format(L"%s(%d)\n", LabelText(L"QuestGlobal_ObjectLifeCount"), needed.Life);
    if (needed.Money) text += Format(L"%s(%s)\n", LabelText(L"QuestGlobal_ObjectNeedGold"), Coins(needed.Money));
    return text;
}

void QuestHeading::Show(const QuestSystem::QuestInfo& quest, bool acceptable) const {
    std::wstring topic = LocalizeText(quest.displayInfo->MainTopic), title = quest.GetTitle();
    // A topic that is missing or equal to the title would say nothing new; the title then moves up
    // to the main line, in grey, and the lower line is emptied.
    bool both = !topic.empty() && topic != title;
    icon.SetImage(GetQuestIconName(quest.displayInfo->Type));
    mainTopic.SetText(both ? topic : title);
    mainTopic.SetColor(both ? 0xFFFFFFFF : 0xFFB4B4B4);
    subTopic.SetText(both ? title : L"");
    state.SetText(GetQuestStateText(quest.state, acceptable));
    state.SetColor(GetQuestStateColor(quest.state, acceptable));
    repeatable.SetText(GetRepeatText(quest.info->IsRepeatable()));
}

}
