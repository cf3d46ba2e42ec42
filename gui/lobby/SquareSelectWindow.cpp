#include "gui/lobby/SquareSelectWindow.h"

#include "gui/core/SquareRows.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

SquareSelectWindow::SquareSelectWindow(LobbyGUIForCEGUI& lobby)
    : HallPage(lobby, L"LobbySquareSelect",
          {
              {L"", On::Accept, [this] { Join(); }},
              {L"/ConnectButton", On::Click, [this] { Join(); }},
              {L"/Squares/ToCharacterSelect", On::Click, [this] { this->lobby.listener.QuitSelectStage(); }},
              {L"/ChangePW", On::Click, [this] { this->lobby.OpenAccountPage(); }},
              {L"/PvpButton", On::Click, [] { GetScreen().At(L"PvPChannelSelect").SetVisible(true); }},
          }),
      squares(At(L"/Squares/ServerList"), L"ItemEntry/SquareSelectItem",
          {{L"", On::DoubleClick, [this](const std::wstring&) { Join(); }}}) {
    At(L"/PvpButton").SetVisible(Setting(L"dev", L"PvpDirectButton", 0) != 0);
    list = At(L"/Squares/ServerList");
    Refresh();
}

void SquareSelectWindow::Refresh() {
    auto chosen = std::ranges::find(session.characters, session.hero.name, &TeamMember::CharacterName);
    ShowHero(chosen == session.characters.end() ? nullptr : &*chosen);

    const auto& listed = session.squares;
    Log(Level::Trace, L"SquareListing : %d squares", listed.size());
    SetSquareList(squares, listed);
    At(L"/Squares/Waiting").SetVisible(listed.empty());
    At(L"/ConnectButton").SetEnabled(!listed.empty());
    if (squares.GetSelected() || listed.empty()) return;
    auto open = std::ranges::find_if(listed, [](const auto& square) { return square.Status > 0 && square.Status < 4; });
    squares.Select(open == listed.end() ? listed.front().Name : open->Name);
}

void SquareSelectWindow::Join() {
    if (auto square = squares.GetSelected()) lobby.listener.GoTo({Destination::Square, *square});
}

}
