#include "practice/stage/Actor.h"

#include "net/protocol/Formulas.h"
#include "practice/stage/Mind.h"
#include "practice/stage/Stage.h"

namespace Kesk::Vorxen::Practice {

using Info::ActionInfo;
using Info::StateInfo;
using Math::Vector3;

namespace {

constexpr uint32_t Stand = Hash(L"Stand"), Run = Hash(L"Run"), Dash = Hash(L"Dash");
constexpr uint32_t Ghost = Hash(L"Ghost"), GhostRun = Hash(L"GhostRun");
constexpr float ReportInterval = 0.5f, Gravity = 60, WallDistance = 5;

bool Holds(float time, float start, float end) { return time >= start && (end < 0 || time < end); }

// Where a MOVE or STEP state leads, in degrees to the left.
int GetAngle(const std::wstring& side) {
    constexpr std::wstring_view Sides[] = {L"F", L"LF", L"L", L"LB", L"B", L"RB", L"R", L"RF"};
    return 45 * int(std::ranges::find(Sides, side) - Sides);
}

}

Actor::Actor(Stage& stage, Constants::ObjectType type, uint32_t kind, uint32_t actionTemplate)
    : stage(stage), type(type), serial(stage.MakeSerial()), kind(kind), actionTemplate(actionTemplate),
      action(FindAction(Stand)) {}

Actor::~Actor() = default;

const ActionInfo* Actor::FindAction(Database::NameHash name) const {
    const auto* actions = GetData().actionInfoManager.Retrieve(Database::NameHash(actionTemplate));
    return actions ? actions->Retrieve(name) : nullptr;
}

bool Actor::IsFree() const {
    uint32_t name = action ? action->actionName.hash : 0;
    return name == Stand || name == Run || name == Dash || name == Ghost || name == GhostRun;
}

void Actor::Introduce(Player& to) const {
    if (action && action->actionName.hash != Stand)
        to.Send(FromServer::ChangeAction{.objectserial = serial,
            .animation = action->actionName.hash,
            .positoin = position,
            .direction = direction});
}

void Actor::Report(float lift, const Actor* knows) {
    sinceReport = 0;
    if (action && IsPresent())
        stage.Broadcast(FromServer::ChangeAction{.objectserial = serial,
                            .animation = action->actionName.hash,
                            .positoin = position,
                            .direction = direction,
                            .param = lift},
            knows);
}

bool Actor::Act(Database::NameHash name, float lift) {
    const ActionInfo* next = FindAction(name);
    if (!next) return false;
    // A client doesn't restart the animation of the action that it shows.
    if (next == action && next->classType == ActionInfo::ATTACK) Act(Stand);
    if (next->classType == ActionInfo::ATTACK) Reveal();
    action = next;
    actionTime = 0;
    actionLength = next->playTime;
    struck.clear();
    queued = nullptr;
    Report(lift);
    return true;
}

void Actor::Steer(Vector3 way, bool dash) {
    held = Math::Normalize(way);
    dashing = dash;
    if (!IsFree()) return;
    // A player's client shows the key's direction at once and ignores the answer to it, so that must come first.
    if (!mind && held != Vector3() && IsAlive() && !dash) {
        if (!IsFrozen()) direction = held;
        Act(IsFrozen() ? Stand : Run);
    } else if (!mind) return Rest();
    Walk();
}

void Actor::Press(Key key) {
    pressed = key;
    keyMemory.Begin(KeyMemory);
    if (IsAlive() && !IsFrozen()) Follow();
    else if (IsFree()) Report(); // undoes what the client has shown ahead
}

void Actor::Rest() {
    bool moves = held != Vector3() && !IsFrozen();
    if (moves) direction = held;
    if (IsAlive()) Act(!moves ? Stand : dashing ? Dash : Run);
    else Act(moves ? GhostRun : Ghost);
}

// Stands or moves as the held direction says. At a wall it turns to go along, where a client would stop.
void Actor::Walk() {
    uint32_t name = action->actionName.hash;
    bool moves = name != Stand && name != Ghost;
    if (moves != (held != Vector3() && !IsFrozen())) Rest();
    if (!moves) return;

    bool getsOn = false;
    for (Vector3 way : {held, Math::Normalize(Vector3{held.x, 0, 0}), Math::Normalize(Vector3{0, 0, held.z})}) {
        // It leaves a wall only where there is room, so that it doesn't wobble along a ragged one.
        float ahead = way == direction ? WallDistance : 4 * WallDistance;
        if (way == Vector3() || !stage.IsWalkable(position + way * ahead, radius)) continue;
        if (std::exchange(direction, way) != way) Report();
        getsOn = true;
        break;
    }
    // A player's client moves its hero by the keys, ahead of the server: it needs to hear only what stops him.
    if (sinceReport >= ReportInterval) Report(0, getsOn && !blocked ? this : nullptr);
}

// Goes on to the action that the pressed key leads to, once its time has come.
void Actor::Follow() {
    if (pressed && !queued)
        for (const auto& link : (IsFree() ? FindAction(Stand) : action)->linkedActions)
            if (link.in.input & pressed && Holds(actionTime, link.in.startTime, link.in.endTime)) queued = &link;
    if (!queued || actionTime < queued->changeTime) return;
    pressed = 0;
    if (!IsFree() && held != Vector3()) direction = held;
    Act(std::exchange(queued, nullptr)->actionName.hash);
}

void Actor::Step(float seconds) {
    timers.Step(seconds);
    if (!action || !IsPresent()) return;
    StepBundles(seconds);
    if (mind) mind->Step(seconds);
    if (!IsFlinching() && keyMemory.Update(seconds)) pressed = 0;
    if (IsFrozen()) return;

    sinceReport += seconds;
    Move(seconds);
    float before = std::exchange(actionTime, actionTime + seconds);
    if (flight.speed) return Fly(seconds);
    Play(before);
    if (IsAlive()) Follow();
    if (IsFree()) return Walk();
    if (actionTime < actionLength) return;

    auto unasked = std::ranges::find(action->linkedActions, 0u, [](const auto& link) { return link.in.input; });
    if (unasked == action->linkedActions.end() || !Act(unasked->actionName.hash)) Rest();
}

// What the action does between that time and now.
void Actor::Play(float before) {
    auto begins = [&](float start) { return before <= start && start < actionTime; };
    const ActionInfo& playing = *action;
    for (const auto& state : playing.States)
        if (state.type == StateInfo::ATTACK) {
            if (begins(state.startTime) || Holds(actionTime, state.startTime, state.endTime)) Strike(state);
        } else if (begins(state.startTime)) {
            if (state.type == StateInfo::SELFHEAL || state.type == StateInfo::AREAHEAL) Heal(state);
            else Begin(state);
        }
    for (const auto& link : playing.projectiles)
        if (begins(link.startTime)) stage.shots.Fire(*this, link);
    for (const auto& condition : playing.stateBundleConditions)
        if (begins(condition.startTime)) Bestow(condition);
}

void Actor::Move(float seconds) {
    for (const auto& state : action->States) {
        if (state.type != StateInfo::MOVE && state.type != StateInfo::STEP) continue;
        if (!Holds(actionTime, state.startTime, state.endTime)) continue;
        float factor = GetSpeedFactor();
        if (state.type == StateInfo::STEP && factor > 0) factor = 1;
        Vector3 way = RotateY(direction, GetAngle(state.params.text(L"direction")));
        Vector3 next = position + way * (state.params.num(L"speed") * factor * seconds);
        blocked = !stage.IsWalkable(next, radius);
        if (!blocked) position = next;
        return;
    }
}

void Actor::Lift(float speed) {
    flight = {position.y, speed};
    Act(L"Fall", speed);
}

// Flies the clients' curve. After landing the actor lies until its action ends.
void Actor::Fly(float seconds) {
    float peakTime = flight.speed / (2 * Gravity), peak = flight.speed * peakTime / 2;
    flight.time += seconds;
    position.y = flight.from + peak * (1 - std::pow(std::abs(1 - flight.time / peakTime), 2.5f));
    if (position.y > 0 || flight.time < peakTime) return;
    position.y = 0;
    flight = {};
    actionLength += actionTime;
}

}
