/*
 * Keeps the keyboard on the number field that last had the focus, and lets a newly shown dialog
 * cancel the one before it.
 */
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
    // Hears clicks and keys of the whole screen, so it must leave the focus alone while the dialog
    // is hidden or a message box is open.
    auto takeBack = [this](const Event&) {
        if (IsVisible() && !IsTyping() && !Boxes().GetActiveMessageBoxCount()) typedIn.Focus();
    };
    clicks = GetScreenEvents().anyMouseUp.Connect(takeBack);
    keys = GetScreenEvents().anyKeyDown.Connect(takeBack);
}

NumberDialog::~NumberDialog() {
    if (newest == this) newest = nullptr;
}

void NumberDialog::Show() {
    if (NumberDialog* former = std::exchange(newest, this); former && former != this && former->IsVisible())
        former->Cancel();
    Dialog::Show();
}

}
