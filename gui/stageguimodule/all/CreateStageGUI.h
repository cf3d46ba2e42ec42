#pragma once

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The frame with every feature of the game.
std::unique_ptr<IStageGUI> CreateStageGUI(const Framework::System& system, StageState& state,
    Mirvo::StageRenderer::StageRenderer& scene, IStageGUI::IEventListener& listener);

void AddAll(StageGUIBase& gui);

}
