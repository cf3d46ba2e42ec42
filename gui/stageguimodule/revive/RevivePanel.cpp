/*
 * Holds the panels that ask a fallen player how he wants to return, and sends his answer to the
 * server. Each panel is opened from outside, refreshes its count when shown, and closes on an
 * answer or when its time is up. The two offers with a ten-second limit own a ReviveCountDown,
 * which they show, hide and update along with themselves. Coins are spent through
 * RequestCoinRevive, and since WhenFree may run its function later, the panels check again that
 * they are still open before they spend one.
 */
#include "gui/stageguimodule/revive/RevivePanel.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/slots/Slot.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Items.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr uint32_t ReviveCoin = StringUtil::Hash(L"VigilScantCoin");

bool RequestCoinRevive(StageState& state) {
    auto coin = state.inventory.GetCoinItemPosition();
    if (coin) state.link.Request(ToServer::Use{*coin}, StageLink::Revive);
    return coin.has_value();
}

void RevivePanel::ShowCount(int count, const wchar_t* format) {
    At(L"/CountText")
        .SetText(Locale::LocalizeText(L"$Adventure.YouHave$", {{L"Runtime.Count", Format(format, count)}}));
}

void RevivePanel::ShowCoins() {
    const auto* coin = Database::DatabaseInstance().itemInfoManager.Retrieve(ReviveCoin);
    // The stock picture stands in where the item table has no such coin. The count has two digits,
    // so 3 coins read 03.
    At(L"/SlotImage").SetImage(coin ? GetItemImage(*coin) : L"Mirvo/item-coin");
    ShowCount(state.inventory.GetCoinItemCount(), L"%02d");
}

ReviveCountDown::ReviveCountDown(StageGUIBase& gui) : Dialog(L"ReviveCountDown", {}, gui.GetRoot()), gui(gui) {}

void ReviveCountDown::Show() {
    // The sound follows the events of the movie, not the clock below.
    auto tick = [this](const std::wstring&) { gui.state.notices.sound(L"CoinRebirthCountDown"); };
    const std::wstring path = L"Flash/Stage/ContinueCount/ContinueCount.swf";
    Log(Level::Info, L"CreateMovie: %s", path);
    // Loaded anew at each Show, because Hide clears the movie.
    movie.LoadFile(0, path, {.stopped = {}, .event = tick}, GetRoot());
    Dialog::Show();
    movie.PlayPassively();
    time = {0, 10};
}

void ReviveCountDown::Hide() {
    Dialog::Hide();
    movie.Clear();
}

bool ReviveCountDown::Update(float seconds) {
    time.Update(seconds);
    // Stays true on later calls until Hide, so the owner must hide it at the first true. A hidden
    // count never reports that it ran out.
    return IsVisible() && !time.IsRunning();
}

CRebirthDlg::CRebirthDlg(StageGUIBase& gui)
    : RevivePanel(gui, L"MirvoMessageRevival",
          {{L"/OKButton", On::Click, [this] { Revive(); }}, {L"", On::Yes, [this] { Revive(); }}}) {}

void CRebirthDlg::Open(bool autoClose) {
    // End drops a wait left from an earlier opening, which would otherwise close an offer that is
    // meant to stay.
    autoClose ? untilClose.Begin(3) : untilClose.End();
    Show();
}

void CRebirthDlg::Refresh() { ShowCount(state.player.lives); }

void CRebirthDlg::Update(float seconds) {
    if (untilClose.Update(seconds)) Hide();
}

void CRebirthDlg::Revive() {
    state.link.Send(ToServer::Revive{});
    Hide();
}

CCoinRebirthDlg::CCoinRebirthDlg(StageGUIBase& gui)
    : RevivePanel(gui, L"MirvoMessageRevivalCoin",
          {
              {L"/OKButton", On::Click, [this] { Answer(true); }},
              {L"", On::Yes, [this] { Answer(true); }},
              {L"/CancelButton", On::Click, [this] { Answer(false); }},
              {L"", On::No, [this] { Answer(false); }},
          }) {
    Watch(state.inventory.changed);
}

void CCoinRebirthDlg::Open() {
    // Revival sets enabled at a death; the second check keeps a repeated call from starting the
    // ten seconds over.
    if (!enabled || IsVisible()) return;
    state.notices.sound(L"CoinRebirthWindow");
    countDown.Show();
    Show();
}

void CCoinRebirthDlg::Hide() {
    // Any hiding uses the offer up, also when the ghost walks away, so Open does nothing until
    // enabled is set again.
    enabled = false;
    countDown.Hide();
    RevivePanel::Hide();
}

void CCoinRebirthDlg::Update(float seconds) {
    // Running out just closes the offer; GiveUpRevive is sent only for a plain no.
    if (countDown.Update(seconds)) Hide();
}

void CCoinRebirthDlg::Answer(bool revive) {
    if (revive)
        return WhenFree([this] {
            // The count may have run out while another request was under way, and then no coin may
            // be spent.
            if (IsVisible()) RequestCoinRevive(state);
            Hide();
        });
    state.link.Send(ToServer::GiveUpRevive{});
    Hide();
}

ContinueDisplay::ContinueDisplay(StageGUIBase& gui)
    : RevivePanel(gui, L"ContinueDisplay", {{L"/ReviveButton", On::Click, [this] { RequestRevive(); }}}) {
    Watch(state.inventory.changed);
}

void ContinueDisplay::Open(bool withButton) {
    requestSent = false;
    countDown.Show();
    // The count shows either way, which is why IsRunning asks the count and not the panel.
    if (withButton) Show();
}

void ContinueDisplay::Hide() {
    // Must come before the count is hidden, since IsRunning depends on it. Revival::CloseAll also
    // hides a display that isn't running, and message boxes must survive that.
    if (IsRunning()) Boxes().HideAll();
    countDown.Hide();
    RevivePanel::Hide();
}

void ContinueDisplay::Update(float seconds) {
    if (countDown.Update(seconds)) Hide();
}

void ContinueDisplay::RequestRevive() {
    if (!state.inventory.GetCoinItemCount()) state.notices.Box(L"Stage_NotExistReviveStone");
    else
        WhenFree([this] {
            // One count spends one coin, however often the button is pressed. Without a coin at
            // this moment requestSent stays false, and the player may try again.
            if (IsVisible() && !requestSent) requestSent = RequestCoinRevive(state);
        });
}

CoinReviveAskBox::CoinReviveAskBox(StageGUIBase& gui, ContinueDisplay& continueDisplay)
    : RevivePanel(gui, L"CoinReviveAskBox",
          {
              {L"/BuyButton", On::Click, [this] { Revive(true); }}, {L"", On::Yes, [this] { Revive(true); }},
              {L"/UseButton", On::Click, [this] { Revive(false); }},
              {L"/GiveUpButton", On::Click, [this] { GiveUp(); }}, {L"", On::No, [this] { GiveUp(); }},
              {L"", On::Escape, [] {}}, // Esc doesn't close it
          }),
      continueDisplay(continueDisplay) {}

void CoinReviveAskBox::Open() {
    // While a revival is already requested the box stays closed, or the player could ask for a
    // second one.
    if (!spent && !state.place.IsPvp() && !state.link.IsWaiting(StageLink::Revive)) Show();
}

void CoinReviveAskBox::Revive(bool mayBuy) {
    if (!IsVisible()) return; // closed while another request waited
    // Comes back here once the link is free, so the check above runs again before anything is
    // sent.
    if (state.link.IsWaiting()) return WhenFree([=, this] { Revive(mayBuy); });
    // A coin goes first, even for the buy button. With none, buying asks for the free revival and
    // leaves the count running until Revival hears of the result; the use button only gives a
    // notice and keeps the box open.
    if (RequestCoinRevive(state)) continueDisplay.Hide();
    else if (!mayBuy) return state.notices.Box(L"Stage_Confirm_NotFoundCoinRevive");
    else state.link.Request(ToServer::InstantCoinRevive{}, StageLink::Revive);
    Hide();
}

void CoinReviveAskBox::GiveUp() {
    state.link.Send(ToServer::GiveUpRevive{});
    // Giving up ends the last count too, so that its button can't ask for a revival afterwards.
    continueDisplay.Hide();
    Hide();
}

}
