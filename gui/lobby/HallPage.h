#pragma once

#include "gui/core/CharacterDisplayVirtualTexture.h"
#include "gui/lobby/LobbyGUIForCEGUI.h"
#include "session/Session.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A page with a hero in the hall, who can be turned. Its layout imports "CharacterDisplayWindow.layout".
class HallPage : public LobbyPage {
protected:
    HallPage(LobbyGUIForCEGUI& lobby, const std::wstring& layout, const std::vector<Binding>& bindings);

    // A hero of the account, dressed in what he wears, or nobody.
    void ShowHero(const TeamMember* character);
    void ShowHero(int32_t classType, const std::wstring& name, const std::wstring& info);

    LobbyGUIForCEGUI& lobby;
    const Session& session = *lobby.system.session;
    CharacterDisplayVirtualTexture hero;

private:
    void Turn(float degrees);

    float rotation = 0;
};

// In the player's language: "Lancer", "Level 34".
std::wstring GetClassName(const TeamMember& character);
std::wstring GetLevelText(const TeamMember& character);

}
