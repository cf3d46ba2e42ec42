#pragma once

#include "gui/core/RowList.h"
#include "gui/lobby/HallPage.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Where the player chooses the class of a new hero, watches him and names him.
class CharacterMakeWindow : public HallPage {
public:
    explicit CharacterMakeWindow(LobbyGUIForCEGUI& lobby);

    void Refresh() override;

private:
    void ShowSelected();
    void PlayMotion(size_t motion);
    void AskName();

    RowList<int32_t> classes;
    std::wstring typedName; // offered again when it was refused
};

}
