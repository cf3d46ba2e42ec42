#pragma once

#include "gui/core/RowList.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// How many watch the match, and at a click their names.
class SpectatorInformation : public StageDialog {
public:
    explicit SpectatorInformation(StageGUIBase& gui);

private:
    void Refresh() override;
    void OnButtonClicked() const;

    View popUp = At(L"/PopUp");
    const Math::Vector2 largest = popUp.GetSize();
    RowList<std::wstring> names{popUp, L"ItemEntry/TextItem"};
};

}
