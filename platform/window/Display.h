#pragma once

#include <vector>

namespace Kesk::Platform {

struct DisplayMode {
    int width = 0, height = 0, bits = 0, refreshRate = 0;

    bool operator==(const DisplayMode&) const = default;
};

// The modes of the screen, 1024 x 768 and 800 x 600 among them.
std::vector<DisplayMode> GetDisplayModes();

DisplayMode GetDisplayMode();

// The screen itself keeps the desktop's mode: windows without frame are scaled to it. False for an unknown size.
bool SetDisplayMode(const DisplayMode& mode);

void RestoreDisplayMode();

}
