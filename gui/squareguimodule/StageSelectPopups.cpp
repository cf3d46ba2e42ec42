/*
 * Holds three small dialogs with which a stage is chosen and a room key is typed. The button menu
 * and the dungeon popup both remember or select a stage and pass it to commands supplied by their
 * owner, hiding themselves first. The key window does the same with a text, through the function
 * given to its Open(). FindStageDisplay() supplies the titles and descriptions of the dungeon
 * popup.
 */
#include "gui/squareguimodule/StageSelectPopups.h"

#include "Info/InfoDatabase.h"
#include "displaydata/ForbiddenWords.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/item/PlayerStore.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

const MirvoBase::Info::StageDisplayInfo* FindStageDisplay(const StageLocation& stage) {
    const auto* group = Database::DatabaseInstance().stageGroupManager.Retrieve(stage.StageGroupHash);
    // The level is an index from 0, so a group with two hashes knows levels 0 and 1. Otherwise the
    // hash is 0, and callers must be ready for a null result.
    uint32_t hash = group && stage.Level < group->StageHashes.size() ? group->StageHashes[stage.Level] : 0;
    const auto* display = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StageInfos.Find(hash);
    if (!display) Log(Level::Warning, L"can not found stage info %d", hash);
    return display;
}

StageSelectPointButtonMenu::StageSelectPointButtonMenu(StageGUIBase& gui, const StageChoices& choices)
    : StageDialog(gui, L"MirvoStageSelectPointButtonMenu",
          {Entry(L"/QuickJoin", choices.quickJoin), Entry(L"/StartStage", choices.quickJoin),
              Entry(L"/ChangeStage", choices.change), Entry(L"/CreateStage", choices.createPrivate)}) {
    // Presses inside the root are left alone so that the menu's own buttons can still receive
    // their click.
    Hear(GetScreenEvents().anyMouseDown, [this](const Event& event) {
        if (!GetRoot().Contains(event.position)) Hide();
    });
}

// Builds the binding of one button. The handler owns a copy of the command but looks up the stage
// when clicked, so it acts on the stage of the latest Open().
Dialog::Binding StageSelectPointButtonMenu::Entry(
    const std::wstring& button, std::function<void(const StageLocation&)> command) {
    auto choose = [this, command] {
        Hide();
        command(stage);
    };
    return {button, On::Click, choose};
}

// Quick join and start run the same command and differ only in the mode that shows them. The
// create button stays in view in each mode but is enabled only for Join.
void StageSelectPointButtonMenu::Open(const StageLocation& chosen, View button, Mode mode) {
    stage = chosen;
    At(L"/QuickJoin").SetVisible(mode == Join);
    At(L"/CreateStage").SetEnabled(mode == Join);
    At(L"/ChangeStage").SetVisible(mode == Change);
    At(L"/StartStage").SetVisible(mode == Start);

    // The chosen group and level must exist here. The entry itself may be null, which leaves both
    // level bounds at 0.
    const auto* info =
        Database::DatabaseInstance().stageGroupManager.Retrieve(stage.StageGroupHash)->Stages[stage.Level];
    int least = info ? info->ProprietyMinLevel : 0, most = info ? info->ProprietyMaxLevel : 0;
    std::wstring label = LocalizeText(L"$UI.Global.Label.QuestGlobal_OptimumLevel$");
    // Text appears only if both bounds are set. For 30 and 40, a player of level 29 or 41 gets the
    // first colour of the next line and one of level 30 to 40 the second.
    At(L"/LevelText").SetText(least && most ? Format(L"%s : %d~%d", label, least, most) : L"");
    At(L"/LevelText").SetColor(state.player.level < least || state.player.level > most ? 0xFFF26522 : 0xFFFFFF00);

    GetRoot().PlaceOnScreen({button.GetArea().left + 25, button.GetArea().top + 35});
    Show();
}

// Inside the handlers this->choices is the dialog's own copy; the constructor's parameter of that
// name is not captured.
StageSelectDungeonsPopup::StageSelectDungeonsPopup(StageGUIBase& gui, const StageChoices& choices)
    : StageDialog(gui, L"MirvoStageSelectDungeonsPopup",
          {
              {L"/Join.Button", On::Click, [this] { Choose(this->choices.change); }},
              {L"/CreatePrivateRoom.Button", On::Click, [this] { Choose(this->choices.createPrivate); }},
              {L"/DungeonList.TListBox", On::Change, [this] { Invalidate(); }},
          }),
      choices(choices), stages(At(L"/DungeonList.TListBox"), L"ItemEntry/TextItem",
                            {{L"", On::DoubleClick, [this](const auto&) { Choose(this->choices.change); }}}) {}

// Needs a non-empty list, as the first stage is selected at once. A stage without display data
// still gets a row, with empty text, so it can be chosen like the others.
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

// Runs after the selection changes, and clears both texts if nothing is selected or the stage has
// no display data.
void StageSelectDungeonsPopup::Refresh() {
    auto stage = stages.GetSelected();
    const auto* display = stage ? FindStageDisplay(*stage) : nullptr;
    At(L"/DungeonName.Text").SetText(display ? LocalizeText(display->TitleId) : L"");
    At(L"/DescriptionDungeon.Text").SetText(display ? LocalizeText(display->DescriptionId) : L"");
}

// The selection is taken before the window hides, and the command runs last, so it may open
// another window in this one's place.
void StageSelectDungeonsPopup::Choose(const std::function<void(const StageLocation&)>& command) {
    auto stage = stages.GetSelected();
    if (!stage) return;
    Hide();
    command(*stage);
}

// The button and the accept key share Confirm(). Cancelling just hides the window, and the stored
// answer is not called.
SecretRoomWindow::SecretRoomWindow(StageGUIBase& gui, const std::wstring& layout, const std::wstring& button)
    : StageDialog(gui, layout,
          {
              {button, On::Click, [this] { Confirm(); }},
              {L"", On::Accept, [this] { Confirm(); }},
              {L"", On::Cancel, [this] { Hide(); }},
              {L"/Close.Button", On::Click, [this] { Hide(); }},
          }) {}

// Each opening replaces the earlier answer and empties the field, so no key is left over from the
// last use.
void SecretRoomWindow::Open(std::function<void(const std::optional<std::wstring>&)> answer) {
    confirmed = std::move(answer);
    At(L"/RoomKey.EditBox").SetText(L"");
    Show();
    TakeKeyboard();
}

void SecretRoomWindow::Confirm() {
    std::wstring key = At(L"/RoomKey.EditBox").GetText();
    // An empty field or an open store returns before Hide(), so the window stays up and the player
    // can try again.
    if (key.empty()) return;
    if (state.store.IsOwn()) return state.notices.Box(L"Store_GameStart_StoreUseState");
    Hide();
    // A key must pass both the word check and the length check with bounds 4 and 16. If it fails,
    // the box is shown here and the answer is still called, with nothing in it, so the receiver
    // has to handle that case.
    bool valid = MirvoBase::IsAllowedName(key) && MirvoBase::IsValidTextLength(key, 4, 16);
    if (!valid) state.notices.Box(L"JoinPrivateStage_Error_WrongPassword");
    confirmed(valid ? std::optional(key) : std::nullopt);
}

}
