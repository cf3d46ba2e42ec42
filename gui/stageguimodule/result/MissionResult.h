#pragma once

#include "gui/drawing/FlashBase.h"
#include "gui/stageguimodule/frame/ResultHero.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The figures and the rank at the end of an island, beside the cheering or beaten hero.
class MissionResult : public StageDialog {
public:
    explicit MissionResult(StageGUIBase& gui);
    void Update(float) override;

private:
    void MissionClear();
    void NotifyOpenedStage();
    void Start();
    void Refresh() override;
    void Close();

    FlashBase movie;
    ResultHero hero;
    std::optional<int> framesToWait;
    uint16_t openLevel = 0; // of the group, when the stage began
};

// At the campfire: on to the next island, once more, or elsewhere. In the ring after a match: a rematch, or the lobby.
class VoteStageEndPopup : public StageDialog {
public:
    explicit VoteStageEndPopup(StageGUIBase& gui);

private:
    void Refresh() override;
    void RequestLevel(int level);
};

}
