#pragma once

#include "base/Exception.h"

namespace Kesk::Platform {

struct NoScreenException : Exception {
    using Exception::Exception;
};

// Connects to the screen; throws when there is none.
void StartVideo();

// False when the video driver shows nothing, as it may be chosen for a run without a screen.
bool CanBeSeen();

}
