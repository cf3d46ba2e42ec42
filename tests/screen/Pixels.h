#pragma once

#include "tests/screen/GameScreen.h"

namespace Kesk::Tests {

// Those of a part of the picture, row by row.
inline std::vector<uint32_t> ReadPixels(GameScreen& screen, const Math::Rect& area) {
    const std::vector<uint32_t> all = screen.GetPixels();
    std::vector<uint32_t> part;
    for (int y = int(area.top); y < int(area.bottom); ++y) {
        const auto row = all.begin() + y * screen.window.GetWidth();
        part.insert(part.end(), row + int(area.left), row + int(area.right));
    }
    return part;
}

}
