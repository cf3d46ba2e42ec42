#pragma once

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

#include <chrono>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Tells in the chat what the player has earned, and how long he has played.
class ChatReports : public Feature {
public:
    explicit ChatReports(StageGUIBase& gui);
    void Update(float seconds) override;

    // When the program started, whatever stage or account the player is in.
    static inline std::chrono::steady_clock::time_point gameBegan = std::chrono::steady_clock::now();

private:
    void XpGain(const LocalPlayerData::Gain& gain);
    void ShowLicenseMessage(const StageLocation& license);
};

}
