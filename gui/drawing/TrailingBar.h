#pragma once

#include "gui/core/View.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Two gauges in one place: one shows the value at once, the other follows it a step a frame.
class TrailingBar {
public:
    enum Way { Falling, Rising }; // the other way it jumps; a rising one begins anew

    TrailingBar(View bar, View trail, Way way, float step, float delay = 0)
        : bar(bar), trail(trail), way(way), step(step), delay(delay) {}

    void Reset(float to) { Set(trailing = value = to); }

    void Set(float to) {
        if (trailing == value) waiting = delay;
        value = to;
        if (trailing < value && way == Falling) trailing = value;
        if (trailing > value && way == Rising) trailing = 0;
        bar.SetProgress(value);
        trail.SetProgress(trailing);
    }

    void Update(float seconds) {
        if ((waiting -= seconds) > 0) return;
        trailing = way == Falling ? std::max(trailing - step, value) : std::min(trailing + step, value);
        trail.SetProgress(trailing);
    }

private:
    View bar, trail;
    Way way;
    float step, delay;
    float value = 0, trailing = 0, waiting = 0;
};

}
