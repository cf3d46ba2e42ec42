#pragma once

#include "displaydata/EffectRecords.h"

// The curves along which the camera moves.
namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

using Math::Vector2, Math::Vector3;

// From the second value to the third.
template <class T> T CatmullRom(T before, T from, T to, T after, float t) {
    return from +
           ((to - before) + ((before * 2 - from * 5 + to * 4 - after) + ((from - to) * 3 + after - before) * t) * t) *
               (t / 2);
}

// The camera move of an action. A point of it is how far the camera looks ahead, and its zoom.
class ControlSequence {
public:
    void Start(const std::vector<MirvoBase::Info::CameraInfo::ControlCommand>& commands, Vector2 from, Vector2 rest,
        float returnTime);
    void Stop() { keys.clear(); }
    bool IsPlaying() const { return !keys.empty(); }
    Vector2 Advance(float seconds);

private:
    struct Key {
        Vector2 point;
        float duration; // of the way to it
    };

    std::vector<Key> keys; // where it began, the commands, the rest
    size_t step = 0;
    float time = 0;
};

// The camera's way over the ground in an event: it speeds up, and slows down in the last third.
struct EventMove {
    void Start(float acceleration);
    void Advance(float seconds);
    bool HasArrived() const { return point == destination; }

    Vector2 point, destination;
    float moveSpeed = 0, moveDistance = 0, velocity = 0;
};

}
