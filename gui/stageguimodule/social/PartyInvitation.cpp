/*
 * Carries party invitations both ways. A name from a command or the input box goes through
 * InvitePartyByName to the community's party, and an invitation from another player becomes a
 * timed question whose answer goes to state.party. The inviter's serial and the question's number
 * are kept so that the question can be taken back.
 */
#include "gui/stageguimodule/social/PartyInvitation.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "gui/core/Community.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;
using Text = const std::wstring&;

PartyInvitation::PartyInvitation(StageGUIBase& gui, TimedQuestions& questions)
    : Feature(gui.state), gui(gui), questions(questions) {
    Hear(gui.commands[L"InviteParty"], [this](Text name) { InvitePartyByName(name); });
    Hear(gui.commands[L"InputParty"], [this](Text) { ToggleInputParty(); });
    Hear(state.party.invited, [this](const PlayerData& inviter) { ShowInvite(inviter); });
    Hear(state.objects.removed, [this, &questions](const ObjectData& object) {
        // When the inviter is gone the question goes too, without an answer. If it was already
        // answered, nothing happens.
        if (object.serial == inviterSerial) questions.Withdraw(question);
    });
}

void PartyInvitation::InvitePartyByName(Text typed) {
    if (typed.empty()) return;
    const PlayerData* player = state.objects.FindPlayer(typed);
    Text name = player ? player->name : typed;
    if (name == state.player.name) return state.notices.SystemMessage(Message(L"Party_InviteParty_Error_LocalePlayer"));
    // In a square an unknown name is still sent on, while on other stages the player must be among
    // its objects.
    if (!state.place.IsSquare()) {
        if (!player) return state.notices.Box(L"Party_InviteParty_Failed_CannotFoundPlayer");
        state.notices.Info(name + SystemChatText(L"Stage_InvitePartyToPlayer"));
    }
    GetParty().Invite(name);
}

void PartyInvitation::ToggleInputParty() {
    if (Boxes().IsShown(input)) return Boxes().Hide(input);
    input = gui.Ask(NameQuestion(
        LocalizeText(L"$UI.Global.InputMessageBox.InputParty$"), [this](Text name) { InvitePartyByName(name); }));
}

void PartyInvitation::ShowInvite(const PlayerData& inviter) {
    // A blocked player is refused at once, before any notice or question is shown.
    if (GetMessenger().IsBlocked(inviter.name)) return state.party.AnswerInvite(false);
    state.notices.Info(inviter.name + SystemChatText(L"Stage_InviteParty"));
    inviterSerial = inviter.serial;
    questions.Withdraw(question); // an answer doesn't say whose invitation it means
    question = questions.Ask({L'\'' + inviter.name + L'\'' + LocalizeText(L"$UI.Global.Vote.Vote_Ask_InviteParty$"),
        [this] { state.party.AnswerInvite(true); }, [this] { state.party.AnswerInvite(false); }});
}

}
