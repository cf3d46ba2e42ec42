#include "gui/lobby/StartLogoPage.h"

#include "runtime/config/Config.h"
#include "runtime/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

StartLogoPage::StartLogoPage(LobbyGUIForCEGUI& lobby)
    : LobbyPage(L"LobbyStartingLogo",
          {
              {L"", On::Click, [this] { this->lobby.Preload(); }},
              {L"", On::Accept, [this] { this->lobby.Preload(); }},
              {L"", On::Cancel, [this] { this->lobby.Preload(); }},
          }),
      lobby(lobby) {}

void StartLogoPage::Show() {
    LobbyPage::Show();
    if (Setting(L"dev", L"showlogo", true)) ShowLogo(0);
    else lobby.Preload();
}

// Appears, vanishes, and makes room for the next.
void StartLogoPage::ShowLogo(size_t logo) {
    constexpr const wchar_t* Logos[] = {L"/GarnoLogo", L"/KeskLogo"};
    constexpr float Seconds = 1.5f;
    if (logo == std::size(Logos)) return lobby.Preload();
    CEGUI::Window& picture = *At(Logos[logo]).Get();
    MirvoCEGUI::StartFadeIn(picture, Seconds, [this, &picture, logo](bool) {
        MirvoCEGUI::StartFadeOut(picture, Seconds, [this, logo](bool) { ShowLogo(logo + 1); });
    });
}

}
