#pragma once

#include "practice/world/Characters.h"

namespace Kesk::Vorxen::Practice {

// The body of the web page that tells a character's PvP record, for the text of a request.
std::string GetPvpRecord(Characters& characters, std::string_view request);

}
