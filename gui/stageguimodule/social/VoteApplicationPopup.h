#pragma once

#include "gui/core/RowList.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Where the player picks whom the party shall vote out.
class VoteApplicationPopup : public StageDialog {
public:
    explicit VoteApplicationPopup(StageGUIBase& gui);

private:
    void Refresh() override;
    void Choose();

    RowList<std::wstring> users{At(L"/UserListBox"), L"ItemEntry/TextItem"};
};

}
