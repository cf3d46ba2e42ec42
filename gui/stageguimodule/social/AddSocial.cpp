/*
 * Adds the party, guild and player features to the stage's GUI. TimedQuestions must come before
 * the features that take a reference to it, since they share that one set of questions.
 */
#include "gui/stageguimodule/social/AddSocial.h"

#include "gui/core/Community.h"
#include "gui/stageguimodule/social/CPartnerInfoDlg.h"
#include "gui/stageguimodule/social/GuildProtocol.h"
#include "gui/stageguimodule/social/PartyDisplay.h"
#include "gui/stageguimodule/social/PartyInvitation.h"
#include "gui/stageguimodule/social/PartyLink.h"
#include "gui/stageguimodule/social/PartyVote.h"
#include "gui/stageguimodule/social/PlayerContextMenu.h"
#include "gui/stageguimodule/social/VoteApplicationPopup.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddSocial(StageGUIBase& gui) {
    gui.Add<PartyDisplay>();
    auto& questions = gui.Add<TimedQuestions>();
    gui.Add<PartyInvitation>(questions);
    gui.Add<PartyVote>(questions);
    gui.Add<VoteApplicationPopup>();
    gui.Add<CPartnerInfoDlg>();
    gui.Add<PlayerContextMenu>();
    // GetParty must return a PartyGUI here; the reference cast throws std::bad_cast otherwise. The
    // same holds for GetGuild below.
    gui.Add<PartyLink>(dynamic_cast<PartyGUI&>(GetParty()), questions);
    gui.Add<GuildProtocol>(dynamic_cast<GuildGUI&>(GetGuild()), questions);
}

}
