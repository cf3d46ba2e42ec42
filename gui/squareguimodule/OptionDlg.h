#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The menu behind Esc. A PvP game can only be left by who watches it, or from a battleground.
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
