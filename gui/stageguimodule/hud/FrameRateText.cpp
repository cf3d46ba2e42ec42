/*
 * Counts the calls of Update as frames and shows the sum about once a second, with a line for
 * experience beside it. If the log is on, each sum is appended to a file, and the destructor adds
 * the totals.
 */
#include "gui/stageguimodule/hud/FrameRateText.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "runtime/config/Config.h"

#include <fstream>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr auto FrameFont = L"ui2/KeskFont/New/CommonFont.xml|StageGUIFrameText";

FrameRateText::FrameRateText(StageGUIBase& gui)
    : Feature(gui.state), showFrameRate(Setting(L"VorxenGUI", L"Showfps", false)),
      showExp(Setting(L"VorxenGUI", L"showexp_v2", false) && Setting(L"VorxenGUI", L"Enabled", true)),
      writeLog(Setting(L"VorxenGUI", L"WriteLogFrame", false)) {
    // Only switches the display on. Nothing here switches it off again.
    Hear(gui.commands[L"ShowFrameForSecond"], [this](const auto&) { showFrameRate = true; });
    Hear(gui.draw[StageGUIBase::Top], [this] {
        frameRateText.Draw({400, 60}); // below the menu, beside the clock
        expText.Draw({400, 78});
    });
}

FrameRateText::~FrameRateText() {
    AppendToLog(Format(L"Frame Sum: %d\r\nFrame Count: %d\r\n", frameSum, loggedSeconds));
    // Without a finished second there is no average, and the division would be by zero. It is a
    // whole number: 121 frames in 2 seconds give 60.
    if (loggedSeconds) AppendToLog(Format(L"Frame Ave: %d\r\n", frameSum / loggedSeconds));
}

void FrameRateText::AppendToLog(const std::wstring& line) const {
    if (!writeLog) return;
    std::ofstream file("FrameLog.txt", std::ios::binary | std::ios::app);
    // Writes the low byte first, then the next one, so "F" becomes 46 00 in hex. Binary mode keeps
    // the line ends as they are.
    for (wchar_t unit : line) file.put(char(unit)).put(char(unit >> 8));
}

void FrameRateText::Update(float seconds) {
    std::wstring line = showExp ? Format(L"Exp : %d / %d", state.player.GetExp(), state.player.GetMaxExp()) : L"";
    // The label is built again only when its text has changed.
    if (line != expLine) expText = {FrameFont, expLine = line};
    if (!showFrameRate) return;
    ++frameCount;
    // Counting goes on until more than one second has gathered, and the rest beyond it is dropped.
    if ((frameSeconds += seconds) <= 1) return;
    frameRateText = {FrameFont, Format(L"Frame :%d", frameCount)};
    AppendToLog(Format(L"Frame : %d\r\n", frameCount));
    frameSum += std::exchange(frameCount, 0);
    frameSeconds = 0;
    ++loggedSeconds;
}

}
