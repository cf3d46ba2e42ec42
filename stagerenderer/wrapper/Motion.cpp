/*
 * Sets the velocities of characters and projectiles and brings the drawn figures after their
 * objects. ActionVelocity and ProjectileVelocity write the velocity, and Gravity takes an upward
 * speed out of it and turns it into a curve of heights. Rotation and PositionRevision ease the
 * figure towards the object's direction and position. Circling projectiles and jumps set the
 * position themselves, while a boss's jolt moves only his figure. What must last between frames is
 * in the Tracked entries, so Track has to come before the calls that use them.
 */
#include "stagerenderer/wrapper/Motion.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "net/protocol/Formulas.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

using enum Database::Info::ProjectileInfo::Flight;

// Half the gravity: an upward speed of 60 rises 60 * 60 / 240 = 15 in 60 / 120 = 0.5 seconds.
constexpr float JumpConstant = 60;

static Vector3 ReadStride(const ActionInfo::State& state) {
    constexpr float Half = 0.7071f;
    static const std::map<std::wstring, Vector3> ways{{L"F", {1, 0, 0}}, {L"B", {-1, 0, 0}}, {L"L", {0, 0, 1}},
        {L"R", {0, 0, -1}}, {L"RF", {Half, 0, -Half}}, {L"RB", {-Half, 0, -Half}}, {L"LF", {Half, 0, Half}},
        {L"LB", {-Half, 0, Half}}};
    static const std::wstring direction = L"direction", speed = L"speed";
    return FindOrEmpty(ways, state.params.text(direction)) * state.params.num(speed);
}

static Vector3 GetActionVelocity(const Object& character, Stride& stride) {
    // The vertical speed passes through unchanged, as it belongs to Gravity.
    Vector3 still{0, character.velocity.y, 0};
    if (!character.actionInfo || character.blocked || character.states.Has(StateInfo::FREEZE)) return still;
    const auto& states = character.actionInfo->States;
    auto running = std::ranges::find_if(states, [time = character.actionTime](const ActionInfo::State& state) {
        return (state.type == StateInfo::MOVE || state.type == StateInfo::STEP) && state.startTime <= time &&
               (time < state.endTime || state.endTime < 0);
    });
    if (running == states.end()) return still;
    // The address of the state tells whether its params have to be read again.
    if (stride.state != &*running) stride = {&*running, ReadStride(*running)};

    // A slowed character still lunges as far, unless it is rooted.
    float speed = character.states.GetSpeed();
    // At speed 0.5 a STEP of 20 stays 20, but becomes 10 if the action also has a MOVE. At speed 0
    // both stop.
    Vector3 local = stride.velocity * (speed == 0 || FindState(states, StateInfo::MOVE) ? speed : 1);
    Vector3 ahead = character.direction;
    return still + ahead * local.x + Vector3{-ahead.z, 0, ahead.x} * local.z;
}

void ActionVelocity::ChangeAction(Object& character, uint32_t) {
    character.velocity = GetActionVelocity(character, Of(character));
    auto kind = character.actionInfo->classType;
    // The figure goes straight to the true position here, where PositionRevision would bring it
    // there only at the object's own speed.
    if (kind == ActionInfo::STUN || kind == ActionInfo::DOWNSTART || kind == ActionInfo::HITAIR)
        character.display->SetPosition(character.position);
}

void ActionVelocity::Step(Object& object, Stride& stride, float seconds) {
    if (!object.IsCharacter()) return;
    Vector3 velocity = GetActionVelocity(object, stride);
    // The place after this step is tested, so a character loses its speed over the ground before
    // it enters what it can't walk on.
    bool free = scene.IsWalkable(object.position + velocity * seconds, object.radius);
    object.velocity = free ? velocity : Vector3{0, object.velocity.y, 0};
}

void Gravity::Step(Object& object, Jump& jump, float seconds) {
    const ProjectileInfo* shot = object.projectileInfo;
    if (shot && (shot->ShootType == Homing || shot->ShootType == Straight || shot->ShootType == Standing)) return;
    if (object.states.Has(StateInfo::FREEZE)) return;

    auto rise = [&](float by) {
        object.position.y += by;
        if (object.position.y < 0) object.position.y = 0, jump = {};
        Vector3 shown = object.display->GetPosition();
        object.display->SetPosition({shown.x, object.position.y, shown.z});
    };
    if (float up = object.velocity.y; up > 0) {
        jump = {up * up / (4 * JumpConstant) * (shot ? object.flyHeight + 0.4f : 1), up / (2 * JumpConstant)};
        // The speed is used up, or each frame would begin the jump anew.
        object.velocity.y = 0;
    } else if (up < 0) { // the fall itself is a step like others
        if (object.position.y == 0) jump = {};
        rise(0);
    }

    if (jump.peakHeight <= 0) return;
    jump.elapsed += seconds;
    // This is 0 at the start, the peak at peakTime and 0 again at twice that. Halfway to the peak
    // it has already reached 1 - 0.5^2.5 = 0.82 of it. Later it turns negative, so a jump that
    // began higher up goes on down until rise ends it at the ground.
    float height = (1 - std::pow(std::abs(1 - jump.elapsed / jump.peakTime), 2.5f)) * jump.peakHeight;
    // Only the difference to the last frame is added, which keeps other changes of the height.
    rise(height - std::exchange(jump.height, height));
}

void ProjectileVelocity::Add(Object& object) {
    const ProjectileInfo* info = object.projectileInfo;
    if (!info) return;
    bool flies = info->ShootType != Standing && info->ShootType != Circling;
    object.velocity = object.direction * (flies ? info->Speed : 0);
    if (info->ShootType == Thrown) {
        // Here launchVelocity is the point to land on. A way of 100 at speed 50 takes 2 seconds;
        // the upward speed of 120 then peaks after 1 second, halfway.
        Vector3 way = object.launchVelocity - object.position;
        object.direction = Math::Normalize(way);
        object.velocity.y = info->Speed > 0 ? Math::Length(way) / info->Speed * JumpConstant : 0;
    }
    const Object* target = scene.FindSomebody(object.target);
    // Without a target, launchVelocity serves as the offset from the centre, which is the
    // projectile's own position.
    Of(object) = {object.position, target ? object.position - target->position : object.launchVelocity};
}

void ProjectileVelocity::Step(Object& object, Orbit& orbit, float seconds) {
    const ProjectileInfo* info = object.projectileInfo;
    if (!info) return;
    const Object* target = scene.FindSomebody(object.target);
    if (info->ShootType == Homing && target) {
        object.direction = RotateTowards(
            Math::Normalize(object.velocity), target->position - object.position, info->SpinLimit, seconds);
        object.velocity = object.direction * Math::Length(object.velocity);
        object.display->SetDirection(object.direction);
    } else if (info->ShootType == Circling) {
        orbit.time += seconds;
        // If the target is gone, the circle stays around its last position.
        if (target) orbit.center = target->position;
        // The angle is taken from the whole time and the first offset, so the rounding to whole
        // degrees doesn't add up: a SpinLimit of 90 gives 135 after 1.5 seconds.
        Vector3 offset = RotateY(orbit.offset, int(std::fmod(info->SpinLimit * orbit.time, 360.0f)));
        object.position = orbit.center + offset;
        object.display->SetDirection(Math::Normalize(RotateY(offset, 90)));
        object.display->SetPosition(object.position);
    }
}

Rotation::Rotation(Scene& scene) : IWrapper(scene), rotateSpeed(Setting(L"stagerenderer", L"rotateSpeed", 10.0f)) {}

void Rotation::Update(float seconds) {
    for (auto& [serial, object] : scene.objects) {
        Vector3 shown = object.display->GetDirection(), goal = object.direction;
        if (!object.IsCharacter() || shown == goal) continue;

        // An about-turn goes to the left.
        float side = shown.x * goal.z - shown.z * goal.x, angle = std::atan2(std::abs(side), Math::Dot(shown, goal));
        float step = std::copysign(rotateSpeed * seconds, side + 0.001f);
        float c = std::cos(step), s = std::sin(step);
        // The last bit lands on the goal itself, so that the comparison above ends the turn. At 10
        // radians a second and 0.02 seconds a frame, a quarter turn takes seven steps of 0.2 and
        // then this one.
        object.display->SetDirection(
            angle > std::abs(step) ? Vector3{shown.x * c - shown.z * s, shown.y, shown.x * s + shown.z * c} : goal);
    }
}

void PositionRevision::Update(float seconds) {
    constexpr float Far = 15;
    for (auto& [serial, object] : scene.objects) {
        if (!object.IsCharacter()) continue;
        Vector3 shown = object.display->GetPosition(), way = object.position - shown;
        float distance = Math::Length(way), step = std::hypot(object.velocity.x, object.velocity.z) * seconds;
        if (distance > Far) PlayHideDust(object, shown, object.position);
        // The first test also keeps a distance of 0 out of the division. An object without speed
        // over the ground has a step of 0, so its figure stays behind unless one of the other
        // tests holds.
        bool snap = distance < 0.01f || distance > Far || seconds > 0.5f || step > distance;
        object.display->SetPosition(snap ? object.position : shown + way * (step / distance));
    }
}

void PositionRevision::PlayHideDust(const Object& object, Vector3 from, Vector3 to) {
    const auto& familiars = MirvoBase::DisplayDatabase::Instance().FamiliarNpcInfos;
    if (!object.npcInfo || !familiars.contains(object.npcInfo->TemplateName.text)) return;
    for (Vector3 at : {from, to}) scene.PlayAt(L"Display/Effect/Vire/HideDust/HideDust.xml", at, {});
}

void BossEffect::ChangeStatus(Object& object, const Status& status) {
    const Object* attacker = scene.FindSomebody(status.cause);
    if (!object.npcInfo || !object.npcInfo->NpcType || !attacker) return;
    // Blows of projectiles don't jolt.
    if (Database::DatabaseInstance().projectileInfoManager.Retrieve(status.byWhat)) return;
    Of(object).Begin(0.05f);
    // Only the figure is pushed, and Step puts it back when the 0.05 seconds are over.
    object.display->SetPosition(object.position + attacker->direction * 3);
}

void BossEffect::Step(Object& object, Wait& jolt, float seconds) {
    if (jolt.Update(seconds)) object.display->SetPosition(object.position);
}

}
