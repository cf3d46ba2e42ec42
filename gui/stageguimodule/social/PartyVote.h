#pragma once

#include "gui/clientlogic/Party.h"
#include "gui/stageguimodule/social/TimedQuestions.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The vote that is open: its question, then the wait for the others.
class PartyVote : public Feature {
public:
    PartyVote(StageGUIBase& gui, TimedQuestions& questions);

private:
    void Update(float seconds) override { elapsed += seconds; }
    void Ask(const std::wstring& text);
    void ShowVoteWait();

    TimedQuestions& questions;
    int shown = 0;
    float elapsed = 0;
    std::wstring subject; // once more while the others vote
};

}
