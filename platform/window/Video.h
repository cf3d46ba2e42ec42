#pragma once

#include "base/Exception.h"

namespace Kesk::Platform {

struct NoScreenException : Exception {
    using Exception::Exception;
};

// Connects to the screen; throws when there is none.
void StartVideo();

// False on a screen that somebody named for a program that nobody watches.
bool CanBeSeen();

}
