#pragma once

#include "gui/core/RowList.h"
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

// The buttons at the top of a square.
class CSquareMenuDlg : public StageDialog {
public:
    explicit CSquareMenuDlg(StageGUIBase& gui);

private:
    void ShowPvpChannelSelect();

    Dialog shopButton;
};

// Where the player picks a square to move to.
class SquareListWindow : public StageDialog {
public:
    explicit SquareListWindow(StageGUIBase& gui);

private:
    void Refresh() override;
    void Open();
    void ShowHint();
    void JoinSquare();

    RowList<std::wstring> squares;
};

}
