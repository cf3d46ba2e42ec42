#pragma once

#include "base/Signal.h"
#include "base/Wait.h"

#include <cstdint>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Tells of every kill in PvP, and counts those of the local player that follow each other closely.
class DeathManager {
public:
    static constexpr uint32_t Nobody = UINT32_MAX;

    DeathManager();

    void Init();
    void Kill(uint32_t victim, uint32_t killer, bool byLocalPlayer);
    void Revive(uint32_t serial, uint32_t reviver) { revived(serial, reviver); }
    void Update(float seconds);

    Signal<uint32_t /*victim*/, uint32_t /*killer*/, int /*continuousKills*/> killed;
    Signal<uint32_t, uint32_t /*reviver*/> revived;

private:
    const float waitTime;
    Wait remaining;
    int continuousKills = 0;
};

}
