#include "gui/lobby/StartLogoPage.h"

#include "runtime/config/Config.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

StartLogoPage::StartLogoPage(LobbyGUIForCEGUI& lobby)
    : LobbyPage(L"LobbyStartingLogo",
          {
              {L"", On::Click, [&lobby] { lobby.Preload(); }},
              {L"", On::Accept, [&lobby] { lobby.Preload(); }},
              {L"", On::Cancel, [&lobby] { lobby.Preload(); }},
          }),
      lobby(lobby) {
    Log(Level::Info, L"##LobbyWindow: StartLogoPage Created");
}

StartLogoPage::~StartLogoPage() { Log(Level::Info, L"##LobbyWindow: StartLogoPage Destroyed"); }

void StartLogoPage::Show() {
    LobbyPage::Show();
    auto finished = [&lobby = lobby] { lobby.Preload(); };
    if (!Setting(L"dev", L"showlogo", true) ||
        !movie.LoadFile(0, L"Flash/Lobby/StartLogo.swf", {.stopped = finished}, GetRoot()))
        return finished();
    movie.PlayPassively();
}

}
