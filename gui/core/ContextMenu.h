#pragma once

#include "gui/core/Dialog.h"
#include "gui/core/RowList.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct ContextMenuItem {
    std::wstring text;
    std::function<void()> command;
    bool enabled = true;
    std::wstring tooltip = {};
};

// The menu of the right button. It goes with the choice, with Esc, or when something else is clicked.
class ContextMenuDlg : public Dialog {
public:
    ContextMenuDlg();

    // Its left top in the widgets' space, or as near as it fits.
    void Show(const std::wstring& title, const std::vector<ContextMenuItem>& newItems, float x, float y);

private:
    void Choose(size_t item);

    std::vector<ContextMenuItem> items;
    RowList<size_t> rows;
};

}
