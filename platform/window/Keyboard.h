#pragma once

#include <cstdint>

namespace Kesk::Platform {

// Whether the player holds the key now, whatever messages wait.
bool IsKeyDown(uint32_t virtualKey);

}
