#pragma once

#include "gui/drawing/AnimationFlash.h"
#include "gui/squareguimodule/SecretRoomWindow.h"
#include "gui/squareguimodule/StageSelectDungeonsPopup.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The chart on which the player picks the next stage. The display database names its tabs and buttons; his licences
// open them.
class SelectStage : public StageDialog {
public:
    explicit SelectStage(StageGUIBase& gui);
    void Hide() override;
    void Update(float) override;

private:
    struct StageButton {
        std::vector<StageLocation> stages; // several for a dungeon
        View toolTip;                      // lies over it while it is disabled, for then it shows none itself
    };

    void InitStageButtons();
    void InitGroupTabs();
    StageChoices MakeChoices();

    void ShowStageSelect();
    void Refresh() override;
    void UpdateLicenses();
    void UpdateTabs();
    void UpdatePartyList();
    void SetFocusForLastStage();
    void Focus(const StageLocation& stage);

    bool IsOpen(const StageLocation& stage) const;
    std::optional<StageLocation> FindPossibleStage(const StageButton& button) const;
    std::vector<StageLocation> ListDungeonStages(const MirvoBase::Info::DungeonInfo& dungeon) const;
    void StageSelect(const std::wstring& button);
    bool MayJoinWithPassword();
    void JoinWithPassword();

    const MirvoBase::DisplayDatabase& display = MirvoBase::DisplayDatabase::Instance();
    std::map<std::wstring, StageButton> buttons; // by path
    RowList<std::wstring> party{At(L"/MirvoStageSelectPartyList"), L"TListBox/StageSelectPartyPlayerInfoItem"};

    View pointerWindow = GetRoot().Add(L"StageSelectPointer.layout"), pointedAt;
    AnimationFlash pointer{L"ui2/StageSelectpoint.swf", pointerWindow};
    Math::Vector2 pointerOffset;

    StageSelectPointButtonMenu menu;
    StageSelectDungeonsPopup dungeons;
    SecretRoomWindow createRoom, joinRoom;
    StageSelectPointButtonMenu::Mode mode = StageSelectPointButtonMenu::Join;
    std::shared_ptr<void> inputLock;
};

}
