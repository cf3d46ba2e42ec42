#pragma once

#include "gui/core/Dialog.h"
#include "gui/core/RowList.h"
#include "gui/pvp/IPvPGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The way out of PvP into a square.
class PvPSquareSelect : public Dialog {
public:
    explicit PvPSquareSelect(IPvPGUI::IEventListener& listener);

    void Show() override;
    void Hide() override;

private:
    void ShowChoice();
    void Join();

    IPvPGUI::IEventListener& listener;
    RowList<std::wstring> rows;
    std::shared_ptr<void> heard;
};

}
