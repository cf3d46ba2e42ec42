#pragma once

#include "Info/StageInfo.h"

#include <set>

namespace Kesk::Vorxen::Mirvo::Layers {

// The places of a square at which something opens when the player steps on them.
class SquareAreas {
public:
    struct Entered {
        std::wstring command; // for the GUI
        bool isActivePoint = false;
    };

    // What the player has stepped on since the last call.
    std::optional<Entered> Update(const Database::Info::StageInfo& stage, Math::Vector3 position);

private:
    std::set<const StagePlace*> inside;
};

}
