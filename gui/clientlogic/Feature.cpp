/*
 * Binds a feature's postponed work to its lifetime, and runs and destroys the features of a list.
 */
#include "gui/clientlogic/Feature.h"

#include "gui/clientlogic/StageState.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

Feature::Feature(StageState& state) : state(state), bindings(state.link.server.GetParser()) {}

void Feature::WhenFree(std::function<void()> act) {
    state.link.WhenFree([feature = std::weak_ptr(alive), act = std::move(act)] {
        // If the feature has gone meanwhile, its token can't be locked and the act is skipped.
        if (auto kept = feature.lock()) act();
    });
}

void FeatureList::BeginStage() {
    for (auto& feature : features) feature->BeginStage();
}

void FeatureList::Update(float seconds) {
    for (size_t i = 0; i < features.size(); ++i) features[i]->Update(seconds); // one may add another
}

// Each feature has left the list before its destructor runs.
void FeatureList::Clear() {
    while (!features.empty()) std::exchange(features.back(), nullptr), features.pop_back();
}

}
