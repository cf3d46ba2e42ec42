#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The menu behind Esc. Only spectators can leave a PvP game, unless it is a battleground.
class COptionDlg : public StageDialog {
public:
    explicit COptionDlg(StageGUIBase& gui);

private:
    void Refresh() override;
    Binding Entry(const std::wstring& button, std::function<void()> command);
    void GoToLobby();
    void Exit();
};

}
