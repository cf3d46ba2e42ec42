#include "gui/slots/InputItemStackCount.h"

#include "gui/slots/Spinner.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

constexpr auto CountInput = L"/CountInputBack/CountInput";

InputItemStackCount::InputItemStackCount()
    : Dialog(L"MirvoQuantityDlg",
          {{L"/OKButton", On::Click, [this] { Accept(); }}, {L"", On::Accept, [this] { Accept(); }},
              {L"/CancelButton", On::Click, [this] { Hide(); }}}) {}

void InputItemStackCount::Ask(const Drag& wanted) {
    drag = wanted;
    At(L"/CountInputBack/Most").SetText(Format(L"/ %d", drag.stack.count));
    CEGUI::Window& window = *GetRoot().Get();
    auto mouse = window.getGUIContext().getMouseCursor().getPosition();
    auto size = window.getPixelSize(), screen = window.getParentPixelSize();
    GetRoot().SetPosition(
        std::min(mouse.d_x, screen.d_width - size.d_width), std::min(mouse.d_y, screen.d_height - size.d_height));
    Show();
    Spinner(At(CountInput)).Reset(1, drag.stack.count, drag.stack.count);
}

void InputItemStackCount::Accept() {
    Hide();
    drag.count = Spinner(At(CountInput)).GetValue();
    Cursor::Begin(drag);
}

}
