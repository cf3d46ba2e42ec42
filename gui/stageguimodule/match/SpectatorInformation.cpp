/*
 * Shows the number of spectators and keeps their names in a list that the button opens and closes.
 */
#include "gui/stageguimodule/match/SpectatorInformation.h"

#include "gui/clientlogic/Match.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

SpectatorInformation::SpectatorInformation(StageGUIBase& gui)
    : StageDialog(gui, L"SpectatorInformation", {{L"/Bar/Button", On::Click, [this] { OnButtonClicked(); }}}) {
    Watch(state.match.changed);
    Show();
}

void SpectatorInformation::Refresh() {
    const auto& spectators = state.match.spectators;
    At(L"/Bar/Text").SetText(std::to_wstring(spectators.size()));
    constexpr float RowHeight = 24, Frame = 10;
    names.Show(spectators, std::identity(), [](View row, const std::wstring& name) { row.SetText(name); });
    // Three names need 24 * 3 + 10 = 82 in height. The list never grows beyond the size that the
    // layout gave it.
    popUp.SetSize(largest.x, std::min(RowHeight * float(spectators.size()) + Frame, largest.y));
}

void SpectatorInformation::OnButtonClicked() const {
    // With no spectators a click can still close the list but not open it.
    popUp.SetVisible(!popUp.IsVisible() && !state.match.spectators.empty());
}

}
