#pragma once

#include "gui/core/RowList.h"
#include "gui/lobby/HallPage.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The account's heroes in their places, some of which may be free.
class CharacterSelectWindow : public HallPage {
public:
    explicit CharacterSelectWindow(LobbyGUIForCEGUI& lobby);

    void Refresh() override;

private:
    const TeamMember* GetCharacter(std::optional<size_t> place) const;
    void ShowSelected();
    void ShowEquipment(const TeamMember& character);
    void Enter();
    void Delete();

    std::vector<TeamMember> characters; // the latest ones first
    RowList<size_t> places;
};

}
