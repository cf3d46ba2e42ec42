#pragma once

#include "gui/clientlogic/Party.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// At the campfire: on to the next island, once more, or elsewhere. In the ring after a match: a rematch, or the lobby.
class VoteStageEndPopup : public StageDialog {
public:
    explicit VoteStageEndPopup(StageGUIBase& gui);

private:
    void Refresh() override;
    Party::Proposal Propose(int level) const;
};

}
