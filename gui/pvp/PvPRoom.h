#pragma once

#include "gui/pvp/PvpTabPage.h"
#include "gui/pvp/Room.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Where the teams gather before a game.
class PvPRoom : public Dialog {
public:
    PvPRoom(View parent, const Room& room, IPvPGUI::IEventListener& listener, UserMenu showMenu,
        std::function<void()> openRoomChange);

    void Hide() override;
    void RefreshRoom();

    // While the player is in a death match nothing can be changed.
    void SetGameRunning(bool running);
    void AskIntrusiveJoin();

private:
    void ShowTeam(uint32_t team);
    void ShowStartButton();
    void Start();
    void ChangeTeam(std::optional<uint32_t> team);
    void OnTeamChangeButton();

    const Room& room;
    IPvPGUI::IEventListener& listener;
    std::deque<RowList<std::wstring>> lists; // by team
    int intrusionBox = 0;
};

}
