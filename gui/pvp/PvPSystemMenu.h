#pragma once

#include "gui/core/Dialog.h"
#include "gui/pvp/IPvPGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class PvPSystemMenu : public Dialog {
public:
    PvPSystemMenu(IPvPGUI::IEventListener& listener, std::function<void()> chooseSquare);

private:
    void AskToQuit();
};

}
