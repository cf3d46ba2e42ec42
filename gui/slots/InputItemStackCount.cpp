#include "gui/slots/InputItemStackCount.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

constexpr auto CountInput = L"/CountInputBack/CountInput";

InputItemStackCount::InputItemStackCount()
    : Dialog(L"MirvoQuantityDlg",
          {{L"/OKButton", On::Click, [this] { Accept(); }}, {L"", On::Accept, [this] { Accept(); }},
              {L"/CancelButton", On::Click, [this] { Hide(); }}}) {}

void InputItemStackCount::Pick(const Drag& wanted, bool whole) {
    drag = wanted;
    drag.count = drag.stack.count;
    Hide();
    if (whole || drag.count < 2) return Cursor::Begin(drag);
    At(L"/CountInputBack/Most").SetText(Format(L"/ %d", drag.stack.count));
    At(CountInput).SetRange(1, drag.stack.count);
    At(CountInput).SetValue(drag.stack.count);
    GetRoot().PlaceOnScreen(GetMousePosition());
    Show();
    TakeKeyboard();
}

void InputItemStackCount::Accept() {
    Hide();
    drag.count = std::clamp(int(At(CountInput).GetValue()), 1, drag.stack.count);
    Cursor::Begin(drag);
}

}
