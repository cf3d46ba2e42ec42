#pragma once

#include <algorithm>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The time until an item or a skill can be used again, in seconds.
struct CoolDown {
    float elapsed = 0, total = 0;

    bool IsRunning() const { return elapsed < total; }
    float GetRemaining() const { return std::max(total - elapsed, 0.f); }

    // Never shortens one that runs.
    void Start(float seconds) {
        if (GetRemaining() < seconds) *this = {0, seconds};
    }
    void Update(float seconds) { elapsed = std::min(elapsed + seconds, total); }
};

}
