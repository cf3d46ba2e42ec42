#pragma once

#include "gui/core/Dialog.h"
#include "gui/pvp/PvpStageTable.h"
#include "gui/pvp/Room.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The rules of a new room, or those of the player's own.
class PvPRoomCreate : public Dialog {
public:
    explicit PvPRoomCreate(IPvPGUI::IEventListener& listener);

    void OpenForCreate() { Open(nullptr); }
    void OpenForChange(const Room& ownRoom) { Open(&ownRoom); }

private:
    void Open(const Room* ownRoom);
    void Reset();
    void ShowRoomsOwnRules();
    void ChooseMap(void (PvpStageTable::*step)());
    void ToggleMode();
    void OnStageChanged();
    void SetRoomLimit(const MirvoBase::Info::PvpStageInfo& stage);
    void OnPrivateChanged();
    bool KeepsPassword() const;
    void ShowHint();
    void SetTitle(const std::wstring& text);
    void Create();

    IPvPGUI::IEventListener& listener;
    const Room* room = nullptr; // that is being changed
    PvpStageTable maps;
    View title = At(L"/RoomTitle"), isPrivate = At(L"/Private"), password = At(L"/Password");
    View randomTeam = At(L"/RandomTeam"), limit = At(L"/Limit");
    View killCount = At(L"/BattleGround/KillCount"), timeLimit = At(L"/BattleGround/TimeLimit");
};

}
