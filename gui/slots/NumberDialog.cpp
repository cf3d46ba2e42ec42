#include "gui/slots/NumberDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

NumberDialog::NumberDialog(
    const std::wstring& layout, const std::vector<std::wstring>& spinners, const std::vector<Binding>& bindings)
    : Dialog(layout, bindings) {
    GetRoot().SetTurn(Turn::Question);
    for (const std::wstring& path : spinners) {
        View field = At(path + L"/__auto_editbox__");
        field.Bind(On::Focus, [=, this] { typedIn = field; });
    }
    clicks = GetScreenEvents().anyMouseUp.Connect([this](const Event&) {
        if (IsVisible() && !IsTyping()) typedIn.Focus();
    });
}

}
