#pragma once

#include "gui/drawing/ScreenSprite.h"
#include "gui/stageguimodule/revive/ReviveDialogs.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct PlayerData;

// Decides what the fallen player is offered: a spare life, a coin, or to buy a revival. On an island his ghost may walk
// about, and the offer holds where he fell.
class Revival : public Feature {
public:
    explicit Revival(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    enum GhostRule { AtDeathPosition, AfterCount, Anywhere };

    void Died();
    void Revived(const PlayerData& player);
    void Offer(bool near);
    void AskContinueStage();
    void OnF5();
    void CloseAll();
    void UpdateReviveCount(float seconds);

    StageGUIBase& gui;
    CRebirthDlg& rebirth;
    CCoinRebirthDlg& coinRebirth;
    ContinueDisplay& continueDisplay;
    CoinReviveAskBox& askBox;

    std::optional<Math::Vector3> deathPosition;
    bool nearDeathPosition = false;

    int reviveCount = 0; // seconds, over the head
    float untilNextCount = 0;
    std::optional<AnimatedScreenSprite> reviveCountAnimation;
};

}
