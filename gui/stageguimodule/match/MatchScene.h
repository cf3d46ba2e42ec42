#pragma once

#include "gui/stageguimodule/frame/StageGUIBase.h"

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

}
