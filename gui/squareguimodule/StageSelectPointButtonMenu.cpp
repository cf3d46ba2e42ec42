/*
 * Shows a small menu beside a stage button and runs the command chosen for that stage. Open()
 * stores the stage and fits the buttons to the mode; the handlers built by Entry() read it at the
 * click. A mouse press outside the menu hides it.
 */
#include "gui/squareguimodule/StageSelectPointButtonMenu.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

const MirvoBase::Info::StageDisplayInfo* FindStageDisplay(const StageLocation& stage) {
    const auto* group = Database::DatabaseInstance().stageGroupManager.Retrieve(stage.StageGroupHash);
    // Levels count from 0: with three hashes, levels 0 to 2 are found. A missing group or a level
    // past the end gives hash 0.
    uint32_t hash = group && stage.Level < group->StageHashes.size() ? group->StageHashes[stage.Level] : 0;
    const auto* display = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StageInfos.Find(hash);
    if (!display) Log(Level::Warning, L"can not found stage info %d", hash);
    return display;
}

StageSelectPointButtonMenu::StageSelectPointButtonMenu(StageGUIBase& gui, const StageChoices& choices)
    : StageDialog(gui, L"MirvoStageSelectPointButtonMenu",
          {Entry(L"/QuickJoin", choices.quickJoin), Entry(L"/StartStage", choices.quickJoin),
              Entry(L"/ChangeStage", choices.change), Entry(L"/CreateStage", choices.createPrivate)}) {
    Hear(GetScreenEvents().anyMouseDown, [this](const Event& event) {
        if (!GetRoot().Contains(event.position)) Hide();
    });
}

// The command is copied into the handler, while the stage is read through this, so one binding
// serves every later Open().
Dialog::Binding StageSelectPointButtonMenu::Entry(
    const std::wstring& button, std::function<void(const StageLocation&)> command) {
    auto choose = [this, command] {
        Hide();
        command(stage);
    };
    return {button, On::Click, choose};
}

void StageSelectPointButtonMenu::Open(const StageLocation& chosen, View button, Mode mode) {
    stage = chosen;
    At(L"/QuickJoin").SetVisible(mode == Join);
    At(L"/CreateStage").SetEnabled(mode == Join);
    At(L"/ChangeStage").SetVisible(mode == Change);
    At(L"/StartStage").SetVisible(mode == Start);

    const auto* info = Database::DatabaseInstance().stageGroupManager.FindStage(stage);
    int least = info ? info->ProprietyMinLevel : 0, most = info ? info->ProprietyMaxLevel : 0;
    std::wstring label = LabelText(L"QuestGlobal_OptimumLevel");
    // The range needs both bounds. With 10 and 20 the label ends in "10~20", and a player of level
    // 25 gets the first colour below. Without stage info both are 0 and the text stays empty.
    At(L"/LevelText").SetText(least && most ? Format(L"%s : %d~%d", label, least, most) : L"");
    At(L"/LevelText").SetColor(state.player.level < least || state.player.level > most ? 0xFFF26522 : 0xFFFFFF00);

    GetRoot().PlaceOnScreen({button.GetArea().left + 25, button.GetArea().top + 35});
    Show();
}

}
