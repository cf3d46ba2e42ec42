#pragma once

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What a new level or a piece of equipment has changed. It slides in, stays and fades.
class ChangeStatusDisplay : public StageDialog {
public:
    explicit ChangeStatusDisplay(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    void Compare(const LocalPlayerData::Before& before);
    void AddEntry(const std::wstring& name, int change, bool asArrow = false);

    std::vector<View> entries;
    float elapsed = 0;
};

}
