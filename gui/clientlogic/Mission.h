#pragma once

#include "base/Signal.h"
#include "gui/clientlogic/Feature.h"

#include <set>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// How a stage goes for the player, and how it ends: the result, then the campfire.
class Mission : public Feature {
public:
    struct Statistics {
        int kills = 0, bestCombo = 0;
        int exp = 0, pvpExp = 0, money = 0;
        int secrets = 0;
        float seconds = 0;
    };

    // The unbroken series of hits by the player whom the HUD is about.
    struct Combo {
        int count = 0;
        float left = -100; // seconds for the next hit; below 0 since its end
    };

    explicit Mission(StageState& state);
    void BeginStage() override;
    void Update(float seconds) override;

    // From 1, the best, to 9; 10 for a failure.
    int GetRank() const;
    bool HasNextStage() const; // that the hero may enter

    void MissionClear(bool won, float seconds, int secrets);

    void EndCombo() { combo = {0, std::min(combo.left, 0.f)}; }

    void CloseResult();

    Statistics statistics;
    Combo combo;
    bool ended = false, success = false;
    bool campfire = false;

    Signal<bool /*success*/> cleared, resultClosed;
    Signal<> resultDue;              // a few frames after `cleared`
    Signal<bool /*campfire*/> title; // the time has come to say where the player is
    Signal<bool /*begins*/> cinema;  // a movie that covers the game

private:
    int framesToResult = 0;
    std::optional<uint32_t> moneyAtStart;
    std::set<uint32_t> opponents; // non-players that the local player hasn't killed yet
};

}
