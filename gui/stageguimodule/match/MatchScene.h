#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What a match does to the figures: carried items glow, the fallen vanish.
class MatchScene : public Feature {
public:
    explicit MatchScene(StageGUIBase& gui);
    void Update(float) override;

private:
    Mirvo::StageRenderer::StageRenderer& scene;
    std::set<uint32_t> carriers;
};

// Until all players have loaded.
class PvPWaitBox : public StageDialog {
public:
    explicit PvPWaitBox(StageGUIBase& gui);

private:
    void Refresh() override;
};

}
