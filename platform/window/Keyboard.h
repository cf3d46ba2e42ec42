#pragma once

#include <cstdint>

namespace Kesk::Platform {

// One key by its names in SDL, Windows and old keyboards (scan code set 1).
struct Key {
    int sdl = 0;
    uint32_t virtualKey = 0;
    uint32_t scanCode = 0; // the extended keys have 0x100 on top
};

// An unknown key is all 0.
Key FindKey(int sdlScanCode);

// Whether the player holds the key now, whatever messages wait.
bool IsKeyDown(uint32_t virtualKey);

}
