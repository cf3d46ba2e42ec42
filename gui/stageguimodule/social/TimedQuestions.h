#pragma once

#include "gui/core/Dialog.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"
#include "gui/stageguimodule/social/ProgressTimer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A question that is over after fifteen seconds. Without `yes` it is a notice.
struct TimedQuestion {
    std::wstring text;
    std::function<void()> yes = {}, no = {};
    std::function<void()> late = {}; // without it, no answer is a no
    float elapsed = 0;               // of the fifteen seconds
};

// Such a question with the time that is left, and its buttons.
class VoteProgressPopup : public Dialog {
public:
    VoteProgressPopup(View parent, TimedQuestion question, std::function<void(bool yes)> answer);

    // Only the newest question hears F1 and F2.
    void NameKeys(bool hearsThem);

    // False when the time is up.
    bool Update(float seconds);

    const TimedQuestion question;

private:
    bool hearsKeys = false;
    ProgressTimer timer{15, question.elapsed};
    int shownSeconds = -1;
};

// Votes, invitations and the guild's questions, one below the other. The fight goes on meanwhile.
class TimedQuestions : public Feature {
public:
    explicit TimedQuestions(StageGUIBase& gui);

    // Gives its number, which is never 0.
    int Ask(TimedQuestion question);
    void Withdraw(int number);

private:
    void Update(float seconds) override;
    void Answer(int number, bool yes);
    void Expire(int number);
    void Arrange();
    bool AreKeysFree() const;

    StageGUIBase& gui;
    std::map<int, VoteProgressPopup> popups; // by number
    int lastNumber = 0;
    bool keysFree = true;
};

}
