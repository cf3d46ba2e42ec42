#pragma once

#include <cstdlib>

namespace Kesk::Tests {

// Where there is no screen, the tests of this file draw unseen.
inline const int hiddenScreen =
    getenv("DISPLAY") || getenv("WAYLAND_DISPLAY") ? 0 : setenv("SDL_VIDEODRIVER", "offscreen", 0);

}
