#pragma once

#include "gui/clientlogic/StageState.h"
#include "gui/core/CharacterDisplayVirtualTexture.h"
#include "gui/core/View.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The hero beside the result of an island or a match, in his gear, cheering or beaten. Without his figure the place
// stays empty.
using ResultHero = std::optional<CharacterDisplayVirtualTexture>;

void CreateHero(ResultHero& hero, const StageState& state, View place, bool won);

}
