/*
 * Shows an open vote as a timed question, and after the player's own vote as a notice with the
 * same clock. An own ballot skips the question.
 */
#include "gui/stageguimodule/social/PartyVote.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PartyVote::PartyVote(StageGUIBase& gui, TimedQuestions& questions) : Feature(gui.state), questions(questions) {
    Hear(state.party.voteStarted, [this, &questions](const Party::Ballot& ballot) {
        Boxes().HideReplaceable();
        questions.Withdraw(shown);
        // The wait starts from this time: a vote cast after 6 seconds leaves 9 of the 15 for the
        // notice.
        elapsed = 0;
        // Left empty for an own ballot, which makes ShowVoteWait use the general waiting text.
        subject = ballot.isOwn ? L"" : ballot.subject;
        ballot.isOwn ? ShowVoteWait() : Ask(subject + L'\n' + ballot.question);
    });
    Hear(state.party.voted, [this, &questions] {
        questions.Withdraw(shown);
        ShowVoteWait();
    });
    Hear(state.party.voteEnded, [this, &questions] { questions.Withdraw(shown); });
}

void PartyVote::Ask(const std::wstring& text) {
    shown = questions.Ask({text, [this] { state.party.Vote(true); }, [this] { state.party.Vote(false); }});
}

void PartyVote::ShowVoteWait() {
    shown = questions.Ask(
        {.text = subject.empty() ? Locale::LocalizeText(L"$UI.Global.Vote.Vote_OtherPlayerVoteWaiting$") : subject,
            .elapsed = elapsed});
}

}
