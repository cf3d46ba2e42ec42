#pragma once

#include "gui/partyguimodule/PartyGUI.h"
#include "gui/stageguimodule/social/TimedQuestions.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Joins the party rooms and the messenger, which outlast all stages, to this one.
class PartyLink : public Feature {
public:
    PartyLink(StageGUIBase& gui, PartyGUI& windows, TimedQuestions& questions);
    ~PartyLink() override;

private:
    void TellOfPlayer();
    void ShowRoomMembers();
    void SendAway(const std::wstring& name);

    StageGUIBase& gui;
    PartyGUI& windows;
    OwnParty& party = windows.party;
    ICommunityRelay& messenger;
    bool leaving = false; // the state may be that of the next stage by then
};

}
