#pragma once

#include <algorithm>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The time of something that stands for a while and then vanishes, a step with each sixtieth of a second.
struct Fade {
    float hold = 0; // in seconds
    int steps = 0;
    float elapsed = 0;

    void Update(float seconds) { elapsed += seconds; }
    bool IsOver() const { return GetSteps() > float(steps); }
    float GetAlpha() const { return steps ? std::clamp(1 - GetSteps() / float(steps), 0.f, 1.f) : !IsOver(); }

private:
    float GetSteps() const { return (elapsed - hold) * 60; }
};

}
