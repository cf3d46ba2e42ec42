#pragma once

#include "gui/drawing/Text.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// For developers: the frames of the last second, also in "FrameLog.txt", and the points of experience.
class FrameRateText : public Feature {
public:
    explicit FrameRateText(StageGUIBase& gui);
    ~FrameRateText() override;
    void Update(float seconds) override;

private:
    void AppendToLog(const std::wstring& line) const;

    bool showFrameRate;
    const bool showExp, writeLog;
    Label frameRateText, expText;
    std::wstring expLine;
    uint32_t frameCount = 0, frameSum = 0, loggedSeconds = 0;
    float frameSeconds = 0;
};

}
