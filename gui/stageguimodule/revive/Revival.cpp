/*
 * Turns what happens on the stage into offers of a revival. The constructor ties deaths, revivals,
 * server messages and commands to handlers; Died then picks by the group's GhostRule whether an
 * offer opens at once or is left to Update, which makes and withdraws it as the ghost nears or
 * leaves the place where he fell. The dialogs send the answers themselves. deathPosition is what
 * keeps Update at work: Died sets it, and CloseAll clears it once the mission is cleared or the
 * local player lives again.
 */
#include "gui/stageguimodule/revive/Revival.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/item/Inventory.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr float OfferDistance = 60;

// Members are initialised in the order of their declaration, so continueDisplay must stay declared
// before askBox, which keeps a reference to it.
Revival::Revival(StageGUIBase& gui)
    : Feature(gui.state), gui(gui), rebirth(gui.Add<CRebirthDlg>()), coinRebirth(gui.Add<CCoinRebirthDlg>()),
      continueDisplay(gui.Add<ContinueDisplay>()), askBox(gui.Add<CoinReviveAskBox>(continueDisplay)),
      hint(L"GhostHint", {}, gui.GetRoot()) {
    Hear(state.objects.died, [this](const PlayerData& player, uint32_t) {
        if (state.objects.IsLocal(player.serial)) Died();
    });
    Hear(state.objects.revived, [this](const PlayerData& player) { Revived(player); });
    Hear(state.mission.cleared, [this](bool) { CloseAll(); });
    Hear(gui.commands[L"Rebirth"], [this](const auto&) { rebirth.Open(); });
    Hear(gui.commands[L"CoinRebirth"], [this](const auto&) {
        coinRebirth.enabled = true;
        coinRebirth.Open();
    });
    Hear(gui.commands[L"LoadStage"], [this](const auto&) { continueDisplay.Hide(); });
    // What follows is heard outside PvP only: the party's last count, the answer to the free
    // revival, and the commands for both.
    if (state.place.IsPvp()) return;

    Receive<FromServer::AskContinueStage>([this](const auto&) { AskContinueStage(); });
    Receive<FromServer::InstantCoinRevive>([this](const auto& m) {
        Log(Level::Info, L"InstantCoinRevive result = %d", m.Result);
        // Any result but 0 marks the free revival as spent, which keeps askBox closed from then on
        // and lets the hint say that nothing is left.
        askBox.spent = m.Result != 0;
        if (m.Result) state.notices.Box(L"Stage_Failed_InstantCoinRevive");
        // Ends the wait that began with the Request in CoinReviveAskBox::Revive.
        state.link.Answered();
    });
    Hear(gui.commands[L"F5"], [this](const auto&) { OnF5(); });
    Hear(gui.commands[L"Continue"], [this](const auto&) { continueDisplay.Open(true); });
}

void Revival::Died() {
    if (state.mission.ended) return;
    const Database::Info::StageGroup& group = *state.place.group;
    bool hasLives = state.player.lives;
    coinRebirth.enabled = !state.place.IsPvp();
    // Starts as false so that the first Update, with the ghost still at distance 0, sees a change
    // and makes the offer.
    nearDeathPosition = false;
    if (group.GhostRule == group.WhereTheyFell) deathPosition = gui.scene.GetObjectPosition(state.player.serial);
    else if (group.GhostRule == group.Anywhere && hasLives) rebirth.Open();
    // The rest is for AfterCount alone: a notice for everyone who falls, then, with a life left, a
    // sound and an offer that closes by itself.
    if (group.GhostRule != group.AfterCount) return;

    state.notices.Info(SystemChatText(hasLives ? L"Stage_PvpDead_ReSponeMessage" : L"Stage_PvpDead_HaveNotLife"));
    if (!hasLives) return;
    state.notices.sound(L"ReviveCound");
    rebirth.Open(true);
}

void Revival::Revived(const PlayerData& player) {
    // Anyone's revival ends the party's last count, but the other offers close only when it is the
    // local player who was revived.
    if (continueDisplay.IsRunning()) {
        state.notices.Info(player.name + SystemChatText(L"ChattingMessage_UserReviveUsingCoin"));
        continueDisplay.Hide();
        askBox.Hide();
    }
    if (state.objects.IsLocal(player.serial)) CloseAll();
}

void Revival::CloseAll() {
    for (StageDialog* dialog : std::initializer_list<StageDialog*>{&rebirth, &coinRebirth, &continueDisplay, &askBox})
        dialog->Hide();
    hint.Hide();
    // Without a position Update returns at once, so neither the hint nor an offer can come back
    // before the next death.
    deathPosition.reset();
}

void Revival::Update(float) {
    if (!deathPosition) return;
    Math::Vector3 way = gui.scene.GetObjectPosition(state.player.serial) - *deathPosition;
    // Measured on the ground, without height: a way of 36 by 48 is exactly 60 and no longer near.
    bool near = std::hypot(way.x, way.z) < OfferDistance;
    // Offer runs only when the ghost crosses the border, not on each frame, so a panel the player
    // closed doesn't spring open again while he stands there.
    if (std::exchange(nearDeathPosition, near) != near) Offer(near);

    bool offered = coinRebirth.IsVisible() || continueDisplay.IsVisible() || askBox.IsVisible();
    // With a life the hint shows while he is away from the place; without one, as long as no offer
    // is on the screen.
    hint.GetRoot().SetVisible(state.player.lives ? !near : !offered);
    const bool hasNothing = askBox.spent && !state.inventory.GetCoinItemCount();
    hint.At(L"/Text").SetText(Locale::LocalizeText(state.player.lives ? L"$Adventure.GhostStrays$"
                                                   : hasNothing       ? L"$Adventure.GhostHasNothing$"
                                                                      : L"$Adventure.GhostWithoutLives$"));
}

void Revival::Offer(bool near) {
    if (!near) {
        rebirth.Hide();
        coinRebirth.Hide();
        askBox.Hide();
    } else if (state.player.lives) rebirth.Open();
    else if (!state.inventory.GetCoinItemCount()) askBox.Open();
    else if (!continueDisplay.IsRunning()) coinRebirth.Open();
}

void Revival::AskContinueStage() {
    Log(Level::Trace, L"[AskContinueStage]");
    if (state.mission.ended) return;
    coinRebirth.Hide();
    // Without a coin the count still runs, but the panel with its button stays hidden.
    continueDisplay.Open(state.inventory.GetCoinItemCount() > 0);
}

void Revival::OnF5() {
    // Visible, not merely running: without a coin the count runs with its panel hidden, and the
    // key must then go on to askBox.
    if (continueDisplay.IsVisible()) return continueDisplay.RequestRevive();
    if (!state.player.dead || state.player.lives || coinRebirth.IsVisible()) return;
    if (state.inventory.GetCoinItemCount()) WhenFree([this] { RequestCoinRevive(state); });
    else if (askBox.spent) state.notices.Box(L"Stage_NotExistReviveStone");
    else askBox.Open();
}

}
