#pragma once

#include "gui/clientlogic/ObjectData.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Asks other players into the party ("InviteParty Ann", or "InputParty" to type the name), and the player into theirs.
class PartyInvitation : public Feature {
public:
    explicit PartyInvitation(StageGUIBase& gui);

private:
    void InvitePartyByName(const std::wstring& name);
    void ToggleInputParty();
    void ShowInvite(const PlayerData& inviter);

    StageGUIBase& gui;
    int input = 0, question = 0; // boxes
    uint32_t inviterSerial = 0;
};

// A question that is over after fifteen seconds; that counts as a no, unless the caller knows better.
MirvoCEGUI::MessageBox TimedQuestion(const std::wstring& text, std::function<void()> yes, std::function<void()> no = {},
    std::function<void()> late = {});

}
