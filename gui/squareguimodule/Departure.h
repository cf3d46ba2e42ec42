#pragma once

#include "gui/stageguimodule/frame/StageGUIBase.h"

// The ways into another stage: through the party room, by the party's vote, or alone.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Joins those who are in that stage already; from an island the party goes together.
void QuickJoinStage(StageGUIBase& gui, const StageLocation& stage);

// On the same connection, with the lives that are left.
void ChangeStage(StageGUIBase& gui, const StageLocation& stage);

void CreatePrivateStage(StageGUIBase& gui, const StageLocation& stage, const std::wstring& password);

}
