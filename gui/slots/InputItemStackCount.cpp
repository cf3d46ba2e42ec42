/*
 * Asks for a count between 1 and the number carried, or answers at once when there is no choice.
 * Cancelling just hides the window and runs no callback.
 */
#include "gui/slots/InputItemStackCount.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

constexpr auto CountInput = L"/CountInputBack/CountInput";

InputItemStackCount::InputItemStackCount()
    : NumberDialog(L"MirvoQuantityDlg", {CountInput},
          {{L"/OKButton", On::Click, [this] { Accept(); }}, {L"", On::Accept, [this] { Accept(); }},
              {L"/CancelButton", On::Click, [this] { Hide(); }}}) {}

void InputItemStackCount::Ask(const Drag& drag, const ItemStack& there, std::function<void(int)> onAnswer) {
    Hide();
    // An empty target still leads to the question; one with another item doesn't.
    if (drag.whole || drag.count < 2 || (there && there.info != drag.stack.info)) return onAnswer(drag.count);
    most = drag.count;
    answer = std::move(onAnswer);
    At(L"/CountInputBack/Most").SetText(Format(L"/ %d", most));
    At(CountInput).SetRange(1, most);
    At(CountInput).SetValue(most);
    GetRoot().PlaceOnScreen(GetMousePosition());
    Show();
    TakeKeyboard();
}

void InputItemStackCount::Accept() {
    Hide();
    // The clamp holds for whatever the field contains: 12 of 10 becomes 10.
    answer(std::clamp(int(At(CountInput).GetValue()), 1, most));
}

}
