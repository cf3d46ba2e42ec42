/*
 * Runs the menu that opens and closes on the Menu command, and passes each choice on as a command,
 * a move or a question. Entry closes the menu before the chosen action. Refresh decides from the
 * place, the party and the mission which buttons work, and words the exit button to match what
 * Exit will do.
 */
#include "gui/squareguimodule/OptionDlg.h"

#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/core/GUIManager.h"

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
    for (const wchar_t* other : {L"SelectStage", L"SelectSquare", L"SelectPvP"})
        Hear(gui.commands[other], [this](const auto&) { Hide(); });
    // The flag that comes with the event makes no difference; the menu closes either way.
    Hear(state.mission.cleared, [this](bool) { Hide(); });
    Hear(state.shop.visitChanged, [this] { Hide(); });
    Watch(state.party.changed);
}

// The returned binding keeps its own copy of the command, as it is called long after the
// constructor has finished.
Dialog::Binding COptionDlg::Entry(const std::wstring& button, std::function<void()> command) {
    auto choose = [this, command] {
        Hide();
        command();
    };
    return {button, On::Click, choose};
}

void COptionDlg::Refresh() {
    const Place& place = state.place;
    bool free = !place.IsPvp();
    At(L"/StageSelectButton").SetEnabled(free);
    At(L"/KickVoteButton").SetEnabled(free && state.party.CanVoteKick());
    // A PvP player gets these two back when the mission is over, even where the exit button stays
    // disabled.
    for (const wchar_t* button : {L"/SquareSelectButton", L"/CharacterSelectButton"})
        At(button).SetEnabled(free || state.mission.ended);
    View exit = At(L"/GameExitButton");
    exit.SetEnabled(free || place.spectator || place.IsBattleGround());
    // Being a spectator is tested first and wins over the battleground.
    exit.SetText(Locale::LocalizeText(place.spectator          ? L"$UI.PvP.Button.PvP_ExitSpectator$"
                                      : place.IsBattleGround() ? L"$UI.PvP.Button.PvP_ExitBattleGround$"
                                                               : L"$UI.Global.Label.MainMenu_GameExit$"));
}

void COptionDlg::GoToLobby() {
    // The player's own store has to be closed before going to the characters.
    if (state.store.IsOwn()) state.notices.Box(L"Store_GoLobby_Impossible");
    else gui.listener.GoTo({Destination::Characters});
}

void COptionDlg::Exit() {
    // In PvP this moves to the lobby at once; elsewhere the game ends, but only after the player
    // agrees.
    if (state.place.IsPvp()) gui.listener.GoTo({Destination::PvpLobby});
    else gui.Ask(Message(L"Stage_Ask_GameExit"), [this] { gui.listener.ExitGame(); });
}

}
