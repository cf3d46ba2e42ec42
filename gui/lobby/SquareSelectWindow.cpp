#include "gui/lobby/SquareSelectWindow.h"

#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

SquareSelectWindow::SquareSelectWindow(LobbyGUIForCEGUI& lobby)
    : HallPage(lobby, L"LobbySquareSelect",
          {
              {L"", On::Accept, [this] { Join(); }},
              {L"/ConnectButton", On::Click, [this] { Join(); }},
              {L"/Squares/ToCharacterSelect", On::Click, [this] { this->lobby.listener.QuitSelectStage(); }},
              {L"/ChangePW", On::Click, [this] { this->lobby.OpenAccountPage(); }},
              {L"/PvpButton", On::Click,
                  [] { View(&MirvoCEGUI::MirvoCEGUIInstance().GetRoot()).At(L"PvPChannelSelect").SetVisible(true); }},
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
    constexpr struct {
        const wchar_t* text;
        uint32_t color;
    } States[] = {
        {L"$UI.Global.Label.SquareState_Closed$", 0xFFB2B2B2},
        {L"$UI.Global.Label.SquareState_Quiet$", 0xFF07B2FF},
        {L"$UI.Global.Label.SquareState_Normal$", 0xFFFFFF00},
        {L"$UI.Global.Label.SquareState_Cloudy$", 0xFFFFB207},
        {L"$UI.Global.Label.SquareState_Full$", 0xFFFF0707},
    };
    Log(Level::Trace, L"SquareListing : %d squares", lobby.squares.size());
    int number = 0;
    squares.Show(lobby.squares, &SquareInfo::Name, [&](View row, const SquareInfo& square) {
        bool isKnown = square.Status >= 0 && square.Status < int(std::size(States));
        auto [text, color] = States[isKnown ? square.Status : 0];
        row.At(L"/Number").SetText(std::to_wstring(++number));
        row.At(L"/Name").SetText(square.Name);
        row.At(L"/Status").SetText(Locale::LocalizeText(text));
        row.At(L"/Status").SetColor(color);
    });
    if (squares.GetSelected() || lobby.squares.empty()) return;
    auto open =
        std::ranges::find_if(lobby.squares, [](const auto& square) { return square.Status > 0 && square.Status < 4; });
    squares.Select(open == lobby.squares.end() ? lobby.squares.front().Name : open->Name);
}

void SquareSelectWindow::Join() {
    if (auto square = squares.GetSelected()) lobby.listener.JoinSquare(*square);
}

}
