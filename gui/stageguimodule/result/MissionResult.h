#pragma once

#include "gui/drawing/FlashBase.h"
#include "gui/stageguimodule/frame/ResultHero.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What the result's movie writes, by the names of its variables.
std::map<std::wstring, std::wstring> GetResultTexts(const StageState& state);

// The figures and the rank at the end of an island, beside the cheering or beaten hero.
class MissionResult : public StageDialog {
public:
    explicit MissionResult(StageGUIBase& gui);

private:
    void Start();
    void Refresh() override;
    void Close();

    FlashBase movie;
    ResultHero hero;
};

}
