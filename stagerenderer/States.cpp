/*
 * Works out how fast an object may move and whether something makes it invisible. Bundles and worn
 * items are kept apart, each with its own speed, and GetSpeed multiplies the two.
 */
#include "stagerenderer/States.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

// The factors of bundles add up, but one of exactly 0 roots.
void States::Change(const StateBundleInfo& bundle, bool on) {
    // Taking the bundle out first serves both cases: an ended one is gone, a renewed one isn't
    // listed twice.
    std::erase_if(bundles, [&](const auto* known) { return known->name.hash == bundle.name.hash; });
    if (on) bundles.push_back(&bundle);

    bool rooted = Has(StateInfo::ROOT);
    // Summed anew from 1 at each change: factors of -0.3 and -0.2 give 0.5.
    bundleSpeed = 1;
    for (const StateBundleInfo* each : bundles)
        if (const auto* slow = FindState(each->states, StateInfo::SLOW)) {
            float factor = slow->params.num(L"speedFactor");
            bundleSpeed += factor;
            rooted |= factor == 0;
        }
    if (rooted) bundleSpeed = 0;
}

// The factor of an item is the speed itself.
void States::Wear(const ItemInfo* on, const ItemInfo* off, uint16_t position) {
    auto apply = [&](const ItemInfo& item, bool worn) {
        for (const ActionInfo::State& state : item.States) {
            if (state.params.contains(L"marker")) continue;
            if (state.type == StateInfo::SLOW) wornSpeed = worn ? state.params.num(L"speedFactor") : 1;
            else if (state.type == StateInfo::INVISIBLE && worn) invisibleStates.insert(position);
            else if (state.type == StateInfo::INVISIBLE) invisibleStates.erase(position);
        }
    };
    // The old item goes first. In a swap at one position, its removal would otherwise erase what
    // the new item has just set.
    if (off) apply(*off, false);
    if (on) apply(*on, true);
}

bool States::Has(StateInfo::Type type) const {
    return std::ranges::any_of(bundles, [&](const auto* bundle) { return FindState(bundle->states, type); });
}

}
