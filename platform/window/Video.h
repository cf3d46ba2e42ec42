#pragma once

namespace Kesk::Platform {

// Connects to the screen; throws when there is none.
void StartVideo();

}
