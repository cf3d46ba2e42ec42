/*
 * Lists the open stages of one dungeon and passes the selected one to a command given by the
 * owner. Open() fills the list, a change of selection invalidates the dialog, and Refresh() then
 * rewrites the name and description. The buttons and a double click all end in Choose().
 */
#include "gui/squareguimodule/StageSelectDungeonsPopup.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

// The handlers write this->choices to reach the member copy, since the bare name would mean the
// parameter, which they don't capture.
StageSelectDungeonsPopup::StageSelectDungeonsPopup(StageGUIBase& gui, const StageChoices& choices)
    : StageDialog(gui, L"MirvoStageSelectDungeonsPopup",
          {
              {L"/Join.Button", On::Click, [this] { Choose(this->choices.change); }},
              {L"/CreatePrivateRoom.Button", On::Click, [this] { Choose(this->choices.createPrivate); }},
              {L"/DungeonList.TListBox", On::Change, [this] { Invalidate(); }},
          }),
      choices(choices), stages(At(L"/DungeonList.TListBox"), L"ItemEntry/TextItem",
                            {{L"", On::DoubleClick, [this](const auto&) { Choose(this->choices.change); }}}) {}

// The list must hold at least one stage, because its first one is selected.
void StageSelectDungeonsPopup::Open(
    const MirvoBase::Info::DungeonInfo& dungeon, const std::vector<StageLocation>& open) {
    GetRoot().SetText(LocalizeText(dungeon.TitleId));
    At(L"/DungeonImage.Image").SetImage(dungeon.DungeonImagesetName);
    stages.Show(open, std::identity(), [](View row, const StageLocation& stage) {
        const auto* display = FindStageDisplay(stage);
        row.SetText(display ? LocalizeText(display->TitleId) : L"");
    });
    stages.Select(open.front());
    Show();
}

void StageSelectDungeonsPopup::Refresh() {
    auto stage = stages.GetSelected();
    const auto* display = stage ? FindStageDisplay(*stage) : nullptr;
    At(L"/DungeonName.Text").SetText(display ? LocalizeText(display->TitleId) : L"");
    At(L"/DescriptionDungeon.Text").SetText(display ? LocalizeText(display->DescriptionId) : L"");
}

void StageSelectDungeonsPopup::Choose(const std::function<void(const StageLocation&)>& command) {
    auto stage = stages.GetSelected();
    if (!stage) return;
    Hide();
    command(*stage);
}

}
