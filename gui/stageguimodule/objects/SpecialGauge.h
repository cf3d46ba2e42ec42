#pragma once

#include "gui/core/Dialog.h"
#include "gui/drawing/TrailingBar.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The health of a boss, or of a non-player who must stay alive, at the top of the screen.
class SpecialGauge : public Dialog {
public:
    SpecialGauge(View parent, bool isBoss, const std::wstring& name, float value);

    const bool isBoss;
    const Math::Vector2 home = GetRoot().GetPosition();
    TrailingBar bar{At(L"/ProgressBar"), At(L"/SubProgressBar"), TrailingBar::Falling, 0.01f};
};

// All such gauges of a stage, whose events show and hide them.
class SpecialGauges : public Feature {
public:
    explicit SpecialGauges(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    std::map<uint32_t, SpecialGauge> gauges;
    bool bossesShown = false, othersShown = true;
};

}
