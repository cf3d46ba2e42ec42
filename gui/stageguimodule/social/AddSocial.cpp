#include "gui/stageguimodule/social/AddSocial.h"

#include "gui/core/GUIManager.h"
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
    auto& manager = GUIManager::Instance();
    gui.Add<PartyLink>(dynamic_cast<PartyGUI&>(*manager.partyGUI), questions);
    gui.Add<GuildProtocol>(dynamic_cast<GuildGUI&>(*manager.guildGUI), questions);
}

}
