#pragma once

#include "practice/stage/Actor.h"

#include <optional>

namespace Kesk::Vorxen::Practice {

// Steers an actor without a keyboard: it chases the nearest enemy and strikes, and else follows its leader.
class Mind {
public:
    // Without a record it plays a resident, by a player's keys.
    explicit Mind(Actor& actor, const Info::NonPlayerInfo* info = nullptr);

    void Step(float seconds);

    // Attacks this one next, even out of sight.
    void Provoke(const Actor& attacker) { enemy = attacker.serial; }
    bool HasEnemy() const { return enemy; }

    uint32_t leader = 0;  // 0: any person of its team
    Math::Vector3 offset; // its place beside the leader
    bool fights = true;

private:
    void Think();
    bool IsHelpless() const;
    bool IsResident() const;
    Actor* FindEnemy();
    const Actor* FindLeader() const;
    bool Attack(const Actor& target);
    void HideFrom(const Actor& danger);
    float GetReach() const;
    void GoTo(Math::Vector3 goal, float nearness);

    Actor& actor;
    const Info::NonPlayerInfo* info;
    uint32_t enemy = 0;
    Math::Vector3 heading;
    float untilThought, rest = 0;
    std::optional<double> called; // when it last called for help
};

}
