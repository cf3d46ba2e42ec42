/*
 * Runs a party vote through timed questions and offers the popup that asks for one. A started vote
 * shows the ballot, or just the wait if it is the player's own; an answer shows the wait and sends
 * the vote. The number of the latest popup is kept, so that the end of the vote can withdraw it.
 */
#include "gui/stageguimodule/social/VotePopups.h"

#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PartyVote::PartyVote(StageGUIBase& gui, TimedQuestions& questions) : Feature(gui.state), questions(questions) {
    Hear(state.party.voteStarted, [this, &questions](const Party::Ballot& ballot) {
        GUIManager::Instance().HideMsgBox();
        questions.Withdraw(shown);
        ballot.isOwn ? ShowVoteWait({}) : Ask(ballot);
    });
    Hear(state.party.voteEnded, [this, &questions] { questions.Withdraw(shown); });
}

void PartyVote::Ask(const Party::Ballot& ballot) {
    // Keeps a copy of the subject, as the answer comes after this call has returned.
    auto vote = [this, subject = ballot.subject](bool yes) {
        // Comes before Vote, so that the notice can already be withdrawn if the vote ends during
        // that call.
        ShowVoteWait(subject);
        state.party.Vote(yes);
    };
    shown = questions.Ask({ballot.subject + L'\n' + ballot.question, [=] { vote(true); }, [=] { vote(false); }});
}

void PartyVote::ShowVoteWait(const std::wstring& subject) {
    shown = questions.Ask(
        {subject.empty() ? Locale::LocalizeText(L"$UI.Global.Vote.Vote_OtherPlayerVoteWaiting$") : subject});
}

VoteApplicationPopup::VoteApplicationPopup(StageGUIBase& gui)
    : StageDialog(gui, L"MirvoVoteApplicationPopup",
          {{L"/LeftBotton", On::Click, [this] { Choose(); }}, {L"/RightBotton", On::Click, [this] { Hide(); }},
              {L"", On::Escape, [this] { Hide(); }}}) {
    Hear(gui.commands[L"VoteKick"], [this](const auto&) {
        if (state.place.IsSquare()) return state.notices.Box(L"Vote_KickPlayer_Error_IsSquare");
        users.Unselect();
        Show();
    });
    Watch(state.party.changed);
}

void VoteApplicationPopup::Refresh() {
    users.Show(state.party.members, &Party::Member::name, [](View row, const auto& user) { row.SetText(user.name); });
}

void VoteApplicationPopup::Choose() {
    auto name = users.GetSelected();
    // Without a selected name the popup stays open.
    if (!name) return;
    Hide();
    state.party.RequestVoteKick(*name);
}

}
