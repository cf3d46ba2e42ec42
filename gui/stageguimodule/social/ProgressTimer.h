#pragma once

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The time that a popup leaves for an answer, in seconds. It runs on past its end.
struct ProgressTimer {
    float total = 0, elapsed = 0;

    // False while none is set.
    bool Update(float seconds) {
        if (total) elapsed += seconds;
        return total;
    }
    float GetRemaining() const { return total - elapsed; }
    float GetRatio() const { return total ? elapsed / total : 0; }
};

}
