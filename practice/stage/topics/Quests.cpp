/*
 * Keeps the player's quests from acceptance to reward. Accept adds a quest to character.Quests,
 * events in the stage move it on through Update, and Complete removes it, counts it and pays out.
 * Judge turns a quest's result into its state for both Accept and Update. Accept and Complete make
 * all their checks before they change anything, and return a refusal that Answer sends.
 */
#include "net/protocol/stage/Quests.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

using Info::QuestInfo;
namespace Told = FromServer::Quest;

// What the people of the Quay ask for.
class Quests : public Topic {
public:
    explicit Quests(Player& owner) : Topic(owner) {
        On<ToServer::Quest::Accept>([&](const auto& m) { Answer(m.QuestHash, Accept(m.QuestHash)); });
        On<ToServer::Quest::Complete>(
            [&](const auto& m) { Answer(m.QuestHash, Complete(m.QuestHash, m.SelectRewardIndex)); });
        On<ToServer::Quest::Drop>([&](const auto& m) {
            Forget(m.QuestHash);
            player.Send(m);
        });
        On<ToServer::Quest::ActivityItem>([&](const auto&) { player.Send(Told::ActivityItem{}); });
        // Using such an item only opens the quest's window, along with the answer CheckAccept
        // gives now. The quest is taken on later, by the Accept message.
        player.uses[L"QuestActivity"] = [&](ItemSlot, const Info::Parameters& state, const auto&) {
            uint32_t hash = StringUtil::ToUInt(state.text(L"QuestHash"));
            player.Send(Told::ShowDetailWindow{hash, CheckAccept(hash)});
        };
    }

private:
    using enum Quest::State;
    using Refusal = Told::Error::Refusal;
    using enum Told::Error::Refusal;

    void Entered() override {
        player.Send(Told::CompletedList{character.CompletedQuests});
        player.Send(Told::WorkingList{character.Quests});
    }

    void Destroyed(const Actor& actor) override { Update(L"DestroyObject", actor.kind); }

    void Cleared() override {
        // Set before Update, which reads the flag to decide whether HasBroughtBack may count.
        cleared = true;
        Update(L"", 0);
    }

    void Update(std::wstring_view event, uint32_t target) {
        for (Quest& quest : character.Quests) {
            const QuestInfo* info = FindInfo(quest.Id);
            // Only a Working quest is judged, so one that has succeeded or failed keeps its state
            // through later events.
            if (!info || quest.CurrentState != Working) continue;
            QuestInfo::Result result = info->UpdateParameter(event, target, 1, quest.Params);
            if (!result && cleared && HasBroughtBack(*info, quest.Params)) result = QuestInfo::Success;
            quest.CurrentState = Judge(*info, result);
            // The client is told only when the state leaves Working.
            if (quest.CurrentState != Working) player.Send(Told::Update{quest});
        }
    }

    // The person to protect is safe when the island is cleared. The counters know only of a fall.
    bool HasBroughtBack(const QuestInfo& info, const std::vector<uint32_t>& counters) const {
        const auto actors = stage.GetActors();
        for (size_t i = 0; const auto& [type, goal] : info.Objectives) {
            // The counters run parallel to the objectives. The index also advances for a
            // ProtectNpc objective, whose counter isn't used, or the later ones would read the
            // wrong counter.
            const uint32_t count = counters[i++];
            auto isSafe = [&](const Actor* actor) {
                return actor->IsAlive() && std::ranges::count(goal.Targets, actor->kind);
            };
            // One living actor of a target kind is enough for ProtectNpc. Other objectives compare
            // numbers: a counter of 2 against a goal of 3 fails the whole quest check.
            if (type == L"ProtectNpc" ? std::ranges::none_of(actors, isSafe) : count < goal.Count) return false;
        }
        return true;
    }

    static const QuestInfo* FindInfo(uint32_t hash) { return GetData().questInfoManager.Retrieve(hash); }

    Quest* FindWorking(uint32_t hash) {
        // Matches by hash alone, whatever the state, so a failed quest also blocks a new Accept
        // until it is dropped. The pointer leads into character.Quests and must not be used after
        // Forget.
        auto found = std::ranges::find(character.Quests, hash, &Quest::Id);
        return found == character.Quests.end() ? nullptr : &*found;
    }

    void Forget(uint32_t hash) {
        std::erase_if(character.Quests, [&](const Quest& quest) { return quest.Id == hash; });
    }

    void Answer(uint32_t hash, Refusal refusal) {
        // NoRefusal tests as false, so success sends nothing here; Accept and Complete have sent
        // their own messages by then.
        if (refusal) player.Send(Told::Error{hash, refusal});
    }

    bool HasItems(const QuestInfo& info) const {
        return std::ranges::all_of(info.CompleteCondition.Items,
            [&](const auto& item) { return character.Items.Count(item.ItemHash) >= item.Count; });
    }

    Quest::State Judge(const QuestInfo& info, QuestInfo::Result result) const {
        // A success without the required items stays Working, which leaves the quest open to be
        // judged again by a later event or by Complete.
        return result == QuestInfo::Failure                     ? Failed
               : result == QuestInfo::Success && HasItems(info) ? Succeeded
                                                                : Working;
    }

    Refusal CheckAccept(uint32_t hash) {
        const QuestInfo* info = FindInfo(hash);
        if (!info) return UnknownQuest;
        if (FindWorking(hash)) return AlreadyWorking;
        // The number of earlier completions, zero if there are none, decides whether the quest may
        // be taken again.
        return info->IsCompleteable(FindOrEmpty(character.CompletedQuests, hash)) ? NoRefusal : AlreadyCompleted;
    }

    Refusal Accept(uint32_t hash) {
        if (Refusal refusal = CheckAccept(hash)) return refusal;
        const QuestInfo& info = *FindInfo(hash);
        if (!Fits(info.AcceptReward.Items)) return BagsFull;
        Quest& quest = character.Quests.emplace_back(Quest{.Id = hash});
        // The call with a count of 0 yields a first result, so a quest can start out as Succeeded.
        quest.CurrentState = Judge(info, info.UpdateParameter(L"", 0, 0, quest.Params));
        player.Send(Told::Offer{hash});
        player.Send(Told::ChangeState{hash, quest.CurrentState});
        Reward(info.AcceptReward, info.AcceptReward.Items);
        return NoRefusal;
    }

    Refusal Complete(uint32_t hash, uint32_t choice) {
        Quest* quest = FindWorking(hash);
        const QuestInfo* info = FindInfo(hash);
        if (!quest || !info) return UnknownQuest;
        if (!HasItems(*info)) return ItemMissing;
        // A quest may still be Working just because items were missing when it was last judged.
        // They are present by now, so its counters are asked once more.
        if (quest->CurrentState != Succeeded && info->UpdateParameter(L"", 0, 0, quest->Params) != QuestInfo::Success)
            return WrongStatus;
        const QuestInfo::Reward& reward = info->CompleteReward;
        // A copy, because the chosen item is appended and the quest's record must stay as it is.
        auto items = reward.Items;
        // With two selectable items, choices 0 and 1 add one and 2 is refused. With none, the
        // choice is ignored.
        if (choice < reward.SelectableItems.size()) items.push_back(reward.SelectableItems[choice]);
        else if (!reward.SelectableItems.empty()) return NoRewardChosen;
        if (!Fits(items)) return BagsFull;

        // quest dangles from here on; the lines below use only hash and the quest's record.
        Forget(hash);
        ++character.CompletedQuests[hash];
        player.Send(Told::ChangeState{hash, Completed});
        // The sum is signed and wider, so a negative reward stops at 0: 100 with a reward of -150
        // leaves 0.
        character.Money = uint32_t(std::max<int64_t>(int64_t(character.Money) + reward.Money, 0));
        Reward(reward, items);
        return NoRefusal;
    }

    bool Fits(const std::vector<QuestInfo::Reward::Item>& items) const {
        // The items go one after another into the same trial copy, so they compete for room: two
        // that would each fit alone can fail together.
        Bags trial = character.Items;
        return std::ranges::all_of(items, [&](const auto& item) {
            // Items to be taken away always pass, and the room they would free isn't counted.
            return item.TakeAway || !trial.Add(item.ItemHash, item.Count, item.Instance).empty();
        });
    }

    void Reward(const QuestInfo::Reward& reward, const std::vector<QuestInfo::Reward::Item>& items) {
        for (const auto& item : items)
            if (item.TakeAway) player.TakeItems(item.ItemHash, item.Count);
            else player.Give(item.ItemHash, item.Count, item.Instance);
        player.Gain(reward.Exp, true);
        for (StageLocation license : reward.Licenses) player.AddLicense(license);
        if (reward.StateBundleHash) player.AddBundle(reward.StateBundleHash, player);
    }

    bool cleared = false; // the present stage
};

}

void AddQuests(Player& player) { player.Add<Quests>(); }

}
