#pragma once

#include "Info/ItemInfo.h"

#include <set>

namespace Kesk::Vorxen::Mirvo::StageRenderer {

using Database::Info::ActionInfo, Database::Info::ItemInfo, Database::Info::StateBundleInfo, Database::Info::StateInfo;

// The first state of a type in a list, or null.
template <class State> const State* FindState(const std::vector<State>& states, StateInfo::Type type) {
    auto found = std::ranges::find(states, type, &State::type);
    return found == states.end() ? nullptr : &*found;
}

// What the state bundles on an object, and the items that it wears, do to it.
class States {
public:
    // A bundle that is renewed counts once.
    void Change(const StateBundleInfo& bundle, bool on);
    void Wear(const ItemInfo* on, const ItemInfo* off, uint16_t position);

    bool Has(StateInfo::Type type) const;
    bool WearsInvisibility() const { return !invisibleStates.empty(); }
    float GetSpeed() const { return std::min(bundleSpeed, wornSpeed) < 0.001f ? 0 : bundleSpeed * wornSpeed; }

private:
    std::vector<const StateBundleInfo*> bundles;
    std::set<uint16_t> invisibleStates; // equipment positions
    float bundleSpeed = 1, wornSpeed = 1;
};

}
