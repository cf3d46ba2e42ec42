/*
 * Joins three coin spinners into one amount and hands it to the caller's callback. Ask stores the
 * limit and both callbacks, and Finish runs one of them at most.
 */
#include "gui/slots/CMoneyDlg.h"

#include <utility>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

constexpr std::pair<const wchar_t*, uint32_t> Coins[] = {
    {L"/Back/GoldSpin", 10000}, {L"/Back/SilverSpin", 100}, {L"/Back/CooperSpin", 1}};

CMoneyDlg::CMoneyDlg()
    : NumberDialog(L"MirvoMoneyDlg", {Coins[0].first, Coins[1].first, Coins[2].first},
          {{L"/OkButton", On::Click, [this] { Finish(true); }}, {L"", On::Accept, [this] { Finish(true); }},
              {L"/CancelButton", On::Click, [this] { Cancel(); }}, {L"", On::Cancel, [this] { Cancel(); }}}) {
    for (auto [path, worth] : Coins)
        At(path).Bind(On::Change, [this, spinner = At(path)] {
            // With a limit of 250, 2 silver and 60 copper make 260, so the spinner that was
            // changed last falls back to 0.
            if (GetMoney() > limit) spinner.SetValue(0);
        });
}

void CMoneyDlg::Ask(uint32_t most, std::function<void(uint32_t)> onAnswer, std::function<void()> onCancel) {
    limit = most;
    answer = std::move(onAnswer);
    cancelled = std::move(onCancel);
    for (auto [path, worth] : Coins) {
        At(path).SetRange(0, worth == 10000 ? limit / worth : 99);
        At(path).SetValue(0);
    }
    Show();
    TakeKeyboard();
}

uint64_t CMoneyDlg::GetMoney() const {
    // Near the 32-bit limit, gold plus 99 silver and 99 copper would overflow 32 bits.
    uint64_t sum = 0;
    for (auto [path, worth] : Coins) sum += uint64_t(At(path).GetValue()) * worth;
    return sum;
}

void CMoneyDlg::Finish(bool accepted) {
    Hide();
    // Both callbacks are taken out before one runs, so it may call Ask again without losing the
    // new ones.
    auto yes = std::exchange(answer, {});
    auto no = std::exchange(cancelled, {});
    if (accepted && yes) yes(uint32_t(std::min<uint64_t>(GetMoney(), limit)));
    if (!accepted && no) no();
}

}
