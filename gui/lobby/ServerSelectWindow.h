#pragma once

#include "base/Wait.h"
#include "gui/core/RowList.h"
#include "gui/lobby/LobbyGUIForCEGUI.h"
#include "gui/lobby/ServerPopulationInfo.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The title of the game: the player chooses a server and logs in there.
class ServerSelectWindow : public LobbyPage {
public:
    explicit ServerSelectWindow(LobbyGUIForCEGUI& lobby);

    void Update(float seconds) override;

private:
    // Takes the place of the servers until it is closed.
    struct LoginWindow : Dialog {
        explicit LoginWindow(ServerSelectWindow& page);
        void Show() override;
        void Hide() override;

        View menu; // with the servers
        uint8_t server = 0;
    };

    void ShowServers();
    void Choose();
    void RequestPopulation();
    void Connect();

    LobbyGUIForCEGUI& lobby;
    RowList<uint8_t> servers; // by their codes
    LoginWindow login;
    ServerPopulationInfo population;
    Wait refreshDelay;
    FlashBase lanterns; // rise in the sky
};

}
