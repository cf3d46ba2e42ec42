/*
 * Shows the square's main buttons and the separate shop button, and turns their clicks into text
 * commands for the frame. SelectPvP is also heard here, so a click and a typed command pass the
 * same checks before PvpChannelSelect is sent on.
 */
#include "gui/squareguimodule/SquareMenuDlg.h"

#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/core/Community.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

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
    Hear(gui.commands[L"SelectPvP"], [this](const auto&) { ShowPvpChannelSelect(); });
    state.notices.Info(SystemChatText(L"Stage_JoinSquare"));
    // A spectator still gets the notice and the command handler, but neither dialog is shown.
    if (state.place.spectator) return;
    Show();
    shopButton.Show();
}

// The first obstacle found gives the only message: a player who is shopping and in a party reads
// just the one about the shop.
void CSquareMenuDlg::ShowPvpChannelSelect() {
    if (state.doing.shopping) state.notices.Box(L"PvPChannelSelect_Error_Shop");
    else if (state.store.IsOwn()) state.notices.Box(L"PvPChannelSelect_Error_PrivateStore");
    else if (GetParty().IsJoined()) state.notices.Box(L"PvPChannelSelect_Error_Party");
    else gui.ProcessCommand(L"PvpChannelSelect");
}

}
