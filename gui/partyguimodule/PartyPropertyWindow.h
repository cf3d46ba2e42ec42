#pragma once

#include "community/OwnParty.h"
#include "gui/core/Dialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The rules of a new party room, or of the player's own.
class PartyPropertyWindow : public Dialog {
public:
    explicit PartyPropertyWindow(Community::OwnParty& party);

    // Without a room it creates one.
    void Open(const Community::CommunityRoomInfo* room);

    // Creates or changes the room, and closes unless that is refused.
    void Confirm();

private:
    void ShowLevels();
    void ShowPassword();

    Community::OwnParty& party;
    bool creating = true;
    View title = At(L"/Name.EditBox"), category = At(L"/Category.ComboBox"), memberCount = At(L"/MemberCount.ComboBox");
    View limited = At(L"/LimitLevel.CheckButton"), low = At(L"/LowLevel.Spinner"), high = At(L"/HighLevel.Spinner");
    View secret = At(L"/SecretRoom.CheckButton"), password = At(L"/SecretKey.EditBox");
};

}
