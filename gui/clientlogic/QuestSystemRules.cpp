/*
 * Answers from the quest data and the player's present state whether a quest can be taken or
 * handed in, and which quests and mark a non-player shows. Nothing here changes a quest. The
 * refusals are built from shared checks of conditions, repeats and preceding quests, and the first
 * that fails gives the reason. Listing for a non-player uses the same checks but leaves out the
 * place and lets in quests a few levels ahead, so a listed quest may still be refused. Completions
 * known from the server are needed before anything is listed.
 */
#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/Inventory.h"

// Who may take or hand in which quest, and who lists it.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using MirvoBase::DisplayDatabase;

constexpr StageLocation Anywhere{33431880, 0};
constexpr int UpcomingLevels = 10; // non-players show quests for levels so far ahead

static const QuestSystem::Record* FindRecord(uint32_t hash, const wchar_t* asker = L"") {
    const auto* record = Database::DatabaseInstance().questInfoManager.Retrieve(hash);
    if (!record) Log(Level::Info, L"QuestSystem%s : can't get Database::QuestInfo ID = %d", asker, hash);
    return record;
}

static bool IsForClass(const QuestSystem::Record::Condition& condition, int classType) {
    return condition.Class == condition.EveryClass || condition.Class == classType;
}

// A working quest comes as a copy with its state and counters, which doesn't follow later changes.
// Any other is built as Offered with its counters at 0, and needs both the game's record and the
// display's.
std::optional<QuestSystem::QuestInfo> QuestSystem::Describe(uint32_t hash) const {
    if (const QuestInfo* quest = GetQuest(hash)) return *quest;
    const Record* record = FindRecord(hash);
    const auto* display = DisplayDatabase::Instance().Quests.Find(hash);
    if (!record || !display) return {};
    return QuestInfo{hash, record, display, Offered, std::vector<uint32_t>(record->Objectives.size())};
}

QuestSystem::Refusal QuestSystem::CheckQuestCondition(const Record::Condition& condition, bool allowUpcoming) const {
    const LocalPlayerData& player = state.player;
    // Licences and items are tested first because they have refusals of their own; all the rest
    // ends in WrongStatus.
    for (const StageLocation& license : condition.Licenses)
        if (player.GetLicenseLevel(license.StageGroupHash) < license.Level) return LicenseMissing;
    for (const auto& [item, count] : condition.Items)
        if (state.inventory.GetItemCount(item) < count) return ItemMissing;
    if (condition.IsSatisfied({player.classType, player.level, player.pvpLevel, player.lives, player.money}))
        return NoRefusal;
    // For a quest from level 15, a player of level 12 is 3 ahead of time and passes when upcoming
    // ones are allowed; from level 25 it would be 13, more than the 10 allowed. Only class and
    // level are looked at here, not money, lives or PvP level.
    int ahead = condition.Level - player.level;
    bool upcoming = IsForClass(condition, player.classType) && ahead > 0 && ahead <= UpcomingLevels;
    return allowUpcoming && upcoming ? NoRefusal : WrongStatus;
}

QuestSystem::Refusal QuestSystem::CheckRepeat(uint32_t hash, const Record& quest) const {
    // Before the list of completions comes, nothing counts as repeated.
    const uint32_t* times = completions ? Find(*completions, hash) : nullptr;
    if (!times) return NoRefusal;
    if (!quest.IsRepeatable()) return AlreadyCompleted;
    return quest.IsCompleteable(*times) ? NoRefusal : CompletedTooOften;
}

bool QuestSystem::ArePrecedingQuestsCompleted(const Record& quest) const {
    // True for a quest without preceding ones, even while the completions are unknown. How often
    // they were completed doesn't matter.
    return std::ranges::all_of(
        quest.AcceptCondition.Quests, [this](uint32_t before) { return completions && completions->contains(before); });
}

bool QuestSystem::IsOfferedHere(const Record& quest) const {
    StageLocation where = quest.AcceptLocation;
    // A location without a stage group also means that the quest is offered in every place.
    return !where.StageGroupHash || where == state.place.location || where == Anywhere;
}

QuestSystem::Refusal QuestSystem::GetAcceptRefusal(uint32_t hash) const {
    if (working.contains(hash)) return AlreadyWorking;
    // Succeeded and failed quests count, too, as they stay in `working` until completed or
    // dropped.
    if (working.size() >= MostQuests) return ListFull;
    const Record* quest = FindRecord(hash);
    if (!quest) return UnknownQuest;
    if (!IsOfferedHere(*quest)) return WrongLocation;
    // Repeats go before preceding quests and conditions, so a quest that is done for good says so
    // instead of naming a level or an item.
    if (Refusal refusal = CheckRepeat(hash, *quest)) return refusal;
    if (!ArePrecedingQuestsCompleted(*quest)) return PrecedingQuestMissing;
    return CheckQuestCondition(quest->AcceptCondition);
}

QuestSystem::Refusal QuestSystem::GetCompleteRefusal(uint32_t hash, int selectedReward) const {
    const QuestInfo* quest = GetQuest(hash);
    if (!quest) return UnknownQuest;
    // A negative index means that nothing was chosen, which matters only if there is something to
    // choose.
    if (!quest->info->CompleteReward.SelectableItems.empty() && selectedReward < 0) return NoRewardChosen;
    return CheckQuestCondition(quest->info->CompleteCondition);
}

bool QuestSystem::IsEnableQuest(uint32_t hash) const {
    if (working.contains(hash)) return true;
    const Record* quest = FindRecord(hash);
    return quest && ArePrecedingQuestsCompleted(*quest) && !CheckQuestCondition(quest->AcceptCondition);
}

uint32_t QuestSystem::GetNextQuestHash(uint32_t hash) const {
    const Record* quest = FindRecord(hash, L"(GetNextQuestHash)");
    // A next hash of 0 ends the chain. The full check applies, so a next quest that is already
    // working or offered elsewhere gives 0 as well.
    return quest && quest->NextQuestHash && !GetAcceptRefusal(quest->NextQuestHash) ? quest->NextQuestHash : 0;
}

const QuestSystem::QuestInfo* QuestSystem::FindQuestNeedingItem(uint32_t itemHash, int amount) const {
    // With 7 held and 5 needed, giving away 2 leaves 5 and is fine, while 3 leaves 4 and returns
    // the quest. A quest that already lacks the item is returned even for an amount of 0.
    for (const auto& [hash, quest] : working)
        for (const auto& [item, count] : quest.info->CompleteCondition.Items)
            if (item == itemHash && state.inventory.GetItemCount(item) - amount < count) return &quest;
    return nullptr;
}

bool QuestSystem::HasNpc(uint32_t npcHash) const {
    // Someone who offers nothing still deals in quests while he takes back a working one.
    return completions && (DisplayDatabase::Instance().QuestObjectList.Find(npcHash) || !GetNpcQuests(npcHash).empty());
}

bool QuestSystem::IsAddQuestListToQuestObejct(uint32_t hash) const {
    const Record* quest = FindRecord(hash);
    return quest && !CheckRepeat(hash, *quest) && ArePrecedingQuestsCompleted(*quest) &&
           !CheckQuestCondition(quest->AcceptCondition, true);
}

// A working quest is listed by who takes it back, no longer by who offered it.
std::vector<uint32_t> QuestSystem::GetNpcQuests(uint32_t npcHash) const {
    std::vector<uint32_t> list;
    if (!completions) return list;
    auto takesBack = [&](const QuestInfo& quest) { return std::ranges::count(quest.info->CompleteTarget, npcHash); };
    if (const auto* offers = DisplayDatabase::Instance().QuestObjectList.Find(npcHash))
        for (uint32_t hash : *offers) {
            // For a working quest it is enough that this one takes it back; the conditions for
            // accepting it no longer matter.
            const QuestInfo* quest = GetQuest(hash);
            bool listed = quest ? takesBack(*quest) : IsAddQuestListToQuestObejct(hash);
            if (listed && !std::ranges::count(list, hash)) list.push_back(hash);
        }
    // Quests taken back here but offered by someone else. One that is offered here as well is
    // already in the list.
    for (const auto& [hash, quest] : working)
        if (takesBack(quest) && !std::ranges::count(list, hash)) list.push_back(hash);
    return list;
}

QuestSystem::Mark QuestSystem::GetMark(uint32_t hash) const {
    // Any state but Working and Succeeded gets the mark of a quest that can be taken.
    if (const QuestInfo* quest = GetQuest(hash))
        return quest->state == Working ? UnderWay : quest->state == Succeeded ? HandIn : Available;
    // A quest that isn't working must have a record here. GetNpcQuests ensures it, since it lists
    // such a quest only after finding the record. At level 12, a quest from level 12 gives
    // Available, from 13 NextLevel and from 15 Later.
    int ahead = FindRecord(hash)->AcceptCondition.Level - state.player.level;
    return ahead <= 0 ? Available : ahead == 1 ? NextLevel : Later;
}

QuestSystem::Mark QuestSystem::CalculateQuestMark(uint32_t npcHash) const {
    Mark mark = NoMark;
    // Relies on the order of the enum's values: one quest under way and another to be had show
    // Available, and one to hand in beats both.
    for (uint32_t hash : GetNpcQuests(npcHash)) mark = std::max(mark, GetMark(hash));
    return mark;
}

std::wstring QuestSystem::GetCharacterStatusErrorMsg(uint32_t hash) const {
    const Record* quest = FindRecord(hash);
    if (!quest) return {};
    // The same refusal comes from accepting and from handing in; whether the quest is working
    // tells which condition was meant.
    const Record::Condition& needed = working.contains(hash) ? quest->CompleteCondition : quest->AcceptCondition;
    const LocalPlayerData& player = state.player;
    if (!IsForClass(needed, player.classType)) return L"Stage_QuestStart_Failed_NotEqualClass";
    // Both limits belong to the range: from 10 to 20, levels 10 and 20 pass.
    if (player.level < needed.Level || player.level > needed.MaxLevel)
        return L"Stage_QuestStart_Failed_NotIncludeLevel";
    if (player.pvpLevel < needed.PvpLevel || player.pvpLevel > needed.PvpMaxLevel)
        return L"Stage_QuestStart_Failed_NotIncludePvPLevel";
    if (player.lives < needed.Life) return L"Stage_QuestStart_Failed_NotEnoughLife";
    if (player.money < needed.Money) return L"Stage_QuestStart_Failed_NotEnoughMoney";
    if (quest->AcceptLocation == state.place.location) return {};
    Log(Level::Error, L"QuestAceeptLocation does not match currentStage");
    return L"Stage_QuestStart_Failed_NotEqualAcceptLocation";
}

void QuestSystem::ShowQuestStartError(uint32_t hash, uint32_t refusal) {
    static const std::map<uint32_t, std::wstring> Keys = {
        {ItemMissing, L"Stage_QuestStart_Failed_HaveNotStartItem"},
        {LicenseMissing, L"Stage_QuestStart_Failed_HaveNotStageLicense"},
        {MoneyMissing, L"Stage_QuestStart_Failed_NotEnoguhMoney"},
        {WrongLocation, L"Stage_QuestStart_Failed_NotEqualAcceptLocation"},
        {PrecedingQuestMissing, L"PrecededQuestRequired"},
        {AlreadyCompleted, L"AlreadyCompletedQuest"},
        {AlreadyWorking, L"AlreadyWorking"},
        {CompletedTooOften, L"CompletedTooManyTimes"},
        {ListFull, L"Stage_QuestStart_Failed_AlreadyFullQuestCount"},
        {NoRewardChosen, L"Stage_CompleteQuest_Failed_NotSelectRewardItem"},
        {BagsFull, L"Stage_MoveCashItem_Failed_HaveNotInventorySlot"},
    };
    // The refusal may come from the server as well as from the checks above. One without a text,
    // such as UnknownQuest, opens no box.
    std::wstring key = refusal == WrongStatus ? GetCharacterStatusErrorMsg(hash) : FindOrEmpty(Keys, refusal);
    if (!key.empty()) state.notices.Box(key);
}

}
