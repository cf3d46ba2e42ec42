/*
 * Flies the projectiles of a stage and deals out their hits. Fire chooses a target with Aim, works
 * out start, direction and lifetime, and tells the clients once; after that they hear only of the
 * end. Step passes each shot to Fly, which moves it and calls Hit, and drops it when Fly returns
 * false. A shot knows its shooter and target by serial and looks them up in each step, since
 * either may be gone by then.
 */
#include "practice/stage/Shots.h"

#include "net/protocol/Formulas.h"
#include "practice/stage/Stage.h"

namespace Kesk::Vorxen::Practice {

using Math::Vector3;

namespace {

using enum Info::ProjectileInfo::Flight;

constexpr float BlastRadius = 60;
constexpr float OrbitHeight = 42;
constexpr float Leeway = 10; // depth is hard to judge, so a near miss is a hit

// The nearest enemy in reach within 35 degrees of the shooter's direction, or null.
Actor* Aim(const Actor& shooter, float reach) {
    Actor* target = nullptr;
    for (Actor* other : shooter.stage.GetActors()) {
        Vector3 way = other->position - shooter.position;
        float distance = Math::Length(way);
        // The cosine of 35 degrees is about 0.82. At distance 0 both sides are 0, so the shooter
        // himself is skipped here as well.
        if (distance > reach || Math::Dot(way, shooter.direction) <= 0.82f * distance || !shooter.CanHurt(*other))
            continue;
        // Shrinking the reach to this distance rules out whoever is farther away, so the nearest
        // remains.
        reach = distance;
        target = other;
    }
    return target;
}

}

void Shots::Fire(Actor& shooter, const Info::ActionInfo::LinkedProjectile& link) {
    const auto* info = GetData().projectileInfoManager.Retrieve(link.projectileName.hash);
    if (!info) return;
    float duration = info->Duration;
    const Actor* target = Aim(shooter, info->Speed * duration);
    // A player has only eight directions, so the server aims for him. A monster's shot can be dodged.
    Vector3 direction = shooter.direction;
    if (target && shooter.type == Constants::Player)
        direction = Math::Normalize(Vector3{target->position.x, 0, target->position.z} - shooter.position);
    // Turned after aiming, so links with different angles spread around the target.
    direction = RotateY(direction, link.fireAngle);
    Vector3 position = shooter.position + direction * link.position.x + RotateY(direction, 90) * link.position.y;
    // Without a target the goal is 70 percent of the range: at speed 300 for 2 seconds, 420 ahead.
    Vector3 goal = target ? target->position : position + direction * (info->Speed * duration * 0.7f);
    goal.y = 0;
    // A thrown shot ends at its goal, not at full range: 420 away at speed 300 makes 1.4 seconds.
    if (info->ShootType == Thrown) {
        direction = Math::Normalize(goal - position);
        duration = Math::Length(goal - position) / info->Speed;
    }
    // 0 stands for no target, as MakeSerial starts at 1.
    uint32_t homesOn = target && info->ShootType == Homing ? target->serial : 0;
    if (info->ShootType == Circling) homesOn = shooter.serial, position.y += OrbitHeight;
    flying.push_back({*info, stage.MakeSerial(), shooter.serial, homesOn, position, direction, duration});
    stage.Broadcast(FromServer::CreateProjectile{.objectserial = flying.back().serial,
        .tilename = info->Name.hash,
        .position = position,
        .direction = direction,
        .targetpos = goal,
        .serial = homesOn});
}

void Shots::Step(float seconds) {
    flying.remove_if([&](Shot& shot) {
        if (Fly(shot, seconds)) return false;
        stage.Broadcast(FromServer::DestroyObject{shot.serial, Constants::Projectile});
        return true;
    });
}

// False at its end.
bool Shots::Fly(Shot& shot, float seconds) {
    const auto& info = shot.info;
    // Once its target is gone, a homing shot flies on in its last direction.
    const Actor* target = stage.Find(shot.target);
    if (info.ShootType == Circling) {
        if (!target) return false;
        // The age is 0 only in the first step. Later positions are turned from this first offset,
        // so rounding to whole degrees doesn't add up: 180 degrees per second at age 2.5 makes
        // 450, thus 90.
        if (!shot.age) shot.offset = shot.position - target->position;
        shot.position = target->position + RotateY(shot.offset, int(info.SpinLimit * shot.age) % 360);
    } else if (target)
        shot.direction = RotateTowards(shot.direction, target->position - shot.position, info.SpinLimit, seconds);
    if (info.ShootType != Standing) shot.position = shot.position + shot.direction * (info.Speed * seconds);
    bool flies = (shot.age += seconds) < shot.duration;

    Actor* shooter = stage.Find(shot.shooter);
    // Without its shooter a shot flies on but hurts nobody.
    if (!shooter) return flies;
    if (info.ShootType == Thrown) {
        if (!flies) Hit(shot, *shooter, BlastRadius, true);
        return flies;
    }
    float radius = info.Radius + (shooter->type == Constants::Player ? Leeway : 0);
    // A shot that breaks on impact strikes one victim and ends; one that doesn't strikes all in
    // reach and lasts until its time is up.
    return !(Hit(shot, *shooter, radius, !info.DestroyWhenHit) && info.DestroyWhenHit) && flies;
}

bool Shots::Hit(Shot& shot, Actor& shooter, float radius, bool all) {
    bool hit = false;
    for (Actor* victim : stage.GetActors()) {
        Vector3 way = victim->position - shot.position;
        // Height is left out, so a shot circling above the floor still hits.
        if (std::hypot(way.x, way.z) > radius + victim->radius || !shooter.CanHurt(*victim)) continue;
        auto [last, isFirst] = shot.lastHits.try_emplace(victim->serial);
        // With a HitDelay of 0.5, a victim hit at age 1 is spared at 1.4 and hit again at 1.5. A
        // spared one doesn't count as a hit, so it can't end the shot.
        if (!isFirst && shot.age - last->second < shot.info.HitDelay) continue;
        last->second = shot.age;
        for (const auto& state : shot.info.States)
            if (state.type == Info::StateInfo::ATTACK)
                victim->Suffer(shooter, state.params, shot.info.Name.hash, shot.direction);
        for (const auto& condition : shot.info.StateBundleConditions) victim->AddBundle(condition.name.hash, shooter);
        hit = true;
        if (!all) break;
    }
    return hit;
}

}
