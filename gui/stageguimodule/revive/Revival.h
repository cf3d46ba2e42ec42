#pragma once

#include "gui/stageguimodule/revive/RevivePanel.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct PlayerData;

// Decides what the fallen player is offered: a spare life, a coin, or to buy a revival. On an island his ghost may walk
// about, and the offer holds where he fell.
class Revival : public Feature {
public:
    explicit Revival(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    void Died();
    void Revived(const PlayerData& player);
    void Offer(bool near);
    void AskContinueStage();
    void OnF5();
    void CloseAll();

    StageGUIBase& gui;
    CRebirthDlg& rebirth;
    CCoinRebirthDlg& coinRebirth;
    ContinueDisplay& continueDisplay;
    CoinReviveAskBox& askBox;
    Dialog hint; // the way back to life, while no offer is open

    std::optional<Math::Vector3> deathPosition;
    bool nearDeathPosition = false;
};

}
