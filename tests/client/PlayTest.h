#pragma once

#include "Framework/Application.h"
#include "Info/InfoDatabase.h"
#include "client/module/MirvoModule.h"
#include "displaydata/DisplayDatabase.h"
#include "graphics/IGraphics.h"
#include "gui/core/GUIManager.h"
#include "gui/core/View.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/StageClient.h"
#include "net/protocol/lobby/Places.h"
#include "platform/device/D3DX.h"
#include "platform/device/IDirect3DDevice9.h"
#include "platform/window/Window.h"
#include "practice/server/PracticeServer.h"
#include "practice/stage/Player.h"
#include "practice/stage/Words.h"
#include "practice/world/World.h"
#include "runtime/config/Config.h"
#include "tests/support/Screen.h"
#include "tests/support/Support.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/CEGUI.h>
#include <gtest/gtest.h>

namespace Kesk::Vorxen::Mirvo {

using VorxenUIForCEGUI::View;

constexpr auto Ended = L"The connection to the server was lost.";

constexpr size_t LogInPage = 1, SquarePage = 5;

// A player of the whole game, who clicks and types, and the practice server.
class PlayTest : public testing::Test {
protected:
    PlayTest() {
        Tests::WriteFile("config.xml", "<config><resource path_1=\"" + (Tests::SourceFolder() / "data").string() +
                                           "\"/><logging limit=\"2\"/><dev CheckMutexDuplication=\"0\" showlogo=\"0\"/>"
                                           "<Lobby Flash=\"0\"/><Locale Language=\"English\"/></config>");
        game.emplace(std::make_unique<MirvoModule>(L"player"), L"config.xml");
        StartServer();
    }

    // A new one, which knows nobody.
    void StartServer() {
        std::filesystem::remove("characters.xml");
        server.emplace();
        Config::ConfigInstance().Set(L"loginInfo", L"gatewayPort", std::to_wstring(server->lobby.GetPort()));
        auto& display = MirvoBase::DisplayDatabase::Instance();
        auto& listed = display.ServerTable.begin()->second;
        const std::wstring site = Format(L"http://127.0.0.1:%d/", server->web.GetPort());
        display.ClientInfo.ServerPopulationAddress = site + L"population";
        listed.GuildIconSource = site + L"guildmark";
        listed.GuildPvPInfoAddr = site + L"pvp";
    }

    // Frames go on for a while.
    void Wait(std::chrono::milliseconds duration) {
        for (auto end = std::chrono::steady_clock::now() + duration; std::chrono::steady_clock::now() < end;)
            game->Step();
    }

    bool Comes(const std::function<bool()>& done) {
        for (int steps = 0; steps < 1500 && !done(); ++steps) {
            hasQuit = !game->Step();
            if (server) server->Poll();
        }
        return done();
    }

    void Send(uint32_t message, uint64_t wParam, int64_t lParam) {
        game->GetWindow().PostMessage({message, wParam, lParam});
    }

    CEGUI::Window* AwaitButton(const std::wstring& path) {
        CEGUI::Window* button = nullptr;
        if (!Comes([&] {
                button = MirvoCEGUI::GetChildWindow(MirvoCEGUI::MirvoCEGUIInstance().GetRoot(), path);
                return button && button->isEffectiveVisible() && !button->isEffectiveDisabled();
            }))
            throw std::runtime_error(StringUtil::ToUtf8(path));
        return button;
    }

    // Into its middle.
    void Click(const std::wstring& path) {
        const CEGUI::Rectf& area = AwaitButton(path)->getUnclippedOuterRect().get();
        int64_t place = int64_t(area.left() + area.right()) / 2 | int64_t(area.top() + area.bottom()) / 2 << 16;
        for (uint32_t message : {WM_MOUSEMOVE, WM_LBUTTONDOWN, WM_LBUTTONUP}) Send(message, 0, place);
    }

    // No click counts during a fade.
    void AwaitBrightness() {
        Comes([] { return !VorxenUIForCEGUI::GUIManager::Instance().OnWindowMessage({WM_MOUSEMOVE, 0, 0}); });
    }

    void Type(const std::wstring& text) {
        for (wchar_t unit : text) Send(WM_CHAR, unit, 0);
    }

    void Press(int scanCode) {
        Send(WM_KEYDOWN, 0, scanCode << 16);
        Send(WM_KEYUP, 0, scanCode << 16);
    }

    // One that tells the player something, not only to wait.
    View AwaitBox() {
        View box;
        Comes([&] {
            box = CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow();
            return box && box.Get()->isChild("Box/Time") && !box.At(L"Box/Time").IsVisible();
        });
        return box;
    }

    // What the game tells the player, who then closes the box.
    std::wstring AwaitMessage() {
        View box = AwaitBox();
        std::wstring text = box.At(L"Box/Text").GetText();
        Press(CEGUI::Key::F1);
        Comes([&] { return !CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow(); });
        return text;
    }

    void Save(const std::wstring& name) {
        for (int steps = 0; steps < 5; ++steps) game->Step();
        std::filesystem::create_directories(Tests::PictureFolder());
        D3DXSaveTextureToFile((Tests::PictureFolder() / (L"play-" + name + L".png")).wstring(),
            *game->GetGraphics().GetDevice()->GetRenderTarget());
    }

    void Answer(const std::wstring& text) {
        Type(text);
        Press(CEGUI::Key::Return);
    }

    // The road from the title to a square, up to the page with this number. Leaves a picture of each page before.
    void Go(size_t page) {
        const std::pair<const wchar_t*, std::function<void()>> road[] = {
            {L"LobbyServerSelect/Menu/SelectButton", [] {}},
            {L"LobbyServerSelect/MirvoLoginWindow/ConnectButton",
                [&] {
                    Type(L"wren");
                    Press(CEGUI::Key::Tab);
                    Answer(L"secret");
                }},
            {L"LobbyCharacterSelect/Heroes/CharacterMakeButton", [] {}},
            {L"LobbyCharacterMake/CreateButton", [&] { Answer(L"Wanderer"); }},
            {L"LobbyCharacterSelect/RightButton", [] {}},
            {L"LobbySquareSelect/ConnectButton", [] {}},
        };
        for (size_t step = 0; step < page; ++step) {
            AwaitButton(road[step].first);
            Save(Format(L"%d", int(step)));
            Click(road[step].first);
            road[step].second();
        }
        AwaitButton(road[page].first);
    }

    Tests::TemporaryFolder folder;
    std::optional<Practice::PracticeServer> server;
    std::optional<Framework::Application> game;
    bool hasQuit = false;
};

class RingTest : public PlayTest {
protected:
    const std::wstring base = L"PvPRoot/Page/PvPBase/";

    void EnterRoom() {
        Go(SquarePage);
        Net::ClientHolder::Instance().GetLobbyClient().Send(
            Net::Protocol::Lobby::ToServer::JoinPvpChannel{Practice::PvpChannel});
        ClickWhenBright(base + L"PvPRoomList/QuickJoinRoom");
        AwaitButton(base + L"PvPRoom/StartButton");
    }

    void ClickWhenBright(const std::wstring& path) {
        AwaitButton(path);
        AwaitBrightness();
        Click(path);
    }

    Practice::Player& StartMatch() {
        ClickWhenBright(base + L"PvPRoom/StartButton");
        AwaitButton(L"Stage/PvpPointDisplay");
        std::wstring name = Database::DatabaseInstance().characterName;
        EXPECT_TRUE(Comes([&] { return server->FindPlayer(name) && server->FindPlayer(name)->entered; }));
        return *server->FindPlayer(name);
    }
};

}
