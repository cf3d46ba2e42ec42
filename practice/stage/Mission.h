#pragma once

#include "base/Math.h"
#include "base/Wait.h"
#include "practice/stage/Rules.h"

#include <map>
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
    void ShowWay(Player& player) const;
    void WatchFallen();
    void WatchBoss();
    void WatchGate();
    void WatchDefeat(float seconds);
    void End(bool success);

    std::map<uint32_t, double> arrivals; // by serial; all who come before the first fight share one clock
    Wait untilDefeat;                    // while all people are down without lives
    int32_t cratesBroken = 0;
    std::map<uint32_t, Math::Vector3> gravestones; // by the serials of the fallen
    std::map<uint32_t, bool> waitsAtGate;          // by serial, while the gate is shut
    std::map<uint32_t, double> sparedAtGate;       // by serial: until when it takes nobody who stood or fell in it
    uint32_t bounty = 0;                           // for the fallen monsters, paid to each hero at the gate
    bool bossMet = false, gateOpen = false, won = false;
};

}
