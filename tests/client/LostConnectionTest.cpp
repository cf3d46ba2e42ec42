/*
 * Plays up to a chosen moment, closes one of the client's connections from the server's side and
 * checks what the player is told and how he goes on. Each row of the table gives a connection, a
 * moment and the expected message. The test walks there with Reach, cuts the line, closes the
 * message and then takes the way back that is left: through the log-in, to the room list or
 * straight to a square.
 */
#include "tests/client/PlayTest.h"

namespace Kesk::Vorxen::Mirvo {

namespace {

enum Line { LobbyLine, StageLine, PvpLine };
// The order counts: from InRoom on, Reach starts in a room, and the test expects a lost stage to
// lead back to it.
enum Moment { ToSquare, Loading, InTrade, ToNextIsland, ToChannel, AtRoomList, InRoom, ToMatch, InMatch, AtResult };

constexpr auto StageSilent = L"The stage isn't responding.", RingLost = L"The connection to the ring was lost.";

struct Cut {
    const char* name;
    Line line;
    Moment moment;
    // Null where no message is to be awaited.
    const wchar_t* reason;
};

// The test names are made from this output, so each name must be unique and made of letters and
// digits only.
void PrintTo(const Cut& cut, std::ostream* out) { *out << cut.name; }

constexpr Cut Cuts[] = {
    {"LobbyOnTheWayToASquare", LobbyLine, ToSquare, Ended},
    {"LobbyWhileLoading", LobbyLine, Loading, Ended},
    {"LobbyInATrade", LobbyLine, InTrade, Ended},
    {"LobbyBetweenIslands", LobbyLine, ToNextIsland, Ended},
    {"LobbyOnTheWayToAChannel", LobbyLine, ToChannel, Ended},
    {"LobbyInARoom", LobbyLine, InRoom, Ended},
    {"LobbyOnTheWayToAMatch", LobbyLine, ToMatch, Ended},
    {"LobbyInAMatch", LobbyLine, InMatch, Ended},
    {"StageWhileLoading", StageLine, Loading, StageSilent},
    {"StageInATrade", StageLine, InTrade, StageSilent},
    {"StageBetweenIslands", StageLine, ToNextIsland, StageSilent},
    {"StageInAMatch", StageLine, InMatch, StageSilent},
    {"StageAfterAMatch", StageLine, AtResult, nullptr},
    {"PvpOnTheWayToAChannel", PvpLine, ToChannel, RingLost},
    {"PvpAtTheRoomList", PvpLine, AtRoomList, RingLost},
    {"PvpOnTheWayToAMatch", PvpLine, ToMatch, RingLost},
    {"PvpAfterAMatch", PvpLine, AtResult, RingLost},
};

}

class LostConnectionTest : public RingTest, public testing::WithParamInterface<Cut> {
protected:
    // A mouse move that the GUI takes for itself shows that a fade is running, the opposite of
    // what AwaitBrightness waits for.
    void AwaitFade() {
        ASSERT_TRUE(Comes([] { return GUIManager::Instance().OnWindowMessage({WM_MOUSEMOVE, 0, 0}); }));
    }

    void Reach(Moment moment) {
        if (moment >= InRoom) EnterRoom();
        else if (moment == AtRoomList) EnterChannel();
        else Go(SquarePage);

        switch (moment) {
        case ToSquare: return AskForSquare(), AwaitFade();
        // The server knows the hero before he has entered, so this stops earlier than AwaitArrival
        // would.
        case Loading: AskForSquare(); return (void)Comes([&] { return FindHero(); });
        case InTrade: Practice::SayWord(EnterSquare(), L".ask trade"); return (void)AwaitButton(L"Stage/Trade");
        case ToNextIsland: {
            Practice::Stage& square = EnterSquare().stage;
            square.MoveOn({StringUtil::Hash(L"NormalScenario"), 1});
            return AwaitFade();
        }
        case ToChannel: return AskForChannel(), AwaitFade();
        case AtRoomList:
        case InRoom: return;
        case ToMatch: return Click(base + L"PvPRoom/StartButton"), AwaitFade();
        case InMatch: return (void)StartMatch();
        case AtResult: return Win(StartMatch());
        }
    }
};

INSTANTIATE_TEST_SUITE_P(, LostConnectionTest, testing::ValuesIn(Cuts), testing::PrintToStringParamName());

TEST_P(LostConnectionTest, ThePlayerIsToldWhyAndGoesOn) {
    const auto& [name, line, moment, reason] = GetParam();
    // A failed assertion in AwaitFade returns only from AwaitFade, so the test has to stop itself
    // here.
    ASSERT_NO_FATAL_FAILURE(Reach(moment));
    if (line == LobbyLine) server->lobby.GetSessions().back().Close();
    else if (line == StageLine) server->stage.GetSessions().back().Close();
    else server->pvp.GetSessions().back().Close();
    if (line == PvpLine && moment == ToMatch) { // the match needs only its stage
        Win(AwaitArrival());
        LeaveMatch();
    }
    if (reason) { EXPECT_EQ(AwaitMessage(), reason); }

    // The lobby and ring connections still stand, so no log-in is needed.
    if (line == StageLine && moment >= InRoom) {
        AwaitButton(base + L"PvPRoom");
        Click(L"PvPRoot/Page/ExitButton");
        AwaitButton(base + L"PvPRoomList");
        return;
    }
    // The server has kept the hero, so he is chosen and not created again.
    if (line == LobbyLine) {
        Click(L"LobbyServerSelect/Menu/SelectButton");
        Click(L"LobbyServerSelect/MirvoLoginWindow/ConnectButton");
        LogIn();
        Click(L"LobbyCharacterSelect/RightButton");
    }
    EnterSquare();
    Click(L"Stage/MainRightButton/Menubutton");
    AwaitButton(L"Stage/MenuPopup");
}

}
