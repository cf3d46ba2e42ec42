#pragma once

#include "tests/screen/GameScreen.h"

#include <numeric>

namespace Kesk::Tests {

// How bright the picture is, all in all.
inline int GetLight(GameScreen& screen) {
    const auto pixels = screen.GetPixels();
    return std::accumulate(
        pixels.begin(), pixels.end(), 0, [](int sum, uint32_t pixel) { return sum + int(pixel >> 8 & 255); });
}

}
