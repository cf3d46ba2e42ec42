/*
 * Computes two camera curves frame by frame: a spline through the timed keys of an action, and a
 * straight run over the ground. Start sets either up and Advance moves it on. A sequence empties
 * its keys at the end, so its Advance may be called only while IsPlaying.
 */
#include "stagerenderer/wrapper/CameraMoves.h"

#include "stagerenderer/Scene.h"

#include <numbers>

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

// A zoom of -1 is the one before it.
void ControlSequence::Start(const std::vector<MirvoBase::Info::CameraInfo::ControlCommand>& commands, Vector2 from,
    Vector2 rest, float returnTime) {
    keys.assign(1, {from, 0});
    for (const auto& command : commands)
        keys.push_back(
            {{command.Pos, command.Zoom == -1 ? keys.back().point.y : command.Zoom * UsualZoom}, command.Time});
    keys.push_back({rest, returnTime});
    step = 1;
    time = 0;
}

Vector2 ControlSequence::Advance(float seconds) {
    // Time left over goes to the next key: with durations 0.2 and 0.5, a first frame of 0.3 ends
    // 0.1 into the second way. A key of duration 0 is passed at once and never becomes a divisor.
    for (time += seconds; step < keys.size() && time >= keys[step].duration; ++step) time -= keys[step].duration;
    if (step == keys.size()) return std::exchange(keys, {}).back().point;

    // The first two steps set out from rest, and the return is a curve of its own.
    size_t lastCommand = keys.size() - 2;
    size_t before = step > 2 && step <= lastCommand ? step - 2 : step - 1, after = step < lastCommand ? step + 1 : step;
    return CatmullRom(
        keys[before].point, keys[step - 1].point, keys[step].point, keys[after].point, time / keys[step].duration);
}

void EventMove::Start(float acceleration) {
    moveSpeed = acceleration;
    moveDistance = Math::Length(destination - point);
    velocity = 0;
    if (moveSpeed <= 0) point = destination;
}

void EventMove::Advance(float seconds) {
    Vector2 way = destination - point;
    float left = Math::Length(way), faster = velocity + moveSpeed * seconds, step = faster * seconds;
    // Landing exactly on the destination lets HasArrived compare for equality, and keeps a left of
    // 0 out of the division.
    point = step >= left ? destination : point + way * (step / left);
    // Braking ends at about moveSpeed / 1.41, so the camera doesn't stall short of its
    // destination.
    bool brake = velocity * std::numbers::sqrt2_v<float> > moveSpeed && left < moveDistance / 3;
    velocity = brake ? velocity - velocity * seconds : faster;
}

}
