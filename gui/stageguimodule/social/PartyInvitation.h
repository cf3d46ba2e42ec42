#pragma once

#include "gui/clientlogic/ObjectData.h"
#include "gui/stageguimodule/social/TimedQuestions.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Asks other players into the party ("InviteParty Ann", or "InputParty" to type the name), and the player into theirs.
class PartyInvitation : public Feature {
public:
    PartyInvitation(StageGUIBase& gui, TimedQuestions& questions);

private:
    void InvitePartyByName(const std::wstring& typed);
    void ToggleInputParty();
    void ShowInvite(const PlayerData& inviter);

    StageGUIBase& gui;
    TimedQuestions& questions;
    int input = 0, question = 0; // a box, and one of the questions
    uint32_t inviterSerial = 0;
};

}
