#pragma once

#include "gui/core/View.h"

#include <algorithm>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Lets a panel fade within a second while the mouse is elsewhere. Parts that inherit no alpha stay.
struct HoverFade {
    float alpha = 1;

    void Update(View panel, float seconds) {
        alpha = std::clamp(alpha + (panel.Contains(GetMousePosition()) ? seconds : -seconds), 0.f, 1.f);
        panel.SetAlpha(alpha);
    }
};

}
