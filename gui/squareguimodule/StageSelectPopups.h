#pragma once

#include "displaydata/DisplayDatabase.h"
#include "gui/core/RowList.h"
#include "gui/stageguimodule/frame/StageDialog.h"

// The small windows of the stage selection.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What can be done with a chosen stage.
struct StageChoices {
    std::function<void(const StageLocation&)> quickJoin, change, createPrivate;
};

// How the stage is shown, or null with a log line.
const MirvoBase::Info::StageDisplayInfo* FindStageDisplay(const StageLocation& stage);

// Opens at the button of a stage.
class StageSelectPointButtonMenu : public StageDialog {
public:
    enum Mode { Join = 1, Change, Start };

    StageSelectPointButtonMenu(StageGUIBase& gui, const StageChoices& choices);
    void Open(const StageLocation& chosen, View button, Mode mode);

private:
    Binding Entry(const std::wstring& button, std::function<void(const StageLocation&)> command);

    StageLocation stage;
};

// The open stages of a dungeon.
class StageSelectDungeonsPopup : public StageDialog {
public:
    StageSelectDungeonsPopup(StageGUIBase& gui, const StageChoices& choices);
    void Open(const MirvoBase::Info::DungeonInfo& dungeon, const std::vector<StageLocation>& open);

private:
    void Refresh() override;
    void Choose(const std::function<void(const StageLocation&)>& command);

    const StageChoices choices;
    RowList<StageLocation> stages;
};

// Asks for the key of a private stage, to create one or to join it.
class SecretRoomWindow : public StageDialog {
public:
    SecretRoomWindow(StageGUIBase& gui, const std::wstring& layout, const std::wstring& button);

    // The answer gets the key, or nothing for one that can't be.
    void Open(std::function<void(const std::optional<std::wstring>& key)> answer);

private:
    void Confirm();

    std::function<void(const std::optional<std::wstring>&)> confirmed;
};

}
