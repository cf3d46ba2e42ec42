/*
 * Keeps the player's quests in step with the server's messages, and counts kills and collected
 * items itself so that progress shows at once. Reported states and counters pass through
 * UpdateQuest into `working`, where CheckQuestSuccess moves a quest between Working and Succeeded
 * by the player's items, licences and status. Kills are counted in `seen`, apart from the server's
 * counters, and the higher count is shown. Accepting and completing send a request and remember
 * its hash until an answer, an error or a time-out clears it.
 */
#include "gui/clientlogic/QuestSystem.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/Inventory.h"
#include "net/protocol/stage/Display.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Database::DatabaseInstance, Locale::LocalizeText;

std::wstring GetObjectName(const std::vector<uint32_t>& hashes) {
    for (uint32_t hash : hashes) {
        const auto* npc = DatabaseInstance().npcInfoManager.Retrieve(hash);
        const auto* thing = MirvoBase::DisplayDatabase::Instance().ObjectInfos.MiscInfos.Find(hash);
        // A non-player's record goes before a thing's with the same hash, even when its name is
        // empty; then the next hash is tried.
        std::wstring name = npc ? npc->DisplayName : thing ? thing->DisplayName : L"";
        if (!name.empty()) return LocalizeText(name);
    }
    Log(Level::Info, L"QuestGlobal::GetObjectName() : NPC or MISC를 찾을 수 없습니다");
    return {};
}

std::wstring QuestSystem::QuestInfo::GetTitle() const { return LocalizeText(displayInfo->DisplayName); }

QuestSystem::QuestSystem(StageState& stage) : Feature(stage) {
    namespace Told = FromServer::Quest;
    Receive<Told::WorkingList>([this](const auto& m) {
        working.clear();
        // With `seen` empty, UpdateQuest starts each quest's own count from the counters in this
        // list.
        seen.clear();
        for (const Quest& quest : m.Quests) UpdateQuest(quest.Id, quest.CurrentState, &quest.Params);
        changed();
    });
    Receive<Told::CompletedList>([this](const auto& m) {
        completions = m.Quests;
        changed();
    });
    Receive<Told::Offer>([this](const auto& m) {
        Announce(m.QuestHash, L"Stage_AddQuest");
        // A quest already in the list keeps its state and counters when it is offered again.
        if (!working.contains(m.QuestHash)) UpdateQuest(m.QuestHash, Quest::Working, nullptr);
        // An offer of any other quest leaves the pending request open.
        if (accepting == m.QuestHash) {
            accepting = 0;
            state.link.Answered();
        }
    });
    Receive<Told::Drop>([this](const auto& m) {
        Announce(m.QuestHash, L"Stage_DropQuest");
        working.erase(m.QuestHash);
        seen.erase(m.QuestHash);
        state.link.Answered();
        changed();
    });
    Receive<Told::Update>([this](const auto& m) {
        const QuestInfo* quest = GetQuest(m.Quest.Id);
        // The old state must be read before UpdateQuest overwrites it. That call may put the quest
        // back to Working for a missing item, so the state is compared again below. The pointer
        // still holds there, as Succeeded leaves the quest in the map. A quest that comes as
        // Working with its goals met is announced by CheckQuestSuccess instead.
        const bool ends = quest && quest->state == Quest::Working && m.Quest.CurrentState == Quest::Succeeded;
        UpdateQuest(m.Quest.Id, m.Quest.CurrentState, &m.Quest.Params);
        if (ends && quest->state == Quest::Succeeded) AnnounceEnd(*quest, true);
    });
    Receive<Told::ChangeState>([this](const auto& m) { QuestChangeState(m.QuestHash, m.NewState); });
    Receive<Told::Error>([this](const auto& m) {
        accepting = completing = 0;
        state.link.Answered();
        ShowQuestStartError(m.QuestHash, m.Result);
    });

    Hear(state.link.timedOut, [this](auto) { accepting = completing = 0; });
    Hear(state.objects.destroyed, [this](uint32_t hash) { UpdateQuestObjective(hash); });
    // CheckQuestSuccess does nothing before the hero is created, so the check is made up for when
    // the local player's object comes.
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (state.objects.IsLocal(object.serial)) CheckAllQuests();
    });
    Hear(state.inventory.changed, [this] { UpdateItemObjectives(); });
    Hear(state.player.licenseAcquired, [this](const auto&) { CheckAllQuests(); });
    // Level, PvP level, lives and money are compared with those of the last check, so other
    // changes of the player cost no pass over the quests.
    Hear(state.player.changed, [this] {
        const LocalPlayerData& player = state.player;
        decltype(checkedStatus) status{player.level, player.pvpLevel, player.lives, player.money};
        if (std::exchange(checkedStatus, status) != status) CheckAllQuests();
    });
}

void QuestSystem::BeginStage() {
    // Unset differs from empty: until CompletedList comes, non-players list no quests, and a quest
    // with preceding ones is refused.
    completions.reset();
    accepting = completing = 0;
}

// A second after the last kill or report the server's counts hold: what `seen` lacks happened out of sight.
void QuestSystem::Update(float seconds) {
    if (!untilSettled.Update(seconds)) return;
    // If the server counts 5 and `seen` only 3, the next kill seen here would give 4, and the
    // higher count would stay at 5. Taking over the 5 lets that kill show as 6.
    for (const auto& [hash, quest] : working) seen[hash] = quest.params;
}

const QuestSystem::QuestInfo* QuestSystem::GetQuest(uint32_t hash) const { return Find(working, hash); }

bool QuestSystem::AcceptQuest(uint32_t hash) {
    Refusal refusal = GetAcceptRefusal(hash);
    if (refusal) ShowQuestStartError(hash, refusal);
    else {
        accepting = hash;
        state.link.Request(ToServer::Quest::Accept{hash, 0});
    }
    return !refusal;
}

bool QuestSystem::CompleteQuest(uint32_t hash, int selectedReward) {
    Refusal refusal = GetCompleteRefusal(hash, selectedReward);
    if (refusal) ShowQuestStartError(hash, refusal);
    else {
        completing = hash;
        // A quest without selectable rewards passes the check with -1, too, which goes out as
        // 4294967295.
        state.link.Request(ToServer::Quest::Complete{hash, uint32_t(selectedReward)});
    }
    return !refusal;
}

// The quest stays in the list until the server's Drop comes.
void QuestSystem::RequestDropQuest(uint32_t hash) { state.link.Request(ToServer::Quest::Drop{hash}); }

void QuestSystem::Announce(uint32_t hash, const std::wstring& key) {
    if (auto quest = Describe(hash)) state.notices.Info(L'[' + quest->GetTitle() + L']' + SystemChatText(key));
}

// The working quest, new if need be; null when the data lack it.
QuestSystem::QuestInfo* QuestSystem::AddQuest(uint32_t hash) {
    auto quest = Describe(hash);
    if (!quest) return nullptr;
    // Items that the player already holds become the baseline, so UpdateItemObjectives reports
    // only what is gained later.
    for (const auto& [item, count] : quest->info->CompleteCondition.Items)
        itemCounts[item] = state.inventory.GetItemCount(item);
    // An existing entry stays as it is; the copy from Describe is used only for a new one.
    return &working.try_emplace(hash, *quest).first->second;
}

void QuestSystem::UpdateQuest(uint32_t hash, uint8_t newState, const std::vector<uint32_t>* params) {
    QuestInfo* quest = AddQuest(hash);
    if (!quest) return;
    untilSettled.Begin(1);
    quest->state = newState;
    if (params) quest->params = *params;
    // One counter for each objective, new ones at 0, since UpdateQuestObjective reads them by the
    // objective's index.
    quest->params.resize(quest->info->Objectives.size());
    // An existing count is kept: it may be ahead of the server's report.
    seen.try_emplace(hash, quest->params);
    if (newState == Completed) {
        seen.erase(hash);
        // Counted and taken out of `working` before the signal, so that a listener who asks for
        // the next quest of the chain finds this one completed and its place in the list free. The
        // extracted quest lives until the signal returns.
        if (completions) ++(*completions)[hash];
        completed(working.extract(hash).mapped());
    } else CheckQuestSuccess(*quest);
    changed();
}

void QuestSystem::QuestChangeState(uint32_t hash, uint8_t newState) {
    const QuestInfo* quest = GetQuest(hash);
    // Read before UpdateQuest, which takes a completed quest out of the map and leaves this
    // pointer dangling.
    const int reward = quest && newState == Completed ? quest->info->CompleteReward.Money : 0;
    if (quest || newState != Completed) UpdateQuest(hash, newState, nullptr); // a repeated Completed pays nothing
    if (reward) state.player.ChangeMoney(reward);
    accepting = completing = 0;
    state.link.Answered();
}

// Only the server fails a quest, and a failed one stays so. Until the hero is created, its other states hold, too.
void QuestSystem::CheckQuestSuccess(QuestInfo& quest) {
    if (quest.state > Succeeded || quest.hash == completing || !state.player.IsCreated()) return;
    // A Succeeded quest falls back when a condition no longer holds: with 5 items needed, giving
    // one of 5 away makes it Working, and getting it back announces the success again. During
    // `completing` this is held off.
    if (CheckQuestCondition(quest.info->CompleteCondition)) quest.state = Working;
    else if (quest.state == Working && quest.info->UpdateParameter(L"", 0, 0, quest.params) == Record::Success) {
        quest.state = Succeeded;
        AnnounceEnd(quest, true);
    }
}

// Also in the chat, since the stage's result may cover the message over the scene.
void QuestSystem::AnnounceEnd(const QuestInfo& quest, bool success) {
    const wchar_t* key = success ? L"Stage_QuestComplete" : L"Stage_QuestFailed";
    state.notices.message(success ? FromServer::DisplayText::QuestSuccess : FromServer::DisplayText::Quest,
        L'[' + quest.GetTitle() + L']' + SystemChatText(key));
    Announce(quest.hash, key);
}

void QuestSystem::CheckAllQuests() {
    if (!state.player.IsCreated()) return;
    for (auto& [hash, quest] : working) CheckQuestSuccess(quest);
    changed();
}

void QuestSystem::UpdateQuestObjective(uint32_t target) {
    untilSettled.Begin(1);
    for (auto& [hash, quest] : working) {
        if (quest.state != Working) continue;
        // The server may have counted this kill already: the higher count holds.
        std::vector<uint32_t> before = quest.params, &own = seen[hash];
        // The kill goes into the own count first. With 2 here and 2 from the server, both sides
        // give 3 and it is announced; if the server already says 3, nothing changes and the loop
        // goes on.
        quest.info->UpdateParameter(L"DestroyObject", target, 1, own);
        own.resize(quest.params.size());
        std::ranges::transform(quest.params, own, quest.params.begin(), std::ranges::max);
        if (quest.params == before) continue;
        // Adds nothing to the counters; the result tells whether they now fail or fulfil the
        // quest.
        Record::Result result = quest.info->UpdateParameter(L"", 0, 0, quest.params);
        for (size_t i = 0; const auto& [type, goal] : quest.info->Objectives) {
            // The index must advance for every objective, also for those of other types, to stay
            // on the matching counter.
            uint32_t count = quest.params[i++];
            if (type == L"DefeatNpcs" && std::ranges::count(goal.Targets, target) && count <= goal.Count) {
                const std::wstring name = GetObjectName(goal.Targets);
                if (name.empty()) Log(Level::Info, L"%d NPC or MISC를 찾을 수 없습니다", goal.Targets.front());
                state.notices.message(FromServer::DisplayText::Quest,
                    Format(L"[%s]%s %d / %d", quest.GetTitle(), name, count, goal.Count));
            } else if (type == L"ProtectNpc" && result == Record::Failure) AnnounceEnd(quest, false);
        }
        CheckQuestSuccess(quest);
        changed();
    }
}

void QuestSystem::UpdateItemObjectives() {
    for (auto& [item, former] : itemCounts) {
        const int count = state.inventory.GetItemCount(item);
        const auto* info = DatabaseInstance().itemInfoManager.Retrieve(item);
        // The former count is replaced before the tests, so a loss is remembered as well: from 4
        // to 2 says nothing, and from 2 to 3 is a gain again.
        if (count <= std::exchange(former, count) || !info) continue;
        for (const auto& [hash, quest] : working)
            for (const auto& [wanted, needed] : quest.info->CompleteCondition.Items)
                if (wanted == item && count <= needed)
                    state.notices.message(FromServer::DisplayText::Quest,
                        Format(L"[%s] %d / %d", LocalizeText(info->DisplayName), count, needed));
    }
    CheckAllQuests();
}

}
