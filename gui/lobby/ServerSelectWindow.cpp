#include "gui/lobby/ServerSelectWindow.h"

#include "displaydata/DisplayDatabase.h"
#include "graphics/IGraphics.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/Community.h"
#include "platform/window/Window.h"
#include "publisher/GarnoManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText, MirvoBase::Info::ServerInfo;

ServerSelectWindow::ServerSelectWindow(LobbyGUIForCEGUI& lobby)
    : LobbyPage(L"LobbyServerSelect",
          {
              {L"", On::Accept, [this] { Choose(); }},
              {L"/Menu/SelectButton", On::Click, [this] { Choose(); }},
              {L"/Menu/RefreshButton", On::Click, [this] { RequestPopulation(); }},
              {L"/LogOutButton", On::Click, [this] { this->lobby.listener.Terminate(); }},
              {L"/QuitButton", On::Click, [this] { this->lobby.system.graphics->GetWindow().PostQuitMessage(); }},
          }),
      lobby(lobby), servers(At(L"/Menu/Servers"), L"ItemEntry/ServerSelectItem",
                        {{L"", On::DoubleClick, [this](uint8_t) { Choose(); }}}),
      login(*this), population(lobby.populationPeriods, [this] { ShowServers(); }) {
    list = At(L"/Menu/Servers");
    ShowServers();
    population.RequestInfo();
    if (LobbyGUIForCEGUI::HasMovies())
        lanterns.LoadFile(
            0, L"Flash/Lobby/UI_server_choice.swf", {.stopped = [this] { lanterns.Play(); }}, At(L"/Lanterns"));
    lanterns.PlayPassively();
    if (!lobby.listener.IsConnected()) return;
    const auto& publisher = GarnoManager::GarnoManager::Instance();
    if (!publisher.isInitialized) lobby.listener.Terminate();
    At(L"/LogOutButton").SetVisible(publisher.isLoginOff);
}

void ServerSelectWindow::Update(float seconds) {
    population.Update(seconds);
    if (refreshDelay.IsOn()) At(L"/Menu/RefreshButton").SetEnabled(refreshDelay.Update(seconds));
}

void ServerSelectWindow::RequestPopulation() {
    population.RequestInfo();
    refreshDelay.Begin(population.GetPeriod() / 2);
}

void ServerSelectWindow::ShowServers() {
    // From this population on.
    static constexpr struct {
        int population;
        const wchar_t *text, *color;
    } Levels[] = {{ServerPopulationInfo::Full, L"$Lobby.Server.Full$", L"Mirvo/fill-red"},
        {10, L"$Lobby.Server.Crowded$", L"Mirvo/fill-red"}, {7, L"$Lobby.Server.Busy$", L"Mirvo/fill-loading"},
        {4, L"$Lobby.Server.Lively$", L"Mirvo/fill-xp"}, {0, L"$Lobby.Server.Quiet$", L"Mirvo/fill-blue"},
        {ServerPopulationInfo::Unknown, L"", L"Mirvo/fill-blue"}};

    // The last ones may be closed, which only the population tells.
    constexpr size_t MaxServers = 6, MaxUnknownServers = 4;
    std::vector<const ServerInfo*> open;
    for (auto& [key, server] : MirvoBase::DisplayDatabase::Instance().ServerTable)
        if (open.size() < (population.HasAnswer() ? MaxServers : MaxUnknownServers) &&
            population.GetPopulation(server.Code) != ServerPopulationInfo::Closed)
            open.push_back(&server);

    servers.Show(open, &ServerInfo::Code, [this](View row, const ServerInfo* server) {
        int level = population.GetPopulation(server->Code);
        auto look = std::ranges::find_if(Levels, [level](const auto& row) { return level >= row.population; });
        row.At(L"/Name").SetText(LocalizeText(server->DisplayName));
        row.At(L"/Name").SetColor(level == ServerPopulationInfo::Full ? 0xFF80969C : View::TextColor);
        row.SetTooltip(LocalizeText(server->DisplayTooltip));
        row.At(L"/ProgressBar").SetProperty(L"FillImage", look->color);
        row.At(L"/ProgressBar").SetProgress(std::clamp(float(level) / 12, 0.0f, 1.0f));
        row.At(L"/Mark").SetText(LocalizeText(look->text));
    });
    if (!servers.GetSelected() && !open.empty()) servers.Select(open.front()->Code);
}

void ServerSelectWindow::Choose() {
    auto server = servers.GetSelected();
    if (!server || login.IsVisible()) return;
    if (population.GetPopulation(*server) == ServerPopulationInfo::Full)
        ShowMessage(L"Lobby_Login_ServerConnectionOverflow");
    else {
        login.server = *server;
        login.Show();
    }
}

void ServerSelectWindow::Connect() {
    if (login.At(L"/IdEditBox").GetText().empty()) login.TakeKeyboard(); // the player will be asked for it
    GetGuild().SetGuildServer(login.server);
    lobby.listener.Auth(
        login.server, login.At(L"/IdEditBox").GetText(), StringUtil::ToNarrow(login.At(L"/PwEditBox").GetText()));
    for (const wchar_t* field : {L"/IdEditBox", L"/PwEditBox"}) login.At(field).SelectText(); // for another try
}

ServerSelectWindow::LoginWindow::LoginWindow(ServerSelectWindow& page)
    : Dialog(L"MirvoLoginWindow",
          {
              {L"", On::Accept, [&page] { page.Connect(); }},
              {L"/ConnectButton", On::Click, [&page] { page.Connect(); }},
              {L"/BackButton", On::Click, [this] { Hide(); }},
              {L"", On::Cancel, [this] { Hide(); }},
          },
          page.GetRoot()),
      menu(page.At(L"/Menu")) {}

void ServerSelectWindow::LoginWindow::Show() {
    At(L"/IdEditBox").SetText(L"");
    At(L"/PwEditBox").SetText(L"");
    menu.SetVisible(false);
    Dialog::Show();
    TakeKeyboard();
}

void ServerSelectWindow::LoginWindow::Hide() {
    Dialog::Hide();
    menu.SetVisible(true);
}

}
