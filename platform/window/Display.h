#pragma once

#include <vector>

namespace Kesk::Platform {

struct DisplayMode {
    int width = 0, height = 0, bits = 0, refreshRate = 0;

    bool operator==(const DisplayMode&) const = default;
};

// The sizes that the game can have on the desktop as it is.
std::vector<DisplayMode> GetDisplayModes();

DisplayMode GetDisplayMode();

// The screen itself keeps the desktop's mode: windows without frame are scaled to it. False for an unknown size.
bool SetDisplayMode(const DisplayMode& mode);

void RestoreDisplayMode();

}
