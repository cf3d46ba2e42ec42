/*
 * Handles learning, unlearning and casting of skills, and the layout of the quick slots. A cast
 * request is remembered in wanted and tried at once, then again on each Step until it can go ahead
 * or keyMemory runs out. Passive skills take another path: passives lists their bundles, and Step
 * gives the player back whichever he lacks. That list must be rebuilt whenever the skills change.
 */
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

using Group = Info::SkillInfoList::SkillGroup;

// Learning, unlearning and casting, and the quick slots.
class Skills : public Topic {
public:
    explicit Skills(Player& owner) : Topic(owner) {
        On<ToServer::ListQuickSlot>(
            [&](const auto&) { player.Send(FromServer::ListQuickSlot{character.QuickSlots}); }, true);
        On<ToServer::QuickSlot>([&](const auto& m) {
            // Clearing the place first keeps it to one entry; an id of 0 then leaves it empty.
            std::erase_if(character.QuickSlots, [&](const QuickSlot& slot) { return slot.Pos == m.number; });
            if (m.id) character.QuickSlots.push_back({m.id, m.isskill, uint8_t(m.number), m.Instance});
            player.Send(
                FromServer::QuickSlot{.number = m.number, .id = m.id, .isskill = m.isskill, .Instance = m.Instance});
        });
        On<ToServer::MoveQuickSlot>([&](const auto& m) {
            // Exchanges the two places in one pass. The else keeps an entry that has just moved
            // from being moved straight back.
            for (QuickSlot& slot : character.QuickSlots)
                if (slot.Pos == m.ppos) slot.Pos = uint8_t(m.npos);
                else if (slot.Pos == m.npos) slot.Pos = uint8_t(m.ppos);
            player.Send(m);
        });
        On<ToServer::SetSkillLevel>([&](const auto& m) { Learn(m.skillgroupid); });
        On<ToServer::Cast>([&](const auto& m) {
            wanted = m.skillgroupid;
            // The memory starts before the first try, so a key pressed too early is still there
            // for Step.
            keyMemory.Begin(Actor::KeyMemory);
            CastWanted();
        });
        player.uses[L"SkillReset"] = [&](ItemSlot slot, const auto&, const auto& groups) {
            if (groups.empty()) return player.Refuse(Errors::ErrorCode(L"NotEnoughParameters"));
            // Each group costs one item of the stack, and Unlearn does nothing once Take fails.
            for (const std::wstring& group : groups) Unlearn(slot.Position, StringUtil::ToUInt(group));
        };
        player.uses[L"SkillResetAll"] = [&](ItemSlot slot, const auto&, const auto&) {
            player.Take(slot.Position);
            // Must come before passives is cleared, since it finds the bundles to remove by that
            // list.
            EndPassives();
            // Each level gives back one point: levels 3 and 2 return 5. The exchange empties the
            // skills while the old ones are counted.
            for (auto [group, level] : std::exchange(character.Skills, {})) character.SkillPoints += level;
            passives.clear();
            player.Send(FromServer::SetSkillLevel{0, 0, character.SkillPoints});
        };
    }

private:
    // Null for a level or a group that the player's class lacks.
    const Info::SkillInfoList::SkillInfo* FindSkill(uint32_t hash, size_t level, const Group** found = nullptr) const {
        auto& groups = GetData().skillInfoManager.GetSkillGroupList(Constants::GetClassStr(character.Info.ClassType));
        const Group* group = Info::FindNamed(groups, hash);
        if (found) *found = group;
        // Levels count from 1, so level 1 reads Skills[0]. Level 0 and a level past the last one
        // give null.
        return group && level >= 1 && level <= group->Skills.size() ? group->Skills[level - 1].Info : nullptr;
    }

    void Learn(uint32_t hash) {
        // A group not yet learned counts as level 0, so its first level is looked up.
        const auto* next = FindSkill(hash, FindOrEmpty(character.Skills, hash) + 1);
        if (!next || !character.SkillPoints || character.Info.Level < next->Level) return player.Refuse(SkillRefused);
        // The message carries the values after the change: level 1 with 5 points becomes level 2
        // with 4.
        player.Send(FromServer::SetSkillLevel{hash, ++character.Skills[hash], --character.SkillPoints});
        passives = GetPassives();
    }

    void Unlearn(ItemPosition item, uint32_t hash) {
        // The level is tested first, so a group that was never learned costs no item.
        if (!FindOrEmpty(character.Skills, hash) || !player.Take(item)) return;
        EndPassives();
        player.Send(FromServer::SetSkillLevel{hash, --character.Skills[hash], ++character.SkillPoints});
        passives = GetPassives();
    }

    void Step(float seconds) override {
        KeepPassives();
        if (!player.IsAlive()) readyAt.clear(); // as in his client
        // The memory doesn't run while the player flinches, so a key pressed during a flinch can
        // outlast it.
        if (!player.IsFlinching() && keyMemory.Update(seconds)) wanted = 0;
        if (wanted) CastWanted();
    }

    // The bundles of the passive skills, which the player always has: the records name them as actions.
    std::vector<uint32_t> GetPassives() const {
        std::vector<uint32_t> bundles;
        const Group* group;
        // A group unlearned down to 0 stays in the map, but FindSkill returns null for it and it
        // adds no bundle.
        for (auto [hash, level] : character.Skills)
            if (const auto* skill = FindSkill(hash, level, &group); skill && group->Category.text == L"passive")
                bundles.push_back(skill->ActionName.hash);
        return bundles;
    }

    void KeepPassives() {
        for (uint32_t passive : passives) {
            auto isIt = [&](const Actor::Bundle& held) { return held.info->name.hash == passive; };
            // Adds only what is missing, so a passive bundle that was lost returns with the next
            // step.
            if (std::ranges::none_of(player.bundles, isIt)) player.AddBundle(passive, player);
        }
    }

    // Before the skills change. KeepPassives gives the player back what he still knows.
    void EndPassives() {
        player.RemoveBundles(
            [this](const Actor::Bundle& held) { return std::ranges::count(passives, held.info->name.hash) > 0; });
    }

    // The client takes the reagents by itself, and its cool-down may be shorter by dexterity.
    // A skill may cut a plain attack short.
    bool CanCast() const {
        const auto& action = *player.GetAction();
        // An attack that belongs to a skill doesn't count, so one skill can't cut another short.
        bool attacks = action.classType == Info::ActionInfo::ATTACK && !action.bUseSkill;
        return player.IsPresent() && player.IsAlive() && !player.occupied && !player.IsFrozen() &&
               (player.IsFree() || attacks);
    }

    // Casts the skill whose key came too early, once that is possible.
    void CastWanted() {
        // The wish is cleared even if Cast then turns it down, for example during the cool-down;
        // it isn't tried again.
        if (CanCast()) Cast(std::exchange(wanted, 0));
    }

    void Cast(uint32_t hash) {
        constexpr float ShortestCoolDown = 0.8f;
        uint16_t level = FindOrEmpty(character.Skills, hash);
        const auto* skill = FindSkill(hash, level);
        if (!skill || stage.IsSquare()) return;
        // mp is a share of the maximum: 0.5 of 200 covers a cost of 100. A group not cast before
        // reads as ready at 0.
        if (stage.timers.GetTime() < readyAt[hash] || player.mp * player.status.maxMp < skill->Mp) return;
        auto lacks = [&](const auto& reagent) { return int(character.Items.Count(reagent.Name.hash)) < reagent.Cnt; };
        // The last check before anything is spent. It also guarantees that the search for each
        // reagent below finds one.
        if (!player.FindAction(skill->ActionName.hash) || std::ranges::any_of(skill->Reagents, lacks)) return;

        for (const auto& [item, count] : skill->Reagents) {
            const auto* info = GetData().itemInfoManager.Retrieve(item.hash);
            // A reagent without CONSUME must be carried but isn't used up.
            if (!info || !info->Attributes[Info::ItemInfo::Attribute::CONSUME]) continue;
            // The item is searched for again for each unit, since one stack may run out and the
            // next unit lie elsewhere.
            for (int i = 0; i < count; ++i) character.Items.Take(character.Items.FindItem(item.hash)->Position, 1);
        }
        // The server waits for the shortest time the client may show: a cool-down of 10 begun at
        // 100 ends at 108.
        readyAt[hash] = stage.timers.GetTime() + skill->Cooldown * ShortestCoolDown;
        stage.Broadcast(FromServer::Cast{player.serial, hash, level});
        player.Act(skill->ActionName.hash);
        player.Change(-skill->Hp, -skill->Mp, nullptr, 0, Actor::NoNumber);
    }

    static constexpr int32_t SkillRefused = 114;
    // Filled before the constructor's body runs, so the first Step already grants the passives of
    // skills learned earlier.
    std::vector<uint32_t> passives = GetPassives();
    uint32_t wanted = 0; // the skill whose key was pressed
    Wait keyMemory;
    std::map<uint32_t, double> readyAt; // by group
};

}

void AddSkills(Player& player) { player.Add<Skills>(); }

}
