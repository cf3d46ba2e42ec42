#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The stage's clock, in minutes and seconds.
class DisplayTimer : public StageDialog {
public:
    explicit DisplayTimer(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    enum Mode : uint32_t { Off, CountUp, CountDown };
    void Start(uint32_t mode, float seconds);

    uint32_t mode = Off;
    float time = 0, limit = 0;
    bool paused = false;
    int shown = -1; // seconds
};

}
