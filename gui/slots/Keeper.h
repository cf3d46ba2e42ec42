#pragma once

#include "gui/core/CharacterDisplayVirtualTexture.h"
#include "gui/core/View.h"
#include "runtime/audio/IAudio.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The figure in a shop's window, and the sounds of its place. Both last as long as this.
class Keeper {
public:
    // The file tells who stands there; without one the figure is yet to be chosen.
    Keeper(View window, const std::wstring& file, const std::wstring& ambience);

    CharacterDisplayVirtualTexture figure;

private:
    com_ptr<Audio::ISound> sound;
};

}
