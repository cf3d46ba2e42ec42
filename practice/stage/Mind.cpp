/*
 * Moves and fights for an actor that no person controls. Step lets time pass and calls Think about
 * five times a second; Think picks a target, then either strikes, walks up to it, hides from it or
 * follows a leader. The choice ends in GoTo, which alone steers the actor, or in Attack, which
 * also halts it. Between thoughts the mind keeps its enemy's serial, its heading and the rest it
 * still owes before the next strike.
 */
#include "practice/stage/Mind.h"

#include "net/protocol/Formulas.h"
#include "net/protocol/stage/Display.h"
#include "practice/stage/Stage.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Practice {

using Math::Vector3;

constexpr float ThinkingTime = 0.2f, HeadStart = 1.5f, PlayerSight = 350, EscortRange = 150, SwordReach = 70,
                ShotReach = 220;

// The first thought falls at a random moment within 0.2 s, so that minds made together don't all
// think in the same step. Odd and even serials stand on opposite sides of the leader.
Mind::Mind(Actor& actor, const Info::NonPlayerInfo* info)
    : offset{-50, 0, actor.serial % 2 ? 40.f : -40.f}, actor(actor), info(info),
      untilThought(actor.stage.Draw(0, ThinkingTime)) {}

void Mind::Step(float seconds) {
    // The rest runs down only while the actor is free, so the time spent in an attack doesn't
    // count towards it.
    if (actor.IsFree()) rest -= seconds;
    if ((untilThought -= seconds) > 0) return;
    // Adding instead of resetting keeps the average pace when a step overshoots. A step longer
    // than 0.2 s still brings one thought, and the next follows at once.
    untilThought += ThinkingTime;
    Think();
}

// An island's fight waits for the first person, who may still be loading.
static bool IsFightOn(const Stage& stage) {
    auto isPerson = [](const Player* player) { return !player->resident && player->IsPresent(); };
    return !stage.peaceful && (!stage.IsIsland() || std::ranges::any_of(stage.players, isPerson));
}

void Mind::Think() {
    const Actor* target = actor.IsAlive() && fights && IsFightOn(actor.stage) ? FindEnemy() : nullptr;
    enemy = target ? target->serial : 0;
    // A resident finishes its combo, as a player would.
    const auto& links = actor.GetAction()->linkedActions;
    if (!info && target && actor.GetAction()->classType == Info::ActionInfo::ATTACK && !links.empty())
        actor.Press(Actor::AttackA);
    if (!actor.IsAlive() || !actor.IsFree()) return GoTo(actor.position, 1);
    if (!target) {
        const Actor* followed = FindLeader();
        // A standing follower sets out only when it is 70 away, and a walking one goes on until
        // 25, so it doesn't start and stop at each small move of the leader.
        return GoTo(followed ? followed->position + offset : actor.position, heading == Vector3() ? 70 : 25);
    }
    if (IsHelpless()) return HideFrom(*target);
    // A resident lets an enemy that it has felled get up and strike first.
    if (IsResident() && (target->IsDown() || !actor.CanHurt(*target))) rest = HeadStart;
    if (rest <= 0 && actor.CanHurt(*target) && Attack(*target)) return;

    // Each attacker has its own angle beside the target, so that they surround it and don't stand in each other.
    float reach = GetReach();
    Vector3 away = actor.position - target->position;
    // The serial picks -35, 0 or 35 degrees. With a reach of 70 the goal lies 52.5 from the target
    // and 17.5 is near enough, so the walk ends within reach.
    Vector3 side = RotateY({away.x < 0 ? -1.f : 1.f, 0, 0}, int(actor.serial % 3) * 35 - 35);
    if (reach >= ShotReach && Math::Length(away) < reach) GoTo(actor.position, 1);
    else GoTo(target->position + side * (0.75f * reach), 0.25f * reach);
}

bool Mind::IsHelpless() const { return info && info->OffensiveSkills.NormalSkills.empty(); }

// Calls for help and runs behind its leader, or just away.
void Mind::HideFrom(const Actor& danger) {
    constexpr double Breath = 12;
    double now = actor.stage.timers.GetTime();
    if (!called || now - *called > Breath) {
        called = now;
        std::wstring cry = Locale::LocalizeText(Format(L"$Practice.%s.Help$", info->Name.text));
        actor.stage.Broadcast(FromServer::DisplayText{FromServer::DisplayText::SystemNotice, cry});
    }
    const Actor* leader = FindLeader();
    Vector3 shelter = leader ? leader->position : actor.position;
    // The goal lies 80 beyond the leader as seen from the danger. Without a leader the shelter is
    // the actor's own place, so it keeps running straight away.
    GoTo(shelter + Math::Normalize(shelter - danger.position) * 80, 20);
}

bool Mind::IsResident() const {
    const Player* player = actor.stage.FindPlayer(actor.serial);
    return player && player->resident;
}

Actor* Mind::FindEnemy() {
    // In a match there is nothing else to do than to seek the other team.
    float nearest = info ? info->Sight : actor.stage.IsIsland() ? PlayerSight : INFINITY;
    // A resident doesn't run ahead and win the island alone.
    const Actor* escorted = IsResident() && actor.stage.IsIsland() ? FindLeader() : nullptr;
    Actor *found = nullptr, *chased = nullptr;
    for (Actor* other : actor.stage.GetActors()) {
        if (other->team == actor.team || other->type == Constants::Misc || !other->IsAlive() || other->IsHidden())
            continue;
        if (escorted && Math::Length(other->position - escorted->position) > EscortRange) continue;
        // The present enemy is kept even beyond sight, which is what makes Provoke work, but one
        // within sight goes first. The escort check above still drops it.
        if (other->serial == enemy) chased = other;
        float distance = Math::Length(other->position - actor.position);
        if (distance > nearest) continue;
        nearest = distance;
        found = other;
    }
    return found ? found : chased;
}

const Actor* Mind::FindLeader() const {
    if (const Actor* named = actor.stage.Find(leader)) return named;
    for (const Player* player : actor.stage.players)
        if (!player->resident && player->team == actor.team && player->IsPresent()) return player;
    return nullptr;
}

float Mind::GetReach() const {
    if (info) return info->AttackRange;
    return actor.FindAction(L"AtkA1")->projectiles.empty() ? SwordReach : ShotReach;
}

// False when nothing reaches the target.
bool Mind::Attack(const Actor& target) {
    Vector3 way = target.position - actor.position;
    way.y = 0;
    uint32_t skill = 0;
    if (info) {
        const auto& [mode, normal, aggressive] = info->OffensiveSkills;
        for (const auto& list : actor.hp < 0.5f && !aggressive.empty() ? aggressive : normal) {
            if (skill || Math::Length(way) > list.Range + target.radius) continue;
            // One draw is spent along the list: with chances of 0.3 and 0.5, a draw of 0.6 takes
            // the second skill, and 0.9 takes none and leaves it to the next list in range.
            float drawn = actor.stage.Draw(0, 1);
            for (const auto& choice : list.Skills)
                if (!skill && (drawn -= choice.Probability) <= 0) skill = choice.SkillName.hash;
        }
    } else if (Math::Length(way) <= GetReach() + target.radius) skill = Hash(L"AtkA1");
    if (!skill) return false;

    if (way != Vector3()) actor.direction = Math::Normalize(way);
    actor.Act(skill);
    GoTo(actor.position, 1);
    rest = info || IsResident() ? actor.stage.Draw(0.8f, 1.8f) : actor.stage.Draw(0.1f, 0.6f);
    return true;
}

void Mind::GoTo(Vector3 goal, float nearness) {
    constexpr float SameWay = 0.96f, LookAhead = 25;
    Vector3 way{goal.x - actor.position.x, 0, goal.z - actor.position.z};
    way = Math::Length(way) < nearness ? Vector3() : Math::Normalize(way);
    if (way != Vector3())
        for (int angle : {0, 45, -45, 90, -90})
            if (actor.stage.IsWalkable(actor.position + RotateY(way, angle) * LookAhead, actor.radius)) {
                way = RotateY(way, angle);
                break;
            }
    // Turns under about 16 degrees are not sent. A start or a stop has a dot product of 0 and so
    // gets through; the first test keeps a standing actor from being stopped again and again.
    if (way != heading && Math::Dot(way, heading) < SameWay) actor.Steer(heading = way);
}

}
