#pragma once

#include "gui/core/Dialog.h"
#include "gui/core/RowList.h"
#include "gui/pvp/IPvPGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The way into PvP. It lies over whatever layer is shown, which opens it by making "PvPChannelSelect" visible.
class PvPChannelSelect : public Dialog {
public:
    // Outside a square the player can only leave it by choosing one.
    PvPChannelSelect(IPvPGUI::IEventListener& listener, std::function<void()> chooseSquare);

private:
    void OnShown();
    void OnHidden();
    void ShowChannels();
    void ShowChoice();
    void PushJoinChannel();

    IPvPGUI::IEventListener& listener;
    RowList<std::wstring> rows;
    std::shared_ptr<void> heard; // while it is shown
};

}
