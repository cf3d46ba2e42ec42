/*
 * Shows the squares the session knows and moves the player to the one he picks. The SelectSquare
 * command opens it, and a button or a double click on a row leads to JoinSquare(). That checks the
 * player's own store, then the square, then the party room, and hands the destination to the
 * listener only when none of them objects.
 */
#include "gui/squareguimodule/SquareListWindow.h"

#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/core/Community.h"
#include "gui/core/SquareRows.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

SquareListWindow::SquareListWindow(StageGUIBase& gui)
    : StageDialog(gui, L"MainSquareSelect",
          {{L"/JoinSquare", On::Click, [this] { JoinSquare(); }},
              {L"/ServerList", On::Change, [this] { ShowHint(); }}}),
      squares(At(L"/ServerList"), L"ItemEntry/SquareSelectItem",
          {{L"", On::DoubleClick, [this](const auto&) { JoinSquare(); }}}) {
    // Only "Toggle" closes a visible window; any other argument opens it or fills it again.
    Hear(gui.commands[L"SelectSquare"],
        [this](const std::wstring& how) { how == L"Toggle" && IsVisible() ? Hide() : Open(); });
    Watch(state.session.placesListed);
}

void SquareListWindow::Open() {
    if (state.store.IsOwn()) return state.notices.Box(L"Store_ChangeSquare_Impossible");
    squares.Unselect();
    Refresh();
    ShowHint();
    Show();
}

void SquareListWindow::ShowHint() { At(L"/Hint").SetVisible(!squares.GetSelected()); }

void SquareListWindow::Refresh() { SetSquareList(squares, state.session.squares); }

void SquareListWindow::JoinSquare() {
    auto name = squares.GetSelected();
    if (!name) return;
    // Asked again here, as the window can still be up from before the store was opened.
    if (state.store.IsOwn()) return state.notices.Box(L"Store_ChangeSquare_Impossible");
    Hide();
    const auto& listed = state.session.squares;
    auto square = std::ranges::find(listed, *name, &SquareInfo::Name);
    const wchar_t* refusal = square == listed.end() ? nullptr : GetSquareRefusal(*square);
    if (refusal) state.notices.Box(refusal);
    // A square that has left the list ends here too, without a message. Either way the listener is
    // asked for the squares' status if the session allows it.
    if (refusal || square == listed.end()) {
        if (state.session.MayListSquares()) gui.listener.ListSquareStatus();
        return;
    }
    if (IPartyGUI& room = GetParty(); room.IsJoined()) {
        if (room.IsReady()) return state.notices.Box(L"JoinSquare_Error_PartyReadyState");
        if (room.IsGameStartWaiting()) return state.notices.Box(L"JoinSquare_Error_GameStartWaiting");
        room.CancelReadyIfMember();
        room.SetKeepRoomOnStart();
    }
    gui.listener.GoTo({Destination::Square, *name});
}

}
