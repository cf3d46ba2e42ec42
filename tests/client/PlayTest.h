#pragma once

#include "Framework/Application.h"
#include "Info/InfoDatabase.h"
#include "client/module/MirvoModule.h"
#include "displaydata/DisplayDatabase.h"
#include "graphics/FrameDriver.h"
#include "gui/core/GUIManager.h"
#include "gui/core/View.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/StageClient.h"
#include "net/protocol/lobby/Places.h"
#include "platform/device/D3DX.h"
#include "platform/device/IDirect3DDevice9.h"
#include "platform/window/Window.h"
#include "practice/server/PracticeServer.h"
#include "practice/stage/Stage.h"
#include "practice/stage/Words.h"
#include "practice/world/World.h"
#include "runtime/config/Config.h"
#include "tests/support/FindText.h"
#include "tests/support/Screen.h"
#include "tests/support/Support.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/CEGUI.h>
#include <SDL.h>
#include <gtest/gtest.h>

namespace Kesk::Vorxen::Mirvo {

using VorxenUIForCEGUI::GUIManager, VorxenUIForCEGUI::View;

constexpr auto Ended = L"The connection to the server was lost.";

constexpr float FrameSeconds = 0.05f;
constexpr size_t LogInPage = 1, HeroPage = 4, SquarePage = 5;

// A player of the whole game, who clicks and types, and the practice server. Time passes only by frames, for both
// alike.
class PlayTest : public testing::Test {
protected:
    // May change files before the game starts. Those in "shipped/" take the place of the game's own.
    explicit PlayTest(const std::function<void()>& prepare = [] {}) {
        Tests::WriteFile("SystemConfig.xml",
            "<config><resource path_1=\"" + (Tests::SourceFolder() / "data").string() +
                "\" path_2=\"shipped\"/><logging limit=\"2\"/><dev CheckMutexDuplication=\"0\" showlogo=\"0\"/>"
                "<Lobby Flash=\"0\"/><Tutorial Enable=\"0\"/><Locale Language=\"English\"/></config>");
        prepare();
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT); // a test before may have ended with clicks on their way
        auto module = std::make_unique<MirvoModule>(L"player", Timer<double>(FrameSeconds, FrameSeconds));
        journey = &module->GetJourney();
        game.emplace(std::move(module));
        // Another test's window that comes or goes moves the screen's mouse over this one.
        for (auto type : {SDL_MOUSEMOTION, SDL_WINDOWEVENT}) SDL_EventState(type, SDL_IGNORE);
        StartServer();
    }

    void TearDown() override {
        if (HasFailure()) Save(L"failure");
    }

    // A new one, which knows nobody.
    void StartServer() {
        std::filesystem::remove("characters.xml");
        server.emplace().realTime = false;
        Config::ConfigInstance().Set(L"loginInfo", L"gatewayPort", std::to_wstring(server->lobby.GetPort()));
        auto& display = MirvoBase::DisplayDatabase::Instance();
        auto& listed = display.ServerTable.begin()->second;
        const std::wstring site = Format(L"http://127.0.0.1:%d/", server->web.GetPort());
        display.ClientInfo.ServerPopulationAddress = site + L"population";
        listed.GuildIconSource = site + L"guildmark";
        listed.GuildPvPInfoAddr = site + L"pvp";
    }

    // All that was sent to the window, then one frame. Drawing is dear, so only one in ten has a picture.
    void Frame(bool draws = false) {
        std::optional<Graphics::FrameDriver> driver; // takes the place of the game's own, and leaves none
        if (draws || frameCount++ % 10 == 0) driver.emplace(game->GetGraphics());
        for (int steps = std::exchange(sent, 0) + 1; steps--;) hasQuit |= !game->Step();
        if (!hasQuit) VorxenUIForCEGUI::GetScreenEvents().drawing(); // lists are filled then
        if (!server) return;
        server->Step(FrameSeconds);
        server->Poll();
    }

    bool Comes(const std::function<bool()>& done) {
        for (int frames = 0; frames < 1500 && !done(); ++frames) Frame();
        return done();
    }

    void Send(uint32_t message, uint64_t wParam, int64_t lParam) {
        game->GetWindow().PostMessage({message, wParam, lParam});
        ++sent;
    }

    static View Find(const std::wstring& path) { return VorxenUIForCEGUI::GetScreen().Find(path); }

    View AwaitButton(const std::wstring& path) {
        if (!Comes([&] { return Find(path).IsOnScreen() && !Find(path).Get()->isEffectiveDisabled(); }))
            throw std::runtime_error(StringUtil::ToUtf8(path));
        return Find(path);
    }

    // No click counts during a fade.
    bool AwaitBrightness() {
        return Comes([] { return !GUIManager::Instance().OnWindowMessage({WM_MOUSEMOVE, 0, 0}); });
    }

    static Math::Vector2 Middle(View view) {
        const Math::Rect area = view.GetArea();
        return {(area.left + area.right) / 2, (area.top + area.bottom) / 2};
    }

    // A click, when it ends where it begins.
    void Drag(Math::Vector2 from, Math::Vector2 to, bool right = false) {
        auto mouse = [&](uint32_t message, Math::Vector2 at) { Send(message, 0, int64_t(at.x) | int64_t(at.y) << 16); };
        mouse(WM_MOUSEMOVE, from);
        mouse(right ? WM_RBUTTONDOWN : WM_LBUTTONDOWN, from);
        if (to != from) mouse(WM_MOUSEMOVE, (from + to) * 0.5f), mouse(WM_MOUSEMOVE, to);
        mouse(right ? WM_RBUTTONUP : WM_LBUTTONUP, to);
    }

    void Click(View view) { Drag(Middle(view), Middle(view)); }

    void Click(const std::wstring& path) {
        AwaitButton(path);
        AwaitBrightness();
        for (int frames = 0; frames < 7; ++frames) Frame(); // or it may be the second half of a double click
        Click(AwaitButton(path));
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
        AwaitBrightness();
        Press(CEGUI::Key::F1);
        Comes([&] { return !CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow(); });
        return text;
    }

    void Save(const std::wstring& name) {
        for (int frames = 0; frames < 5; ++frames) Frame(true);
        std::filesystem::create_directories(Tests::PictureFolder());
        D3DXSaveTextureToFile((Tests::PictureFolder() / (L"play-" + name + L".png")).wstring(),
            *game->GetGraphics().GetDevice()->GetRenderTarget());
    }

    // By the player's key. Gives the name of the file.
    std::wstring TakeScreenShot() {
        Frame(true);
        constexpr int PrintScreen = 0x137;
        Press(PrintScreen);
        Frame();
        const std::filesystem::path pictures = "ScreenShots/Wanderer";
        for (const auto& file : std::filesystem::directory_iterator(pictures)) return file.path().filename().wstring();
        return L"none";
    }

    void Answer(const std::wstring& text) {
        Type(text);
        Press(CEGUI::Key::Return);
    }

    void LogIn() {
        Type(L"wren");
        Press(CEGUI::Key::Tab);
        Answer(L"secret");
    }

    // The road from the title to a square, up to the page with this number. May leave a picture of each page before.
    void Go(size_t page, bool saves = false) {
        const std::pair<const wchar_t*, std::function<void()>> road[] = {
            {L"LobbyServerSelect/Menu/SelectButton", [] {}},
            {L"LobbyServerSelect/MirvoLoginWindow/ConnectButton", [&] { LogIn(); }},
            {L"LobbyCharacterSelect/Heroes/CharacterMakeButton", [] {}},
            {L"LobbyCharacterMake/CreateButton", [&] { Answer(L"Wanderer"); }},
            {L"LobbyCharacterSelect/RightButton", [] {}},
            {L"LobbySquareSelect/ConnectButton", [] {}},
        };
        for (size_t step = 0; step < page; ++step) {
            AwaitButton(road[step].first);
            if (saves) Save(Format(L"%d", int(step)));
            if (step != LogInPage) Click(road[step].first); // nobody logs in without a name
            road[step].second();
        }
        AwaitButton(road[page].first);
    }

    // Waits until the player stands in a square or on an island, and returns the server's side of him.
    Practice::Player& AwaitArrival() {
        if (!Comes([&] { return FindHero() && FindHero()->entered && !GUIManager::Instance().IsLoadingShown(); }))
            throw std::runtime_error("the player did not arrive");
        AwaitBrightness();
        return *FindHero();
    }

    void AskForSquare() {
        Comes([] { return bool(FindText(Find(L"LobbySquareSelect"), Practice::Squares[0].name)); });
        Click(L"LobbySquareSelect/ConnectButton");
    }

    Practice::Player& EnterSquare() {
        AskForSquare();
        return AwaitArrival();
    }

    Practice::Player* FindHero() { return server->FindPlayer(L"Wanderer"); }

    Tests::TemporaryFolder folder;
    std::optional<Practice::PracticeServer> server;
    std::optional<Framework::Application> game;
    Journey* journey = nullptr;
    bool hasQuit = false;
    int frameCount = 0;
    int sent = 0; // since the last frame
};

class RingTest : public PlayTest {
protected:
    const std::wstring base = L"PvPRoot/Page/PvPBase/";

    void AskForChannel() {
        Net::ClientHolder::Instance().GetLobbyClient().Send(Net::Protocol::Lobby::ToServer::ListPvpChannels{});
        Comes([] { return !GUIManager::Instance().GetSession().pvpChannels.empty(); });
        journey->GoTo({Destination::Channel, Practice::PvpChannel});
    }

    void EnterChannel() {
        Go(SquarePage);
        AskForChannel();
        AwaitButton(base + L"PvPRoomList/QuickJoinRoom");
        AwaitBrightness();
    }

    void EnterRoom() {
        EnterChannel();
        Click(base + L"PvPRoomList/QuickJoinRoom");
        AwaitButton(base + L"PvPRoom/StartButton");
    }

    Practice::Player& StartMatch() {
        Click(base + L"PvPRoom/StartButton");
        AwaitButton(L"Stage/PvpPointDisplay");
        EXPECT_TRUE(Comes([&] { return FindHero() && FindHero()->entered; }));
        return *FindHero();
    }

    void Win(Practice::Player& me) {
        for (int life = 0; life < 3; ++life) {
            for (int tenth = 0; tenth < 35; ++tenth) server->Step(0.1f);
            Practice::SayWord(me, L".win");
        }
        AwaitButton(L"Stage/PvPResult/Sheet/Out.Button");
    }

    void LeaveMatch() {
        Click(L"Stage/PvPResult/Sheet/Out.Button");
        Click(L"Stage/MirvoVoteStageEndPopup/VoteGoToPvpLobby.Button");
    }
};

}
