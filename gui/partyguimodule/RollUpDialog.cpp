/*
 * Lets a dialog shrink to its title bar and grow back, with fullHeight serving both as the
 * rolled-up flag and as the height to return to.
 */
#include "gui/partyguimodule/RollUpDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr float RolledUpHeight = 64; // the least that its frame takes

RollUpDialog::RollUpDialog(const std::wstring& layout, const std::vector<Binding>& bindings)
    : Dialog(layout, bindings, GetStageWindows()) {
    auto toggle = [this] { RollUp(!fullHeight); };
    At(L"/RollUp").Bind(On::Click, toggle);
    At(L"/__auto_titlebar__").Bind(On::DoubleClick, toggle);
}

void RollUpDialog::Show() {
    if (fullHeight) RollUp(false);
    Dialog::Show();
}

// RollUp(false) needs a stored height, so both callers check fullHeight first. The size is read
// before it changes: 400 is stored, 64 is set, and later 400 returns.
void RollUpDialog::RollUp(bool up) {
    Math::Vector2 size = GetRoot().GetSize();
    GetRoot().SetSize(size.x, up ? RolledUpHeight : *fullHeight);
    fullHeight = up ? std::optional(size.y) : std::nullopt;
    At(L"/Body").SetVisible(!up);
    At(L"/RollUp").SetImage(up ? L"Mirvo/glyph-plus" : L"Mirvo/glyph-minus");
}

}
