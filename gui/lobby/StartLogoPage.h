#pragma once

#include "gui/lobby/LobbyGUIForCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Shows who made the game, one after the other; a click or a key goes on at once.
class StartLogoPage : public LobbyPage {
public:
    explicit StartLogoPage(LobbyGUIForCEGUI& lobby);

    void Show() override;

private:
    void ShowLogo(size_t logo);

    LobbyGUIForCEGUI& lobby;
};

}
