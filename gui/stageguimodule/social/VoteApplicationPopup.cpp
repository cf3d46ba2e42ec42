/*
 * Lets the player choose a party member and asks the party for a vote to kick them. Refresh fills
 * the list and enables the left button only while a name is selected, so a change in the list has
 * to invalidate the popup.
 */
#include "gui/stageguimodule/social/VoteApplicationPopup.h"

#include "gui/clientlogic/Party.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

VoteApplicationPopup::VoteApplicationPopup(StageGUIBase& gui)
    : StageDialog(gui, L"MirvoVoteApplicationPopup",
          {{L"/LeftBotton", On::Click, [this] { Choose(); }}, {L"/RightBotton", On::Click, [this] { Hide(); }},
              {L"/UserListBox", On::Change, [this] { Invalidate(); }}, {L"", On::Cancel, [this] { Hide(); }}}) {
    Hear(gui.commands[L"VoteKick"], [this](const auto&) {
        if (state.place.IsSquare()) return state.notices.Box(L"Vote_KickPlayer_Error_IsSquare");
        // A choice from an earlier opening must not be carried over.
        users.Unselect();
        Show();
    });
    Watch(state.party.changed);
}

void VoteApplicationPopup::Refresh() {
    users.Show(state.party.members, &Party::Member::name, [](View row, const auto& user) { row.SetText(user.name); });
    At(L"/LeftBotton").SetEnabled(users.GetSelected().has_value());
}

void VoteApplicationPopup::Choose() {
    auto name = users.GetSelected();
    if (!name) return;
    Hide();
    state.party.RequestVoteKick(*name);
}

}
