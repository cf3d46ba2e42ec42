#pragma once

#include "Info/QuestInfo.h"
#include "base/Signal.h"
#include "base/Wait.h"
#include "displaydata/TextRecords.h"
#include "gui/clientlogic/Feature.h"
#include "net/protocol/stage/Quests.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The player's quests. What a non-player offers, and the mark over its head, are worked out when they are asked for.
class QuestSystem : public Feature {
public:
    using Record = Database::Info::QuestInfo;
    static constexpr size_t MostQuests = 20;

    using enum Quest::State;

    // What stands over a non-player's head: the highest of its quests' marks.
    enum Mark : uint8_t { NoMark = 0, Later = 2, NextLevel, UnderWay, Available, HandIn };

    using Refusal = FromServer::Quest::Error::Refusal;
    using enum FromServer::Quest::Error::Refusal;

    struct QuestInfo {
        uint32_t hash;
        const Record* info;
        const MirvoBase::Info::QuestInfo* displayInfo;
        uint8_t state = Offered;
        std::vector<uint32_t> params; // a counter for each objective

        std::wstring GetTitle() const;
    };

    explicit QuestSystem(StageState& state);
    void BeginStage() override;
    void Update(float seconds) override;

    const std::map<uint32_t, QuestInfo>& GetWorkingQuests() const { return working; }
    const QuestInfo* GetQuest(uint32_t hash) const;         // a working one, or null
    std::optional<QuestInfo> Describe(uint32_t hash) const; // working or offered; nothing when the data lack it

    Refusal GetAcceptRefusal(uint32_t hash) const;
    Refusal GetCompleteRefusal(uint32_t hash, int selectedReward) const;

    // Whether the player meets its conditions. The place and earlier completions don't count.
    bool IsEnableQuest(uint32_t hash) const;

    // The next of its chain if that can be taken now, else 0.
    uint32_t GetNextQuestHash(uint32_t hash) const;

    // A working quest that would lack the item with so many of them gone, or null.
    const QuestInfo* FindQuestNeedingItem(uint32_t itemHash, int amount) const;

    // By the hash of a non-player or thing: whether it deals in quests, and those that it offers or takes back.
    bool HasNpc(uint32_t npcHash) const;
    std::vector<uint32_t> GetNpcQuests(uint32_t npcHash) const;
    Mark CalculateQuestMark(uint32_t npcHash) const;

    // False, after saying why, when it is refused.
    bool AcceptQuest(uint32_t hash);
    bool CompleteQuest(uint32_t hash, int selectedReward);
    void RequestDropQuest(uint32_t hash);
    void ShowQuestStartError(uint32_t hash, uint32_t refusal);

    Signal<> changed;
    Signal<const QuestInfo&> completed;

private:
    // QuestSystemRules.cpp
    Refusal CheckQuestCondition(const Record::Condition& condition, bool allowUpcoming = false) const;
    Refusal CheckRepeat(uint32_t hash, const Record& quest) const;
    bool IsOfferedHere(const Record& quest) const;
    bool ArePrecedingQuestsCompleted(const Record& quest) const;
    bool IsAddQuestListToQuestObejct(uint32_t hash) const;
    Mark GetMark(uint32_t hash) const;
    std::wstring GetCharacterStatusErrorMsg(uint32_t hash) const;

    QuestInfo* AddQuest(uint32_t hash);
    void UpdateQuest(uint32_t hash, uint8_t newState, const std::vector<uint32_t>* params);
    void QuestChangeState(uint32_t hash, uint8_t newState);
    void Announce(uint32_t hash, const std::wstring& key);
    void CheckQuestSuccess(QuestInfo& quest);
    void AnnounceEnd(const QuestInfo& quest, bool success);
    void CheckAllQuests();
    void UpdateQuestObjective(uint32_t target);
    void UpdateItemObjectives();

    std::map<uint32_t, QuestInfo> working;
    std::map<uint32_t, std::vector<uint32_t>> seen; // the objectives' counters by the kills seen here
    Wait untilSettled;                              // after the last progress; then `seen` takes the server's counts
    std::optional<std::map<uint32_t, uint32_t>> completions; // how often; they come anew in each stage
    std::map<uint32_t, int> itemCounts;                      // of what working quests need, as last seen
    uint32_t accepting = 0;                                  // a hash until the answer, from some servers Offer only
    uint32_t completing = 0;                                 // likewise; the quest's items may go before the answer
    std::tuple<int, int, int, uint32_t> checkedStatus;       // levels, lives and money
};

// The name of the first of these non-players or things that has one, translated.
std::wstring GetObjectName(const std::vector<uint32_t>& hashes);

}
