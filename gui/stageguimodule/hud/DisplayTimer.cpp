/*
 * Runs the stage's clock up or down and shows it as four digit images. Server messages and the
 * match's countdown set it through Start, and Update moves it unless a pause message holds it.
 */
#include "gui/stageguimodule/hud/DisplayTimer.h"

#include "gui/clientlogic/Match.h"
#include "net/protocol/stage/Connection.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

DisplayTimer::DisplayTimer(StageGUIBase& gui) : StageDialog(gui, L"DisplayTimer") {
    Receive<FromServer::DisplayTimer>([this](const auto& m) { Start(m.type, m.seconds); });
    Receive<FromServer::Pause>([this](const auto& m) { paused = m.Paused; });
    Hear(state.match.countdown, [this](float seconds) { Start(CountDown, seconds); });
}

void DisplayTimer::Start(uint32_t wanted, float seconds) {
    if (wanted > CountDown) return;
    mode = wanted;
    // A negative limit becomes zero.
    limit = seconds > 0 ? seconds : 0;
    time = mode == CountDown ? limit : 0;
    mode ? Show() : Hide();
}

void DisplayTimer::Update(float seconds) {
    if (!IsVisible()) return;
    // Counting up stops at the limit and stays there. Counting down passes zero, which hides the
    // clock.
    if (!paused) time = mode == CountUp ? std::min(time + seconds, limit) : time - seconds;
    if (time < 0) return Hide();
    // Four digits reach no further than 99:59, so the time is cut to 5999 s.
    int whole = int(std::min(time, 100 * 60 - 1.f)), place = 0;
    if (std::exchange(shown, whole) == whole) return;
    // 754 s give 1, 2, 3 and 4, for 12:34.
    for (int digit : {whole / 600, whole / 60 % 10, whole % 60 / 10, whole % 10})
        At(Format(L"/Number%d", ++place)).SetImage(Format(L"Mirvo/normal-%d", digit));
}

}
