#pragma once

#include <functional>

namespace Kesk::Vorxen::Mirvo {

// Runs the game. Errors that the player can do something about end it with a message, and this returns. All others are
// left to the crash handling, which reports them and ends the process.
void RunGuarded(const std::function<void()>& game);

}
