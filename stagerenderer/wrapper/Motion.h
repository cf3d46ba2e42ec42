#pragma once

#include "base/Wait.h"
#include "stagerenderer/wrapper/IWrapper.h"

// How objects move between the server's messages.
namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

// The state that moves a character now, and its velocity: x ahead, z to the left.
struct Stride {
    const ActionInfo::State* state = nullptr;
    Vector3 velocity;
};

// Gives characters the velocity of their action, as far as their states and the ground let them.
class ActionVelocity : public Tracked<Stride> {
public:
    using Tracked::Tracked;
    void ChangeAction(Object& character, uint32_t action) override;

private:
    void Step(Object& object, Stride& stride, float seconds) override;
};

struct Jump {
    float peakHeight = 0, peakTime = 0, elapsed = 0, height = 0;
};

// Turns an upward speed into a jump that hangs at its peak.
class Gravity : public Tracked<Jump> {
public:
    using Tracked::Tracked;

private:
    void Step(Object& object, Jump& jump, float seconds) override;
};

struct Orbit {
    Vector3 center, offset;
    float time = 0;
};

class ProjectileVelocity : public Tracked<Orbit> {
public:
    using Tracked::Tracked;
    void Add(Object& object) override;

private:
    void Step(Object& object, Orbit& orbit, float seconds) override;
};

// Turns figures the short way round.
class Rotation : public IWrapper {
public:
    explicit Rotation(Scene& scene);
    void Update(float seconds) override;

private:
    float rotateSpeed; // radians a second
};

// Draws a figure to where its object is, at the object's own speed.
class PositionRevision : public IWrapper {
public:
    using IWrapper::IWrapper;
    void Update(float seconds) override;

private:
    void PlayHideDust(const Object& object, Vector3 from, Vector3 to);
};

// A boss doesn't flinch, but a blow jolts him for a moment.
class BossEffect : public Tracked<Wait> {
public:
    using Tracked::Tracked;
    void ChangeStatus(Object& object, const Status& status) override;

private:
    void Step(Object& object, Wait& jolt, float seconds) override;
};

}
