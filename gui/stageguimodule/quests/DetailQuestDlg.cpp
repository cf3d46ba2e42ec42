/*
 * Shows one quest with its aims, story and rewards, and lets the player accept, drop or complete
 * it. A quest item opens it once the server has answered, OpenSoon after a second; both ways end
 * in OpenQuestDetail, which fills the reward slots and resets the choice. Refresh then sets
 * buttons and heading from the present state, and WriteDown lays out the texts. The button actions
 * go through WhenFree with a copy of the quest's hash, since the window may show another quest by
 * the time they run.
 */
#include "gui/stageguimodule/quests/DetailQuestDlg.h"

#include "gui/clientlogic/item/ItemRules.h"
#include "gui/core/Column.h"
#include "gui/core/ToolTip.h"
#include "gui/stageguimodule/quests/QuestGlobal.h"
#include "net/protocol/stage/Quests.h"
#include "runtime/audio/IAudio.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;
namespace Told = FromServer::Quest;

CDetailQuestDlg::CDetailQuestDlg(StageGUIBase& gui)
    : StageDialog(gui, L"QuestDetails",
          {
              {L"/Close.Button", On::Click, [this] { Hide(); }},
              {L"/Accept.Button", On::Click, [this] { Accept(); }},
              {L"/DropQuest.Button", On::Click, [this] { AskDrop(); }},
              {L"/Complete.Button", On::Click, [this] { Complete(); }},
          }) {
    for (const wchar_t* button : {L"/Accept.Button", L"/DropQuest.Button", L"/Complete.Button"})
        At(button).Bind(On::Click, [&gui] { gui.system.audio->Play(L"Quest", L"Quest_Click"); });
    Hear(state.inventory.uses[L"QuestActivity"], [this](const HeldItem& item) { UseQuestItem(item); });
    Receive<Told::ActivityItem>([this](const auto&) {
        Log(Level::Trace, L"GUI: Send To UseItemEx QuestActiveItem packet");
        state.link.Answered();
        // Emptied before use, so a second answer cannot use the same item again.
        auto item = std::exchange(questItem, {});
        // Once the use is sent, the box stays until ShowDetailWindow or Error comes; otherwise
        // nothing would follow, and it goes at once.
        if (!item || !state.inventory.UseItemEx(*item)) Boxes().Hide(waitBox);
    });
    Receive<Told::ShowDetailWindow>([this](const auto& m) { ShowQuestDetail(m.QuestHash, m.Result); });
    Receive<Told::Error>([this](const auto&) { Boxes().Hide(waitBox); });
    Watch(state.quests.changed);
}

void CDetailQuestDlg::UseQuestItem(const HeldItem& item) {
    const std::wstring& named = ClientLogic::Item::GetItemPropertyText(*item.stack.info, L"QuestHash");
    if (named.empty()) return;
    uint32_t quest = StringUtil::ToUInt(named);
    // A refusal known on this side is shown straight away, and neither a request nor a wait
    // begins.
    if (auto refusal = state.quests.GetAcceptRefusal(quest)) return state.quests.ShowQuestStartError(quest, refusal);
    state.link.Request(ToServer::Quest::ActivityItem{quest});
    // Kept until the server agrees, since the answer does not say which item was used.
    questItem = item;
    waitBox = gui.Ask({.text = LocalizeText(L"$UI.Global.Vote.Vote_Wait_QuestActiveItem$"), .seconds = 15});
}

void CDetailQuestDlg::ShowQuestDetail(uint32_t quest, uint32_t result) {
    Boxes().Hide(waitBox);
    // A result of 0 is success. Codes from 1 up to just below WrongStatus don't open the window,
    // nor does a quest already done or under way; other refusals still show the details.
    const bool isUnknown = result && result < QuestSystem::WrongStatus;
    if (!isUnknown && result != QuestSystem::AlreadyCompleted && result != QuestSystem::AlreadyWorking)
        OpenQuestDetail(quest, FromItem);
    refused = result != 0;
    state.quests.ShowQuestStartError(quest, result);
    state.link.Answered();
}

void CDetailQuestDlg::OpenSoon(uint32_t quest) {
    // 0 stands for nothing waiting. A second call replaces the first and starts the second of
    // delay again.
    next = quest;
    untilNext = 1;
}

void CDetailQuestDlg::Update(float seconds) {
    if (next && (untilNext -= seconds) <= 0) OpenQuestDetail(next, FromNpc);
}

void CDetailQuestDlg::OpenQuestDetail(uint32_t quest, Mode from) {
    // Any opening cancels a waiting one, which would otherwise soon replace what is shown.
    next = 0;
    auto described = state.quests.Describe(quest);
    if (!described) return void(state.notices.box(SystemChatText(L"Stage_WrongQuestInfo")));
    hash = quest;
    mode = from;
    // Lets Refresh tell a quest that has ended meanwhile from one that was not yet accepted.
    wasWorking = state.quests.GetQuest(hash);
    selectedReward = -1;

    std::vector<View> frames;
    // The frames are noted first, because clearing the slots loses the way to them; the slots must
    // be gone before the frames they stand in are destroyed.
    for (const Slot& slot : slots) frames.push_back(slot.GetView());
    slots.clear();
    std::ranges::for_each(frames, &View::Destroy);
    SetRewardItems(At(L"/Info/Items"), described->info->CompleteReward.Items, false);
    SetRewardItems(At(L"/Info/Choices"), described->info->CompleteReward.SelectableItems, true);
    SetMoneyAndExperience(described->info->CompleteReward);
    At(L"/Info").SetValue(0);
    gui.system.audio->Play(L"Quest", L"Quest_Window");
    Show();
}

// Five in a row. A panel without items has no height.
void CDetailQuestDlg::SetRewardItems(
    View panel, const std::vector<QuestSystem::Record::Reward::Item>& items, bool selectable) {
    int place = 0;
    // The index counts skipped items too, because CompleteQuest is given the position in the
    // record. Place counts just the frames drawn, so that no gaps appear.
    for (int index = -1; const auto& item : items) {
        ++index;
        // Fixed rewards marked TakeAway are left out, but a choice is listed regardless.
        if (item.TakeAway && !selectable) continue;
        ItemStack stack = MakeStack(item.ItemHash, std::max<int>(item.Count, 1), item.Instance);
        if (!stack) {
            Log(Level::Error, L"can not found item = %d", item.ItemHash);
            continue;
        }
        View frame = panel.Add(L"Slot/NormalSlotImage");
        // The seventh frame has place 6 and stands at 49, 51: second column, second row.
        frame.SetPosition(float(place % 5 * 41 + 8), float(place / 5 * 44 + 7));
        frame.SetSize(36, 36);
        ++place;
        // Reads selectedReward at each call, so the mark moves with the choice without new slots.
        auto content = [=, this] {
            return SlotContent{.stack = stack,
                .usable = !selectable || state.inventory.IsUsable(stack),
                .selected = selectable && selectedReward == index};
        };
        // A click on a fixed reward leaves the choice as it is.
        auto choose = [=, this] { selectedReward = selectable ? index : selectedReward; };
        slots.emplace_back(frame, content, Slot::Handlers{.click = choose});
    }
    // Seven items take two rows, 44 + 50 = 94 high. WriteDown hides a panel of height 0.
    panel.SetSize(panel.GetSize().x, place ? float((place - 1) / 5 * 44 + 50) : 0);
}

void CDetailQuestDlg::SetMoneyAndExperience(const QuestSystem::Record::Reward& reward) {
    View panel = At(L"/Info/Reward");
    // A negative amount counts as none.
    const auto money = uint64_t(std::max(reward.Money, 0));
    auto [gold, silver, copper] = SplitMoney(money);
    for (const auto& [name, count] :
        {std::pair<std::wstring, uint64_t>{L"/Gold", gold}, {L"/Silver", silver}, {L"/Copper", copper}}) {
        panel.At(name).SetText(std::to_wstring(count));
        // The number and its picture, such as /Gold and /GoldCoin, pale together, and just when
        // there is no money at all: a reward of pure silver leaves the gold 0 bright.
        for (const wchar_t* part : {L"", L"Coin"}) panel.At(name + part).SetAlpha(money ? 1 : 0.4f);
    }
    panel.At(L"/ExpIcon").SetAlpha(reward.Exp ? 1 : 0.4f);
    panel.At(L"/ExpText").SetText(reward.Exp ? LabelText(L"RewardQuestDlg_ExistExpRewatd") : L"");
}

void CDetailQuestDlg::Refresh() {
    bool working = state.quests.GetQuest(hash);
    // The quest was under way when the window opened and has since been completed or dropped, so
    // there is nothing left to show.
    if (wasWorking && !working) return Hide();
    QuestSystem::QuestInfo quest = *state.quests.Describe(hash);
    // For a quest from an item the server's answer decides, otherwise the local rules.
    bool acceptable = mode == FromItem ? !refused : state.quests.IsEnableQuest(hash);
    bool handIn = mode == FromNpc && quest.state == QuestSystem::Succeeded;
    QuestHeading{At(L"/QuestIcon.Image"), At(L"/MainTopic.Text"), At(L"/SubTopic.Text"), At(L"/CurState.Text"),
        At(L"/Repeatable.Text")}
        .Show(quest, acceptable);
    At(L"/Accept.Button").SetVisible(!working);
    At(L"/Accept.Button").SetEnabled(acceptable);
    At(L"/Complete.Button").SetVisible(handIn);
    // A finished quest opened from a non-player offers Complete in place of the drop button;
    // opened from an item it can still be dropped.
    At(L"/DropQuest.Button").SetVisible(working && !handIn);
    WriteDown(quest, acceptable, handIn);
}

// What the quest is about, what it asks for, and the reward, whose slots were filled when the window opened.
void CDetailQuestDlg::WriteDown(const QuestSystem::QuestInfo& quest, bool acceptable, bool handIn) {
    View info = At(L"/Info");
    Column column(0);
    // A title is shown just when its text is not empty, so no heading stands alone.
    auto section = [&](const std::wstring& part, const std::wstring& key) {
        std::wstring text = LocalizeText(key);
        column.Add(info.At(part + L"Title"), 8, !text.empty());
        column.AddText(info.At(part), text, 1);
    };
    column.AddText(info.At(L"/Name"), quest.GetTitle(), 4);
    // The level line stays empty for a quest from an item.
    column.AddText(info.At(L"/Level"), mode == FromItem ? L"" : GetOptimumLevelText(quest), 2);
    info.At(L"/Level").SetColor(GetAcceptColor(acceptable));
    std::wstring hint = quest.state == QuestSystem::Failed ? LocalizeText(L"$Adventure.QuestFailed$") + L"\n" : L"";
    column.AddText(info.At(L"/Objectives"), hint + GetQuestObjectiveText(quest, state.inventory), 4);
    info.At(L"/Objectives").SetColor(acceptable ? 0xFFFFFF00 : 0xFF33FF00);
    section(L"/Task", quest.displayInfo->ClearConditionDescription);
    // Ready to hand in, the story turns from the opening words to the closing ones.
    section(L"/Story", handIn ? quest.displayInfo->EndDescription : quest.displayInfo->BeginDescription);

    View items = info.At(L"/Items"), choices = info.At(L"/Choices");
    column.Add(info.At(L"/RewardTitle"), 8);
    column.Add(info.At(L"/Reward"), 3);
    // The height set by SetRewardItems tells whether a panel has items; the title of the choices
    // goes with its panel.
    column.Add(items, 4, items.GetSize().y > 0);
    column.Add(info.At(L"/ChoiceTitle"), 8, choices.GetSize().y > 0);
    column.Add(choices, 3, choices.GetSize().y > 0);
}

void CDetailQuestDlg::Accept() {
    WhenFree([this, accepted = hash] {
        if (state.quests.GetQuest(accepted)) return; // pressed twice
        if (state.quests.AcceptQuest(accepted)) gui.system.audio->Play(L"Quest", L"Quest_Acceptance");
        // By now the window may show another quest, which must stay open.
        if (hash == accepted) Hide();
    });
}

void CDetailQuestDlg::AskDrop() {
    // The window closes before the question appears, and stays closed if the quest is no longer
    // held.
    Hide();
    const auto* quest = state.quests.GetQuest(hash);
    if (!quest) return;
    auto question =
        Question(LocalizeText(L"$UI.Global.Vote.Vote_Ask_DropQuest$", {{L"Runtime.DropQuestName", quest->GetTitle()}}),
            [this, dropped = hash] {
                WhenFree([=, this] {
                    state.quests.RequestDropQuest(dropped);
                    gui.system.audio->Play(L"Quest", L"Quest_Failure");
                });
            });
    question.seconds = 15;
    Ask(question);
}

void CDetailQuestDlg::Complete() {
    // Quest and choice are both taken at the press, so a later click on a slot does not change
    // what is sent.
    WhenFree([this, completed = hash, reward = selectedReward] {
        if (!state.quests.GetQuest(completed)) return;
        bool sent = state.quests.CompleteQuest(completed, reward);
        if (hash != completed) return;
        // If nothing was sent, the window stays open and scrolls to the choices.
        if (sent) Hide();
        else At(L"/Info").SetValue(At(L"/Info/Choices").GetPosition().y); // where a reward may wait to be chosen
    });
}

}
