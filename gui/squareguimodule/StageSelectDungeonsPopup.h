/*
 * Declares the popup that offers a dungeon's open stages and reports the chosen one through the
 * given commands.
 */
#pragma once

#include "gui/core/RowList.h"
#include "gui/squareguimodule/StageSelectPointButtonMenu.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The open stages of a dungeon.
class StageSelectDungeonsPopup : public StageDialog {
public:
    StageSelectDungeonsPopup(StageGUIBase& gui, const StageChoices& choices);
    void Open(const MirvoBase::Info::DungeonInfo& dungeon, const std::vector<StageLocation>& open);

private:
    void Refresh() override;
    void Choose(const std::function<void(const StageLocation&)>& command);

    // Held by value, so the handlers don't depend on the caller's object.
    const StageChoices choices;
    RowList<StageLocation> stages;
};

}
