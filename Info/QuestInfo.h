/*
 * Defines a quest record: the conditions and rewards for accepting and completing it, its
 * objectives, and where and from whom it is had. The Fields templates pass the stored parts to a
 * stream. The progress of a player is not kept here: the caller hands its values to IsSatisfied,
 * its counters to UpdateParameter and its number of completions to IsCompleteable, so one record
 * can serve many players.
 */
#pragma once

#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen::Database::Info {

struct QuestInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::QuestInfo";

    // What a character needs to accept or complete the quest.
    struct Condition {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::QuestInfo::Condition";
        // Stands for no restriction; IsSatisfied compares the class only if Class is something
        // else.
        static constexpr uint16_t EveryClass = 9999;

        struct Item {
            static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::QuestInfo::Condition::Item";
            uint32_t ItemHash = 0;
            uint16_t Count = 0;

            void Fields(auto& f) {
                f(L"ItemHash", ItemHash);
                f(L"Count", Count);
            }
        };

        // Filled by the caller for IsSatisfied and not stored with the quest.
        struct PlayerValues {
            int32_t Class = 0;
            uint16_t Level = 0, PvpLevel = 0, Life = 0;
            uint32_t Money = 0;
        };

        bool ScriptOnly = false;
        // With these defaults the levels 0 to 99 pass for every class. The upper limits still
        // apply, so a level of 100 would fail a condition that sets nothing.
        uint16_t Class = EveryClass, Level = 0, MaxLevel = 99, PvpLevel = 0, PvpMaxLevel = 99, Life = 0;
        uint32_t Money = 0;
        std::vector<Item> Items;
        std::vector<StageLocation> Licenses;
        std::vector<uint32_t> Quests; // completed before

        void Fields(auto& f) {
            f.Optional(L"ScriptOnly", ScriptOnly);
            f.Optional(L"Class", Class);
            f.Optional(L"Level", Level);
            f.Optional(L"MaxLevel", MaxLevel);
            f.Optional(L"PvpLevel", PvpLevel);
            f.Optional(L"PvpMaxLevel", PvpMaxLevel);
            f.Optional(L"Life", Life);
            f.Optional(L"Money", Money);
            f.Optional(L"Items", Items);
            f.Optional(L"Licenses", Licenses);
            f.Optional(L"Quests", Quests);
        }

        // Looks at the values only, not at items, licences and quests.
        bool IsSatisfied(const PlayerValues& values) const;
    };

    struct Reward {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::QuestInfo::Reward";

        struct Item {
            static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::QuestInfo::Reward::Item";
            uint32_t ItemHash = 0;
            // Only 8 bits, so 255 is the most one entry can give, while a Condition::Item counts
            // with 16 bits.
            uint8_t Count = 0;
            int64_t Instance = 0;
            bool TakeAway = false;

            void Fields(auto& f) {
                f(L"ItemHash", ItemHash);
                f(L"Count", Count);
                f(L"Instance", Instance);
                f(L"TakeAway", TakeAway);
            }
        };

        uint32_t Exp = 0, StateBundleHash = 0;
        // Signed, unlike the Money of a condition, so the record can hold a negative amount.
        int32_t Money = 0;
        std::vector<Item> Items;
        std::vector<StageLocation> Licenses;
        // Has the same type as Items but a key of its own, so the two lists stay apart in the
        // record.
        std::vector<Item> SelectableItems;

        void Fields(auto& f) {
            f.Optional(L"Exp", Exp);
            f.Optional(L"StateBundleHash", StateBundleHash);
            f.Optional(L"Money", Money);
            f.Optional(L"Items", Items);
            f.Optional(L"Licenses", Licenses);
            f.Optional(L"SelectableItems", SelectableItems);
        }
    };

    // Undecided has to stay 0, because UpdateParameter tests a result as true or false. The values
    // also index its array of three, so a fourth result needs a larger array.
    enum Result : uint8_t { Undecided, Success, Failure };

    // Counts what happens to the targets, up to Count.
    struct Objective {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::QuestInfo::Objective";

        struct Condition {
            static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::QuestInfo::Objective::Condition";
            // UpdateParameter counts an event once for an objective if its target is listed here,
            // even if the list names the target twice.
            std::vector<uint32_t> Targets;
            // A Count of 0 is full from the start, since a new counter is 0 as well.
            uint32_t Count = 0;

            void Fields(auto& f) {
                f(L"Targets", Targets);
                f(L"Count", Count);
            }
        };

        std::wstring Type; // "DefeatNpcs", "ProtectNpc" or empty for none
        // The qualified name picks the targets and count of an objective, not the condition for
        // accepting or completing a quest.
        Objective::Condition Condition;

        void Fields(auto& f) {
            f.Optional(L"Type", Type);
            // An objective without a type ends here in both directions, so no Condition follows it
            // in the stream. Reading and writing have to agree on this.
            if (Type.empty()) return;
            // Comes before the Condition, so a wrong type is reported by its name before anything
            // behind it is read.
            CheckType();
            f(L"Condition", Condition);
        }

        void CheckType() const;
    };

    Condition AcceptCondition, CompleteCondition;
    Reward AcceptReward, CompleteReward;
    std::vector<Objective> Objectives;
    // The default makes a quest that can be completed once.
    uint32_t MaximumCompleteableCount = 1;
    StageLocation AcceptLocation;
    uint32_t AcceptSourceHash = 0;        // the non-player that offers the quest
    std::vector<uint32_t> CompleteTarget; // the non-players that complete it

    // This and NextQuest are not in Fields, so reading a record leaves them at 0 and null until
    // other code sets them.
    uint32_t NextQuestHash = 0;
    // A plain pointer that owns nothing; the quest it points to has to stay in place as long as it
    // is used.
    const QuestInfo* NextQuest = nullptr;

    void Fields(auto& f) {
        f.Optional(L"AcceptCondition", AcceptCondition);
        f.Optional(L"CompleteCondition", CompleteCondition);
        f.Optional(L"AcceptReward", AcceptReward);
        f.Optional(L"CompleteReward", CompleteReward);
        f.Optional(L"Objectives", Objectives);
        f.Optional(L"MaximumCompleteableCount", MaximumCompleteableCount);
        f(L"AcceptLocation", AcceptLocation);
        f(L"AcceptSourceHash", AcceptSourceHash);
        f(L"CompleteTarget", CompleteTarget);
    }

    // Counts an event and tells how the quest stands; an empty event only tells.
    Result UpdateParameter(
        std::wstring_view event, uint32_t target, uint32_t count, std::vector<uint32_t>& counters) const;

    bool IsRepeatable() const { return MaximumCompleteableCount > 1; }
    // Takes the number of completions so far: with a maximum of 3 the answer is yes for 2 and no
    // for 3.
    bool IsCompleteable(uint32_t completed) const { return completed < MaximumCompleteableCount; }
    // A quest is linked if it requires earlier quests or has a next one; either side is enough.
    bool IsLinkedQuest() const { return !AcceptCondition.Quests.empty() || NextQuestHash; } // unused by the game
    bool IsLastQuest() const { return !NextQuestHash; }                                     // unused by the game
};

}
