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
    At(L"/ChangePW").SetVisible(lobby.HasAccountPage());
    At(L"/PvpButton").SetVisible(Setting(L"dev", L"PvpDirectButton", 0) != 0);
    list = At(L"/Squares/ServerList");
    std::wstring name = lobby.recentCharacters.empty() ? L"" : lobby.recentCharacters.back();
    auto chosen = std::ranges::find(lobby.characters, name, &TeamMember::CharacterName);
    ShowHero(chosen == lobby.characters.end() ? nullptr : &*chosen);
    Refresh();
}

void SquareSelectWindow::Refresh() {
    Log(Level::Trace, L"SquareListing : %d squares", lobby.squares.size());
    SetSquareList(squares, lobby.squares);
    At(L"/Squares/Waiting").SetVisible(lobby.squares.empty());
    At(L"/ConnectButton").SetEnabled(!lobby.squares.empty());
    if (squares.GetSelected() || lobby.squares.empty()) return;
    auto open =
        std::ranges::find_if(lobby.squares, [](const auto& square) { return square.Status > 0 && square.Status < 4; });
    squares.Select(open == lobby.squares.end() ? lobby.squares.front().Name : open->Name);
}

void SquareSelectWindow::Update(float seconds) {
    constexpr float Patience = 5;
    if (!lobby.squares.empty() || (waited += seconds) < Patience) return;
    waited = 0;
    lobby.listener.ListSquareStatus();
}

void SquareSelectWindow::Join() {
    if (auto square = squares.GetSelected()) lobby.listener.GoTo({Destination::Square, *square});
}

}
