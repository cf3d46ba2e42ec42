/*
 * Draws the row of bag tabs and tells how long a rented bag lasts. A click may change the
 * selection, then redraws the tabs and signals chosen; the mouse entering a tab also redraws,
 * which brings the remaining time in the tooltips up to date. The handlers hold this, so the bar
 * must stay at its address.
 */
#include "gui/slots/BagBar.h"

#include "gui/core/GUIManager.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

static std::wstring Label(const std::wstring& name) {
    return Locale::GetLocaleString(L"$UI.Stage.Label." + name + L"$");
}

std::wstring DescribeTerm(const Bags::Bag& bag, const wchar_t* gap) {
    // A bag without an end gets no text.
    if (bag.expiry == DateTime::Infinite) return {};
    int64_t seconds = GUIManager::Instance().GetSession().clock.GetSecondsUntil(bag.expiry), hours = seconds / 3600,
            days = hours / 24;
    if (seconds <= 0) return Label(bag.expired ? L"CashItem_DelayTerminate" : L"CashItem_BagSoonDisable");
    std::wstring left = std::to_wstring(seconds / 60) + Label(L"Minute");
    if (hours) left = std::to_wstring(hours) + Label(L"Time");
    // The largest unit that fits replaces the smaller ones. 7200 seconds give 2 hours, while 90000
    // seconds are 25 hours, thus one full day, and show as 2 days because the day that has begun
    // counts.
    if (days) left = std::to_wstring(days + 1) + Label(L"Day");
    return Label(L"CashItem_WaitTime_Label") + gap + left;
}

BagBar::BagBar(View parent, const Bags& bags, std::wstring lockedText)
    : buttons(L"BagBar", {}, parent), bags(bags), lockedText(std::move(lockedText)) {
    for (int index = 0; index < BagCount; ++index) {
        GetButton(index).Bind(On::MouseEnter, [this] { Refresh(); });
        GetButton(index).Bind(On::Click, [this, index] {
            // A click on a bag that the player lacks leaves the selection as it was, but chosen is
            // still signalled.
            if (this->bags.FindBag(this->bags.firstNumber + index)->owned) selected = index;
            Refresh();
            chosen();
        });
    }
    Refresh();
    buttons.Show();
}

View BagBar::GetButton(int index) const { return buttons.At(Format(L"/Bagbutton%02d", index + 1)); }

// A bag that the player lacks only looks disabled: a disabled window shows no tooltip.
void BagBar::Refresh() {
    for (int index = 0; index < BagCount; ++index) {
        const Bags::Bag& bag = *bags.FindBag(bags.firstNumber + index);
        // The selected look goes before the disabled one. Null stands for an ordinary tab, which
        // alone gets a different image under the mouse.
        const wchar_t* fixed = index == selected ? L"Mirvo/tab-selected" : !bag.owned ? L"Mirvo/tab-disabled" : nullptr;
        View button = GetButton(index);
        button.SetProperty(L"NormalImage", fixed ? fixed : L"Mirvo/tab-normal");
        for (auto look : {L"HoverImage", L"PushedImage"}) button.SetProperty(look, fixed ? fixed : L"Mirvo/tab-hover");
        for (auto look : {L"NormalTextColour", L"HoverTextColour", L"PushedTextColour"})
            button.SetProperty(look, !bag.owned ? L"FF80969C" : bag.expired ? L"FFFF6A4D" : L"FFF3EAD6");
        button.SetTooltip(bag.owned ? DescribeTerm(bag, L"\n") : Label(lockedText));
    }
}

}
