#pragma once

#include "gui/drawing/TrailingBar.h"
#include "gui/slots/StateBundleIconDisplay.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Name, level, lives, health and magic of the player, or of the one whom a spectator watches. With no life left it
// takes turns with the advice how to go on.
class MainCharacterInfo : public StageDialog {
public:
    explicit MainCharacterInfo(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    struct Gauge {
        explicit Gauge(View trail)
            : bar(trail.At(L"/Bar"), trail, TrailingBar::Falling, 0.01f, 3), number(trail.At(L"/Number")) {}
        void Show(uint32_t value, uint32_t max, bool atOnce, float seconds);

        TrailingBar bar;
        View number;
        std::pair<uint32_t, uint32_t> shown{~0u, ~0u};
    };

    void Refresh() override;
    void ShowBonus(const PlayerData& player) const;

    Dialog continueInfo;
    Gauge health{At(L"/Hp")}, magic{At(L"/Mp")};
    uint32_t shownSerial = 0;
    float continueTime = 0;
};

// The same player's buffs, and below them the debuffs.
class SlotIconDisplay : public StageDialog {
public:
    explicit SlotIconDisplay(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    StateBundleIconDisplay buffs{At(L"/Buffs"), 24, StateBundleIconDisplay::Buff};
    StateBundleIconDisplay debuffs{At(L"/Debuffs"), 32, StateBundleIconDisplay::Debuff};
};

}
