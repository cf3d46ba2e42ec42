#include "gui/stageguimodule/social/AddSocial.h"

#include "gui/core/GUIManager.h"
#include "gui/stageguimodule/social/CPartnerInfoDlg.h"
#include "gui/stageguimodule/social/GuildProtocol.h"
#include "gui/stageguimodule/social/PartyDisplay.h"
#include "gui/stageguimodule/social/PartyInvitation.h"
#include "gui/stageguimodule/social/PartyLink.h"
#include "gui/stageguimodule/social/PlayerContextMenu.h"
#include "gui/stageguimodule/social/VotePopups.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddSocial(StageGUIBase& gui) {
    gui.Add<PartyDisplay>();
    auto& questions = gui.Add<TimedQuestions>();
    gui.Add<PartyInvitation>(questions);
    gui.Add<PartyVote>(questions);
    gui.Add<VoteApplicationPopup>();
    gui.Add<CPartnerInfoDlg>();
    gui.Add<PlayerContextMenu>();
    if (auto* party = dynamic_cast<PartyGUI*>(GUIManager::Instance().partyGUI)) gui.Add<PartyLink>(*party, questions);
    if (auto* guild = dynamic_cast<GuildGUI*>(GUIManager::Instance().guildGUI))
        gui.Add<GuildProtocol>(*guild, questions);
}

}
