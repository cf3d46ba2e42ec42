#pragma once

#include "displaydata/DisplayDatabase.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What can be done with a chosen stage.
struct StageChoices {
    std::function<void(const StageLocation&)> quickJoin, change, createPrivate;
};

// How the stage is shown, or null with a log line.
const MirvoBase::Info::StageDisplayInfo* FindStageDisplay(const StageLocation& stage);

// Opens at the button of a stage.
class StageSelectPointButtonMenu : public StageDialog {
public:
    enum Mode { Join = 1, Change, Start };

    StageSelectPointButtonMenu(StageGUIBase& gui, const StageChoices& choices);
    void Open(const StageLocation& chosen, View button, Mode mode);

private:
    Binding Entry(const std::wstring& button, std::function<void(const StageLocation&)> command);

    StageLocation stage;
};

}
