/*
 * Counts the local player's kills that follow each other within `waitTime` and passes each kill on
 * through `killed`. A kill by anyone else is told with a count of 1 and neither raises the row nor
 * prolongs it.
 */
#include "gui/clientlogic/DeathManager.h"

#include "base/Log.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

DeathManager::DeathManager() : waitTime(Setting(L"PvP", L"ContinuousKillWaitTime", 10.0f)) {}

void DeathManager::Init() {
    continuousKills = 0;
    remaining.End();
    Log(Level::Info, L"[DeathManager] Initialized");
}

void DeathManager::Kill(uint32_t victim, uint32_t killer, bool byLocalPlayer) {
    int count = 1;
    if (byLocalPlayer) {
        count = ++continuousKills;
        // Each kill begins the full wait again: with 10 seconds, kills at 0, 8 and 17 count 1, 2
        // and 3.
        remaining.Begin(waitTime);
    }
    Log(Level::Info, L"[DeathManager] %d Killed by %d - Continuous Kill : %d", int(victim), int(killer), count);
    killed(victim, killer, count);
}

void DeathManager::Update(float seconds) {
    if (!remaining.Update(seconds)) return;
    continuousKills = 0;
    Log(Level::Info, L"[DeathManager] Reset Continuous Kill Count : %d", continuousKills);
}

}
