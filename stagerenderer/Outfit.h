#pragma once

#include "Info/ItemInfo.h"
#include "net/protocol/Constants.h"
#include "visuals/display/ICharacter.h"

#include <bitset>

namespace Kesk::Vorxen::Mirvo::StageRenderer {

// The meshes that a player wears, by part. A cash part is shown in place of its plain one.
class Outfit {
public:
    // False for what has no mesh, as a ring.
    bool Change(const Database::Info::ItemInfo* on, const Database::Info::ItemInfo* off);
    void Apply(Display::ICharacter& display, Constants::ClassType type) const;

    bool weaponShown = true, supportShown = true;

private:
    static constexpr int Parts = Constants::Extra2 + 1;

    std::array<std::wstring, Parts> partNames; // empty where nothing is worn
    std::bitset<Parts> covered;                // by a one-piece item
};

}
