/*
 * Plays the client from the title to squares, rooms and matches, and takes the server away at
 * several points. The tests act through the helpers of PlayTest and RingTest, whose waits move the
 * game and the server on together, frame by frame. A test that starts a new server in a loop keeps
 * the same game running, so each round must leave the client at the title with no box open.
 */
#include "tests/client/PlayTest.h"

#include "net/protocol/lobby/Connection.h"
#include "tests/support/Warnings.h"

namespace Kesk::Vorxen::Mirvo {

TEST_F(PlayTest, FromTheTitleToTheSquaresAndBack) {
    Go(SquarePage, true);
    // Go has saved the pages 0 to 4 before leaving each, so the last page is saved here.
    Save(L"5");
    EXPECT_NE(SDL_GetCursor(), SDL_GetDefaultCursor()) << "the game has one of its own";
    const std::wstring picture = TakeScreenShot();
    EXPECT_EQ(AwaitMessage(), L"Screenshot saved as " + picture + L".");
    Click(L"LobbySquareSelect/Squares/ToCharacterSelect");
    Click(L"LobbyCharacterSelect/Heroes/LeftButton");
    Click(L"LobbyServerSelect/QuitButton");
    EXPECT_TRUE(Comes([&] { return hasQuit; }));
}

TEST_F(PlayTest, AHealthyGameLogsNoWarning) {
    Tests::Warnings warnings;
    Go(SquarePage);
    EnterSquare();
    using Net::Protocol::Lobby::FromServer::Error;
    server->lobby.GetSessions().back().Send(Error{Error::CafeTimeWarning, L"17"});
    const std::wstring notice = L"Only 17 min of café time left.";
    EXPECT_EQ(AwaitMessage(), notice);
    EXPECT_TRUE(Comes([&] { return bool(FindText(Find(L"Stage"), notice)); })) << "in the chat, too";
    Click(L"Stage/MainRightButton/Menubutton");
    Click(L"Stage/MenuPopup/CharacterSelectButton");
    AwaitButton(L"LobbyCharacterSelect/RightButton");
    EXPECT_EQ(Tests::Join(warnings.Take()), "");
}

TEST_F(RingTest, AfterAMatchThePlayerIsBackInHisRoom) {
    EnterRoom();
    const std::wstring picture = TakeScreenShot();
    EXPECT_TRUE(Comes([&] { return bool(FindText(Find(L"PvPRoot"), picture + L" has been saved.")); }));
    // The second match shows that the room can still be used after the first.
    for (int match = 0; match < 2; ++match) {
        Win(StartMatch());
        LeaveMatch();
        AwaitButton(base + L"PvPRoom/StartButton");
    }
    EXPECT_EQ(server->characters.Find(L"Wanderer")->Wins, 2);
}

TEST_F(RingTest, WithoutThePvpServerThePlayerLeavesRoomAndMatch) {
    for (bool inMatch : {false, true}) {
        SCOPED_TRACE(inMatch);
        // The new server knows nobody, so the hero is created again in each round.
        StartServer();
        EnterRoom();
        if (inMatch) StartMatch();
        server->pvp.GetSessions().pop_front();
        EXPECT_NE(AwaitMessage(), L"");
        EXPECT_FALSE(VorxenUIForCEGUI::GetScreen().At(L"PvPRoot").IsVisible());
        EXPECT_TRUE(Comes([] { return !Net::ClientHolder::Instance().GetStageClient().IsConnected(); }));
        server.reset();
        // Closes the box about the lost lobby, which would otherwise stand before the next round's
        // clicks.
        AwaitMessage();
    }
}

TEST_F(PlayTest, NobodyEntersASquareWhoseServerIsGone) {
    Go(SquarePage);
    AskForSquare();
    // Without this wait the server could go before the client has begun to load.
    ASSERT_TRUE(Comes([] { return VorxenUIForCEGUI::GUIManager::Instance().IsLoadingShown(); }));
    server.reset();
    EXPECT_EQ(AwaitMessage(), Ended);
    AwaitButton(L"LobbyServerSelect/Menu/SelectButton");
}

TEST_F(PlayTest, AFadeDarkensAllAndTheWindowClosesDuringIt) {
    Go(0);
    auto isDark = [&] {
        // Most frames aren't drawn, so one is forced here, or the pixels would be old ones.
        Frame(true);
        const std::vector<uint32_t> pixels = game->GetGraphics().GetDevice()->GetRenderTarget()->ReadPixels();
        // The mask leaves out the top byte: 0xFF000000 counts as dark, 0xFF000001 doesn't.
        return std::ranges::all_of(pixels, [](uint32_t pixel) { return !(pixel & 0xFFFFFF); });
    };
    EXPECT_FALSE(isDark());
    VorxenUIForCEGUI::GUIManager::Instance().FadeScreen(VorxenUIForCEGUI::ScreenFade::Darken, 0);
    EXPECT_TRUE(isDark());
    // Long enough to be still running when the window is asked to close.
    VorxenUIForCEGUI::GUIManager::Instance().FadeScreen(VorxenUIForCEGUI::ScreenFade::Darken, 1000);
    Send(WM_CLOSE, 0, 0);
    EXPECT_TRUE(Comes([&] { return hasQuit; }));
    VorxenUIForCEGUI::GUIManager::Instance().FadeScreen(VorxenUIForCEGUI::ScreenFade::Off, 0);
}

TEST_F(PlayTest, WithoutAServerThePlayerIsBackAtTheTitle) {
    for (size_t page = LogInPage; page <= SquarePage; ++page) {
        SCOPED_TRACE(page);
        StartServer();
        Go(page);
        server.reset();
        // At the log-in page the connection is tried only now, so the message differs from that of
        // a lost one.
        if (page == LogInPage) Answer(L"wren");
        EXPECT_EQ(AwaitMessage(), page == LogInPage ? L"The server can't be reached." : Ended);
        // Closes the log-in window, since the next round begins at the title.
        if (page == LogInPage) Press(CEGUI::Key::Escape);
    }
    AwaitButton(L"LobbyServerSelect/Menu/SelectButton");
}

}
