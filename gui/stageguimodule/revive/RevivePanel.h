#pragma once

#include "base/Wait.h"
#include "gui/clientlogic/item/CoolDown.h"
#include "gui/drawing/FlashBase.h"
#include "gui/stageguimodule/frame/StageDialog.h"

// What a fallen player is offered.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Uses the first revive coin; false without one, or while a request waits. Only the server ends the wait.
bool RequestCoinRevive(StageState& state);

// A panel that shows what a revival costs and how many of that the player has.
class RevivePanel : public StageDialog {
protected:
    using StageDialog::StageDialog;

    void ShowCount(int count, const wchar_t* format = L"%d");
    void ShowCoins();
};

// Ten seconds in the middle of the screen.
class ReviveCountDown : public Dialog {
public:
    explicit ReviveCountDown(StageGUIBase& gui);
    void Show() override;
    void Hide() override;

    // True when it has just run out.
    bool Update(float seconds);

private:
    StageGUIBase& gui;
    FlashBase movie;
    CoolDown time;
};

// Offers a spare life.
class CRebirthDlg : public RevivePanel {
public:
    explicit CRebirthDlg(StageGUIBase& gui);
    void Open(bool autoClose = false); // true where the server revives unasked
    void Update(float seconds) override;

private:
    void Refresh() override;
    void Revive();

    Wait untilClose;
};

// Offers a coin for ten seconds, once for each death.
class CCoinRebirthDlg : public RevivePanel {
public:
    explicit CCoinRebirthDlg(StageGUIBase& gui);
    void Open();
    void Hide() override;
    void Update(float seconds) override;

    bool enabled = false;

private:
    void Refresh() override { ShowCoins(); }
    void Answer(bool revive);

    ReviveCountDown countDown{gui};
};

// The last ten seconds when the whole party is down, with a button for who has a coin.
class ContinueDisplay : public RevivePanel {
public:
    explicit ContinueDisplay(StageGUIBase& gui);
    bool IsRunning() const { return countDown.IsVisible(); }
    void Open(bool withButton);
    void Hide() override;
    void Update(float seconds) override;
    void RequestRevive();

private:
    void Refresh() override { ShowCoins(); }

    ReviveCountDown countDown{gui};
    bool requestSent = false;
};

// For who has neither life nor coin: the free revival that each island has, a coin found meanwhile, or to give up.
class CoinReviveAskBox : public RevivePanel {
public:
    CoinReviveAskBox(StageGUIBase& gui, ContinueDisplay& continueDisplay);
    void Open();

    bool spent = false; // then it stays closed

private:
    void Revive(bool mayBuy);
    void GiveUp();

    ContinueDisplay& continueDisplay;
};

}
