#pragma once

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/drawing/Text.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Tells in the chat what the player has earned, and how long he has played.
class ChatReports : public Feature {
public:
    explicit ChatReports(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    void XpGain(const LocalPlayerData::Gain& gain);
    void ShowLicenseMessage(const StageLocation& license);
};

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
