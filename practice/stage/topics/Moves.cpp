#include "net/protocol/stage/Combat.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

// The keys of a player: walking, attacks and skills.
class Moves : public Topic {
public:
    explicit Moves(Player& owner) : Topic(owner) {
        On<ToServer::Command>([&](const auto& m) { Command(m.command, m.direction); });
        On<ToServer::Cast>([&](const auto& m) { Cast(m.skillgroupid); });
    }

private:
    enum Code { Run, Dash, Stop, AttackA, AttackB = 5, DownAttack = 7 };

    // Directions are those of a number pad.
    static Math::Vector3 GetWay(int digit) {
        if (digit < 1 || digit > 9) return {};
        return {float((digit - 1) % 3 - 1), 0, float((digit - 1) / 3 - 1)};
    }

    void Command(int command, int digit) {
        if (!player.IsPresent()) return;
        // Reporting takes back what the client has shown ahead of us.
        if (stage.rules->Commanded(player, command) || player.occupied) return player.Report();
        switch (command) {
        case Run:
        case Dash: return player.Steer(GetWay(digit), command == Dash);
        case Stop: return digit ? void() : player.Steer({}); // with a direction it is an active point
        case AttackA: return player.Press(Actor::AttackA);
        case AttackB: return player.Press(Actor::AttackB);
        case DownAttack: return player.Press(Actor::DownAttack);
        }
    }

    void Cast(uint32_t hash) {
        constexpr float Quickest = 0.8f; // dexterity shortens a cool-down, and the client watches over that
        const auto* group = GetData().skillInfoManager.FindSkillGroup(player.kind, hash);
        uint16_t level = FindOrEmpty(character.Skills, hash);
        if (!group || !level || level > group->Skills.size() || !CanCast()) return;
        const auto& skill = *group->Skills[level - 1].Info;
        double now = stage.timers.GetTime();
        if (now < FindOrEmpty(readyAt, hash) || player.mp * player.status.maxMp < skill.Mp) return;
        for (const auto& reagent : skill.Reagents)
            if (int(character.Items.Count(reagent.Name.hash)) < reagent.Cnt) return;

        // The client takes the reagents itself.
        for (const auto& reagent : skill.Reagents)
            for (int i = 0; i < reagent.Cnt; ++i)
                character.Items.Take(character.Items.FindItem(reagent.Name.hash)->Position, 1);
        readyAt[hash] = now + skill.Cooldown * Quickest;
        stage.Broadcast(FromServer::Cast{player.serial, hash, level});
        player.Act(skill.ActionName.hash);
        player.Change(0, -skill.Mp, nullptr, 0, Actor::NoNumber);
    }

    // A skill may cut a plain attack short.
    bool CanCast() const {
        const auto& action = *player.GetAction();
        bool attacks = action.classType == Info::ActionInfo::ATTACK && !action.bUseSkill;
        return player.IsPresent() && player.IsAlive() && !player.occupied && !player.IsFrozen() &&
               (player.IsFree() || attacks);
    }

    std::map<uint32_t, double> readyAt; // by skill group
};

}

void AddMoves(Player& player) { player.Add<Moves>(); }

}
