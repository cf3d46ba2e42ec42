#pragma once

#include "gui/core/RowList.h"
#include "gui/stageguimodule/revive/RevivePanel.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The companions who have fallen without a spare life; a coin brings one back.
class ReviveParty : public RevivePanel {
public:
    explicit ReviveParty(StageGUIBase& gui);

private:
    void Open();
    void Refresh() override;
    void Revive();

    RowList<uint32_t> fallen{At(L"/PartyListBox"), L"TListBox/FallenMemberItem"};
};

}
