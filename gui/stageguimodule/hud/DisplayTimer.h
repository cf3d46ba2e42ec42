/*
 * Declares the clock: a mode, a time that runs towards the limit or down from it, and a pause that
 * outlasts a new start.
 */
#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"
#include "net/protocol/stage/Display.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The stage's clock, in minutes and seconds.
class DisplayTimer : public StageDialog {
public:
    explicit DisplayTimer(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    using enum FromServer::DisplayTimer::Mode;
    void Start(uint32_t mode, float seconds);

    uint32_t mode = Off;
    float time = 0, limit = 0;
    bool paused = false;
    // No time is negative when shown, so -1 makes the first one draw.
    int shown = -1; // seconds
};

}
