#include "gui/stageguimodule/social/PartyVote.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PartyVote::PartyVote(StageGUIBase& gui, TimedQuestions& questions) : Feature(gui.state), questions(questions) {
    Hear(state.party.voteStarted, [this, &questions](const Party::Ballot& ballot) {
        Boxes().HideReplaceable();
        questions.Withdraw(shown);
        ballot.isOwn ? ShowVoteWait({}) : Ask(ballot);
    });
    Hear(state.party.voteEnded, [this, &questions] { questions.Withdraw(shown); });
}

void PartyVote::Ask(const Party::Ballot& ballot) {
    auto vote = [this, subject = ballot.subject](bool yes) {
        ShowVoteWait(subject);
        state.party.Vote(yes);
    };
    shown = questions.Ask({ballot.subject + L'\n' + ballot.question, [=] { vote(true); }, [=] { vote(false); }});
}

void PartyVote::ShowVoteWait(const std::wstring& subject) {
    shown = questions.Ask(
        {subject.empty() ? Locale::LocalizeText(L"$UI.Global.Vote.Vote_OtherPlayerVoteWaiting$") : subject});
}

}
