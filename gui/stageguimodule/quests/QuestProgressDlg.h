#pragma once

#include "gui/core/HoverFade.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Keeps the ticked quests on the screen, and is there as long as one of them is being worked on.
class CQuestProgressDlg : public StageDialog {
public:
    static constexpr size_t MostTicked = 5;

    explicit CQuestProgressDlg(StageGUIBase& gui);
    void Update(float seconds) override;

    bool IsTicked(uint32_t quest) const;
    void SetTicked(uint32_t quest, bool on); // one too many takes the oldest away

    Signal<> tickedChanged;

private:
    void ClearTicked();
    void Rebuild();
    void Refresh() override;

    std::vector<uint32_t>& ticked; // the oldest first; they outlast the stage
    std::vector<uint32_t> shown;
    HoverFade fade;
};

}
