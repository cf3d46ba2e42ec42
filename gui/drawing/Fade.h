#pragma once

#include <algorithm>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The time of something that stands for a while and then vanishes.
struct Fade {
    float hold = 0, length = 0; // in seconds
    float elapsed = 0;

    void Update(float seconds) { elapsed += seconds; }
    bool IsOver() const { return elapsed > hold + length; }
    float GetAlpha() const { return elapsed <= hold ? 1 : IsOver() ? 0 : 1 - (elapsed - hold) / length; }
};

}
