#pragma once

#include "gui/clientlogic/ObjectData.h"
#include "gui/core/View.h"

#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A row of icons for what is on a character, the oldest first, from the left top of a window. Each tells
// the seconds that are left, or above 60 the minutes, and in its tooltip what it does.
class StateBundleIconDisplay {
public:
    enum Influence { Buff, Debuff };

    StateBundleIconDisplay(View parent, float iconSize, std::optional<Influence> only = {})
        : parent(parent), iconSize(iconSize), only(only) {}

    // Every frame; null for nobody.
    void Show(const GUI::CharacterData* character);
    size_t GetCount() const { return count; }

    std::function<bool(const Database::Info::StateBundleInfo&)> takes; // empty: all

private:
    struct Icon {
        View picture, time;
        uint32_t shown = 0; // the hash of its state
    };

    Icon& Provide(size_t index);

    View parent;
    float iconSize;
    std::optional<Influence> only;
    std::vector<Icon> icons;
    size_t count = 0;
};

}
