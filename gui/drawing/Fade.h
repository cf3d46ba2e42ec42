#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The time of something that stands for a while and then vanishes, a step with each frame.
struct Fade {
    float hold = 0; // in seconds
    int steps = 0;
    float elapsed = 0;
    int stepsTaken = 0;

    void Update(float seconds) {
        if ((elapsed += seconds) > hold && stepsTaken < steps) ++stepsTaken;
    }
    bool IsOver() const { return elapsed > hold && stepsTaken == steps; }
    float GetAlpha() const { return steps ? 1 - float(stepsTaken) / float(steps) : !IsOver(); }
};

}
