#pragma once

#include "gui/lobby/LobbyGUIForCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Shows who publishes and who made the game; a click or a key goes on at once.
class StartLogoPage : public LobbyPage {
public:
    explicit StartLogoPage(LobbyGUIForCEGUI& lobby);
    ~StartLogoPage() override;

    void Show() override;

private:
    LobbyGUIForCEGUI& lobby;
    FlashBase movie;
};

}
