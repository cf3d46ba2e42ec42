/*
 * Keeps a column of popups that wait up to fifteen seconds for an answer. Ask adds one and returns
 * its number; a button, a key or the clock leads to Answer or Expire, which remove the popup and
 * then run its action, while Withdraw removes it silently. Numbers only grow, so the map runs from
 * oldest to newest, and the number of a popup that is gone finds nothing. Arrange follows such
 * changes to stack the popups and hand the keys to one question.
 */
#include "gui/stageguimodule/social/TimedQuestions.h"

#include "base/Find.h"
#include "gui/clientlogic/LocalPlayerData.h"

#include <ranges>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr size_t MostQuestions = 4; // that fit on the screen

VoteProgressPopup::VoteProgressPopup(View parent, TimedQuestion asked, std::function<void(bool)> answer)
    : Dialog(L"MirvoVoteApplicationPrograssPopup",
          {{L"/OkButton", On::Click, [answer] { answer(true); }},
              {L"/Nobutton", On::Click, [answer] { answer(false); }}},
          parent),
      question(std::move(asked)) {
    constexpr float Top = 16, Gap = 10, BarHeight = 16, ButtonsHeight = 40, Bottom = 14;
    View words = At(L"/Textbox");
    words.SetText(question.text);
    // Text 20 high puts the bar's top at 46, and the popup is then 116 high with buttons or 76
    // without.
    float height = words.GetTextHeight(), barTop = Top + height + Gap;
    words.SetSize(words.GetSize().x, height);
    At(L"/TimePrograssBar").SetPosition(At(L"/TimePrograssBar").GetPosition().x, barTop + 2);
    At(L"/TimeText").SetPosition(At(L"/TimeText").GetPosition().x, barTop);
    for (auto button : {L"/OkButton", L"/Nobutton"}) At(button).SetVisible(bool(question.yes));
    GetRoot().SetSize(GetRoot().GetSize().x, barTop + BarHeight + (question.yes ? ButtonsHeight : 0) + Bottom);
    if (question.yes) {
        for (bool yes : {true, false})
            GetRoot().Bind(yes ? On::Yes : On::No, [this, answer, yes](const Event& event) {
                // A question without the keys leaves the event to others.
                event.taken = hearsKeys;
                if (hearsKeys) answer(yes);
            });
        GetRoot().SetTurn(Turn::Question);
    }
    Show();
}

void VoteProgressPopup::NameKeys(bool hearsThem) {
    hearsKeys = hearsThem;
    const wchar_t* keys = hearsThem ? L"WithKey" : L"";
    At(L"/OkButton").SetText(Locale::LocalizeText(Format(L"$Social.Yes%s$", keys)));
    At(L"/Nobutton").SetText(Locale::LocalizeText(Format(L"$Social.No%s$", keys)));
}

bool VoteProgressPopup::Update(float seconds) {
    timer.Update(seconds);
    At(L"/TimePrograssBar").SetProgress(timer.GetRatio());
    // Rounds up, so 14.2 seconds show as 15 and 0.3 as 1.
    int left = int(timer.GetRemaining() + 1);
    if (std::exchange(shownSeconds, left) != left) At(L"/TimeText").SetText(std::to_wstring(left));
    return timer.GetRemaining() > 0;
}

TimedQuestions::TimedQuestions(StageGUIBase& gui) : Feature(gui.state), gui(gui) {}

int TimedQuestions::Ask(TimedQuestion question) {
    int number = ++lastNumber;
    popups.try_emplace(number, gui.GetRoot(), std::move(question), [=, this](bool yes) { Answer(number, yes); });
    // A fifth popup ends the oldest as if its time were up.
    if (popups.size() > MostQuestions) Expire(popups.begin()->first);
    Arrange();
    return number;
}

void TimedQuestions::Withdraw(int number) {
    if (popups.erase(number)) Arrange();
}

void TimedQuestions::Answer(int number, bool yes) {
    const VoteProgressPopup* popup = Find(popups, number);
    if (!popup) return;
    // Copied because Withdraw destroys the popup that holds it, and run last because it may ask a
    // new question.
    auto act = yes ? popup->question.yes : popup->question.no;
    Withdraw(number);
    if (act) act();
}

void TimedQuestions::Expire(int number) {
    const VoteProgressPopup* popup = Find(popups, number);
    if (!popup || !popup->question.late) return Answer(number, false);
    auto late = popup->question.late;
    Withdraw(number);
    late();
}

void TimedQuestions::Update(float seconds) {
    if (state.doing.watchingCinema) return; // which covers them
    // Gathered first, since Expire erases from the map that the loop walks.
    std::vector<int> expired;
    for (auto& [number, popup] : popups)
        if (!popup.Update(seconds)) expired.push_back(number);
    for (int number : expired) Expire(number);
    if (keysFree != AreKeysFree()) Arrange();
}

// F1 revives a fallen hero, and agrees to a trade.
bool TimedQuestions::AreKeysFree() const { return !state.doing.trading && !state.player.dead; }

void TimedQuestions::Arrange() {
    constexpr float Top = 112, Gap = 4;
    float y = Top;
    for (auto& [_, popup] : popups) {
        popup.GetRoot().SetPosition(popup.GetRoot().GetPosition().x, y);
        // After a first popup 116 high the next one starts at 112 + 116 + 4 = 232.
        y += popup.GetRoot().GetSize().y + Gap;
    }
    keysFree = AreKeysFree();
    bool hearsKeys = keysFree; // only the newest
    // Goes from newest to oldest and passes over notices; the exchange gives true to the first
    // question and false to the rest.
    for (auto& [_, popup] : popups | std::views::reverse)
        if (popup.question.yes) popup.NameKeys(std::exchange(hearsKeys, false));
}

}
