#include "gui/slots/InputItemStackCount.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

constexpr auto CountInput = L"/CountInputBack/CountInput";

InputItemStackCount::InputItemStackCount()
    : Dialog(L"MirvoQuantityDlg",
          {{L"/OKButton", On::Click, [this] { Accept(); }}, {L"", On::Accept, [this] { Accept(); }},
              {L"/CancelButton", On::Click, [this] { Hide(); }}}) {}

void InputItemStackCount::Ask(const Drag& wanted) {
    drag = wanted;
    At(L"/CountInputBack/Most").SetText(Format(L"/ %d", drag.stack.count));
    At(CountInput).SetRange(1, drag.stack.count);
    At(CountInput).SetValue(drag.stack.count);
    GetRoot().PlaceOnScreen(GetMousePosition());
    Show();
    TakeKeyboard();
}

void InputItemStackCount::Accept() {
    Hide();
    drag.count = int(At(CountInput).GetValue());
    Cursor::Begin(drag);
}

}
