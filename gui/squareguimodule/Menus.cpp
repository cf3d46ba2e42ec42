/*
 * Runs the game menu, the row of buttons in a square and the list of squares to move to. Buttons
 * mostly send commands through the stage GUI, and the windows listen for those commands, so a
 * button and its window needn't know each other. Moves to another place go through
 * gui.listener.GoTo. Before a move, the player's own store and the party room can refuse it with a
 * message box.
 */
#include "gui/squareguimodule/Menus.h"

#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/core/GUIManager.h"
#include "gui/core/SquareRows.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

COptionDlg::COptionDlg(StageGUIBase& gui)
    : StageDialog(gui, L"MenuPopup",
          {
              Entry(L"/StageSelectButton", [&gui] { gui.ProcessCommand(L"SelectStage"); }),
              Entry(L"/SquareSelectButton", [&gui] { gui.ProcessCommand(L"SelectSquare"); }),
              Entry(L"/KickVoteButton", [&gui] { gui.ProcessCommand(L"VoteKick"); }),
              Entry(L"/CharacterSelectButton", [this] { GoToLobby(); }),
              Entry(L"/MirvoGameRatingButton", [] { GUIManager::Instance().CreateGameRatingWindow(3000); }),
              Entry(L"/GameExitButton", [this] { Exit(); }),
          }) {
    Hear(gui.commands[L"Menu"], [this](const auto&) { Toggle(); });
    // These commands can also come from the square's own buttons, so the menu listens for them
    // besides closing in Entry.
    for (const wchar_t* other : {L"SelectStage", L"SelectSquare", L"SelectPvP"})
        Hear(gui.commands[other], [this](const auto&) { Hide(); });
    Hear(state.mission.cleared, [this](bool) { Hide(); });
    Hear(state.shop.visitChanged, [this] { Hide(); });
    Watch(state.party.changed);
}

// Wraps a command so that the menu closes before it runs. The command is kept by value, because
// the click comes long after the constructor's temporaries are gone.
Dialog::Binding COptionDlg::Entry(const std::wstring& button, std::function<void()> command) {
    auto choose = [this, command] {
        Hide();
        command();
    };
    return {button, On::Click, choose};
}

void COptionDlg::Refresh() {
    const Place& place = state.place;
    // Outside PvP these buttons are enabled, except that the kick vote also needs the party's
    // consent through CanVoteKick.
    bool free = !place.IsPvp();
    At(L"/StageSelectButton").SetEnabled(free);
    At(L"/KickVoteButton").SetEnabled(free && state.party.CanVoteKick());
    // In PvP these two open up once the mission has ended.
    for (const wchar_t* button : {L"/SquareSelectButton", L"/CharacterSelectButton"})
        At(button).SetEnabled(free || state.mission.ended);
    View exit = At(L"/GameExitButton");
    // The label follows the same order as the choice below: a spectator in a battleground reads
    // the spectator text.
    exit.SetEnabled(free || place.spectator || place.IsBattleGround());
    exit.SetText(Locale::LocalizeText(place.spectator          ? L"$UI.PvP.Button.PvP_ExitSpectator$"
                                      : place.IsBattleGround() ? L"$UI.PvP.Button.PvP_ExitBattleGround$"
                                                               : L"$UI.Global.Label.MainMenu_GameExit$"));
}

void COptionDlg::GoToLobby() {
    if (state.store.IsOwn()) state.notices.Box(L"Store_GoLobby_Impossible");
    else gui.listener.GoTo({Destination::Characters});
}

void COptionDlg::Exit() {
    // Leaving PvP leads to its lobby without a question; anywhere else the button ends the game,
    // so it asks first.
    if (state.place.IsPvp()) gui.listener.GoTo({Destination::PvpLobby});
    else gui.Ask(Question(Message(L"Stage_Ask_GameExit"), [this] { gui.listener.ExitGame(); }));
}

// The shop button is a dialog of its own under the GUI's root, which is why it has to be shown
// separately.
CSquareMenuDlg::CSquareMenuDlg(StageGUIBase& gui)
    : StageDialog(gui, L"MainSquareButton",
          {
              {L"/JoinStage", On::Click, [&gui] { gui.ProcessCommand(L"SelectStage"); }},
              {L"/JoinSquare", On::Click, [&gui] { gui.ProcessCommand(L"SelectSquare Toggle"); }},
              {L"/PartyList", On::Click, [&gui] { gui.ProcessCommand(L"PartyList"); }},
              {L"/JoinPvP", On::Click, [&gui] { gui.ProcessCommand(L"SelectPvP"); }},
          }),
      shopButton(L"MainSquareCashShopButton",
          {{L"/OpenShopButton", On::Click, [&gui] { gui.ProcessCommand(L"WebItemShop"); }}}, gui.GetRoot()) {
    // SelectPvP is checked here first, and PvpChannelSelect is sent on only if nothing stands in
    // the way.
    Hear(gui.commands[L"SelectPvP"], [this](const auto&) { ShowPvpChannelSelect(); });
    state.notices.Info(SystemChatText(L"Stage_JoinSquare"));
    // A spectator gets the join notice but neither set of buttons.
    if (state.place.spectator) return;
    Show();
    shopButton.Show();
}

void CSquareMenuDlg::ShowPvpChannelSelect() {
    // The first obstacle found is the one reported, so a shopping player in a party hears about
    // the shop.
    if (state.doing.shopping) state.notices.Box(L"PvPChannelSelect_Error_Shop");
    else if (state.store.IsOwn()) state.notices.Box(L"PvPChannelSelect_Error_PrivateStore");
    else if (GUIManager::Instance().partyGUI->IsJoined()) state.notices.Box(L"PvPChannelSelect_Error_Party");
    else gui.ProcessCommand(L"PvpChannelSelect");
}

SquareListWindow::SquareListWindow(StageGUIBase& gui)
    : StageDialog(gui, L"MainSquareSelect",
          {{L"/JoinSquare", On::Click, [this] { JoinSquare(); }},
              {L"/ServerList", On::Change, [this] { ShowHint(); }}}),
      squares(At(L"/ServerList"), L"ItemEntry/SquareSelectItem",
          {{L"", On::DoubleClick, [this](const auto&) { JoinSquare(); }}}) {
    // The square's button sends Toggle and closes an open list; the menu sends no argument, so the
    // list is opened afresh.
    Hear(gui.commands[L"SelectSquare"],
        [this](const std::wstring& how) { how == L"Toggle" && IsVisible() ? Hide() : Open(); });
    Watch(GUIManager::Instance().squaresListed);
}

void SquareListWindow::Open() {
    if (state.store.IsOwn()) return state.notices.Box(L"Store_ChangeSquare_Impossible");
    squares.Unselect();
    // The rows are filled before one is selected, and the hint is set last because it depends on
    // the selection.
    Refresh();
    if (!state.place.IsSquare()) squares.Select(state.session.hero.square); // most go back there
    ShowHint();
    Show();
}

void SquareListWindow::ShowHint() { At(L"/Hint").SetVisible(!squares.GetSelected()); }

void SquareListWindow::Refresh() { SetSquareList(squares, state.session.squares); }

void SquareListWindow::JoinSquare() {
    auto name = squares.GetSelected();
    if (!name) return;
    // Checked again, as a store may have been opened since the list came up.
    if (state.store.IsOwn()) return state.notices.Box(L"Store_ChangeSquare_Impossible");
    Hide();
    const auto& listed = state.session.squares;
    auto square = std::ranges::find(listed, *name, &SquareInfo::Name);
    // A square that has left the list gets no message box, but it still stops the move below.
    const wchar_t* refusal = square == listed.end() ? nullptr : GetSquareRefusal(*square);
    if (refusal) state.notices.Box(refusal);
    if (refusal || square == listed.end()) {
        // The statuses that led to the refusal may be stale, so new ones are requested when the
        // session permits it.
        if (state.session.MayListSquares()) gui.listener.ListSquareStatus();
        return;
    }
    // A ready or starting room stops the move before anything in it is changed. Otherwise the room
    // is told about the move before GoTo is called.
    if (IPartyGUI& room = *GUIManager::Instance().partyGUI; room.IsJoined()) {
        if (room.IsReady()) return state.notices.Box(L"JoinSquare_Error_PartyReadyState");
        if (room.IsGameStartWaiting()) return state.notices.Box(L"JoinSquare_Error_GameStartWaiting");
        room.CancelReadyIfMember();
        room.SetKeepRoomOnStart();
    }
    gui.listener.GoTo({Destination::Square, *name});
}

}
