#pragma once

#include "practice/stage/Rules.h"

#include <optional>

namespace Kesk::Vorxen::Practice {

// An island: defeat the monsters, then walk into the gate.
class Mission : public Rules {
public:
    using Rules::Rules;

private:
    void Entered(Player& player) override;
    void Fell(Actor& victim, Actor* killer) override;
    void AskedToRevive(Player& player) override;
    void Step(float seconds) override;

    int CountMonsters() const;
    void ShowGate(Player& player) const;
    void WatchBoss();
    void WatchGate();
    void WatchDefeat(float seconds);
    void End(bool success);

    std::optional<double> start;
    std::optional<float> untilDefeat; // while all are down without lives
    int32_t cratesBroken = 0;
    uint32_t bounty = 0; // on the fallen monsters, paid to each hero at the gate
    bool bossMet = false, gateOpen = false;
};

}
