/*
 * Breaks the player's connections at many points of his journey and checks that he is told why and
 * can play on. LostConnectionTest closes one of the three lines at a given moment, and
 * SilentServerTest keeps the line open but makes a single message unintelligible. Both take their
 * cases from tables that also hold the expected texts. The remaining tests cover errors on the way
 * out, matches that are called off or repeated, and refused wishes. Server and game run in the
 * same process, so the tests change the server's state directly and let frames pass until the game
 * has reacted.
 */
#include "net/protocol/pvp/Connection.h"
#include "net/protocol/pvp/Rooms.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "tests/client/PlayTest.h"

namespace Kesk::Vorxen::Mirvo {

namespace {

enum Line { LobbyLine, StageLine, PvpLine };
// The order counts: Reach and the test compare with InRoom, so moments that begin in a room of the
// ring have to stand from InRoom on, and the others before it.
enum Moment { ToSquare, Loading, InTrade, ToNextIsland, ToChannel, AtRoomList, InRoom, ToMatch, InMatch, AtResult };

constexpr auto StageSilent = L"The stage isn't responding.", StageGone = L"The connection to the stage was lost.",
               RingLost = L"The connection to the ring was lost.";

// One lost connection. The name becomes part of the test's name, so it has to be unique and made
// of letters, digits or underscores; a null reason means that no message is awaited.
struct Cut {
    const char* name;
    Line line;
    Moment moment;
    const wchar_t* reason;
};

// GoogleTest finds this by argument-dependent lookup, and PrintToStringParamName uses it to name
// the tests.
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
    {"StageWhileLoading", StageLine, Loading, StageGone},
    {"StageInATrade", StageLine, InTrade, StageGone},
    {"StageBetweenIslands", StageLine, ToNextIsland, StageGone},
    {"StageInAMatch", StageLine, InMatch, StageGone},
    {"StageAfterAMatch", StageLine, AtResult, nullptr},
    {"PvpOnTheWayToAChannel", PvpLine, ToChannel, RingLost},
    {"PvpAtTheRoomList", PvpLine, AtRoomList, RingLost},
    {"PvpInARoom", PvpLine, InRoom, RingLost},
    {"PvpOnTheWayToAMatch", PvpLine, ToMatch, RingLost},
    {"PvpInAMatch", PvpLine, InMatch, RingLost},
    {"PvpAfterAMatch", PvpLine, AtResult, RingLost},
};

}

class LostConnectionTest : public RingTest, public testing::WithParamInterface<Cut> {
protected:
    // The fade has begun once the interface takes a harmless mouse move for itself.
    void AwaitFade() {
        ASSERT_TRUE(Comes([] { return GUIManager::Instance().OnWindowMessage({WM_MOUSEMOVE, 0, 0}); }));
    }

    // Brings the player to the given moment and returns while it lasts, so that the test can cut
    // the line right then. The first step leads to a room, a channel or the list of squares, and
    // the switch goes on from there.
    void Reach(Moment moment) {
        if (moment >= InRoom) EnterRoom();
        else if (moment == AtRoomList) EnterChannel();
        else Go(SquarePage);

        switch (moment) {
        // The comma runs both calls in a single return, as AwaitFade returns nothing. The casts to
        // void below drop results that aren't needed.
        case ToSquare: return AskForSquare(), AwaitFade();
        // The hero exists before he has arrived, so the loading is still going on when this wait
        // ends.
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
        // ToMatch stops at the fade, while InMatch waits until the hero has arrived.
        case ToMatch: return Click(base + L"PvPRoom/StartButton"), AwaitFade();
        case InMatch: StartMatch(); return (void)AwaitArrival();
        case AtResult: return Win(StartMatch());
        }
    }
};

INSTANTIATE_TEST_SUITE_P(, LostConnectionTest, testing::ValuesIn(Cuts), testing::PrintToStringParamName());

TEST_P(LostConnectionTest, ThePlayerIsToldWhyAndGoesOn) {
    const auto& [name, line, moment, reason] = GetParam();
    // A failed ASSERT leaves just the function it stands in, so without this check the test would
    // go on from the wrong place.
    ASSERT_NO_FATAL_FAILURE(Reach(moment));
    // The newest session is the last in the list, and it is the one the player is using.
    if (line == LobbyLine) server->lobby.GetSessions().back().Close();
    else if (line == StageLine) server->stage.GetSessions().back().Close();
    else server->pvp.GetSessions().back().Close();
    // Losing the ring on the way doesn't stop the match. He arrives, wins and leaves, and the
    // message is awaited only after that.
    if (line == PvpLine && moment == ToMatch) { // the match needs only its stage
        Win(AwaitArrival());
        LeaveMatch();
    }
    if (reason) { EXPECT_EQ(AwaitMessage(), reason); }

    // Whoever loses the stage during a match or at its result is back in his room, not among the
    // squares. From there he can still leave for the room list, and the case ends there.
    if (line == StageLine && moment >= InRoom) {
        AwaitButton(base + L"PvPRoom");
        Click(L"PvPRoot/Page/ExitButton");
        AwaitButton(base + L"PvPRoomList");
        return;
    }
    // Without the lobby the whole login has to be repeated, up to the list of squares.
    if (line == LobbyLine) {
        Click(L"LobbyServerSelect/Menu/SelectButton");
        AwaitButton(L"LobbyServerSelect/MirvoLoginWindow/ConnectButton");
        LogIn();
        Click(L"LobbyCharacterSelect/RightButton");
    }
    // That the lines work again is shown by entering a square and opening its menu.
    EnterSquare();
    Click(L"Stage/MainRightButton/Menubutton");
    AwaitButton(L"Stage/MenuPopup");
}

namespace {

namespace Lobby = Net::Protocol::Lobby;
namespace Stage = Net::Protocol::Stage;
using Kesk::Net::TypeId;

// What somebody fails to say, and where the player is then. Two begin among the squares, the others in one.
struct Silence {
    const char* name;
    // The type of the message that gets lost. It may come from either side: Leave loses one that
    // the game sends.
    uint16_t lost;
    Destination wish;
    // The window is where he stands after the message. The waiting texts are listed in the order
    // they appear, each followed by a slash.
    const wchar_t *window, *waiting, *reason; // what he reads meanwhile and then
    bool inSquare = true;
};

void PrintTo(const Silence& silence, std::ostream* out) { *out << silence.name; }

constexpr auto ToTheSquare = L"Heading for the square.../", LobbySilent = L"The server isn't responding.",
               RingSilent = L"The ring isn't responding. Please try again later.";
const Destination Quay{Destination::Square, Practice::Squares[0].name};
// The table below keeps pointers into these strings, so they have to be defined before it and
// mustn't change.
const std::wstring Heroes = L"LobbyCharacterSelect/RightButton", Squares = L"LobbySquareSelect/ConnectButton";

// Nobody knows what the message says then.
bool Lose(std::span<std::byte> data, uint16_t message) {
    // Bytes 4 and 5 become 0xFF, which makes the type unknown to the receiver. The message isn't
    // removed from the stream, so the connection stays up and what follows can still be read.
    if (Kesk::Net::Frame{data}.GetTypeId() == message) data[4] = data[5] = std::byte(0xFF);
    return false;
}

const Silence Silences[] = {
    {"Ask", TypeId<Lobby::FromServer::Join>, Quay, Heroes.c_str(), ToTheSquare, LobbySilent, false},
    {"Greet", TypeId<Stage::FromServer::Way>, Quay, Squares.c_str(), ToTheSquare, StageSilent, false},
    {"Enter", TypeId<Stage::FromServer::Stage>, Quay, Squares.c_str(), ToTheSquare, StageSilent, false},
    {"Arrive", TypeId<Stage::FromServer::ListSkill>, Quay, Squares.c_str(), ToTheSquare, StageSilent, false},
    {"Appear", TypeId<Stage::FromServer::CreatePlayer>, Quay, Squares.c_str(), ToTheSquare, StageSilent},
    {"Leave", TypeId<Stage::ToServer::Terminate>, {Destination::Characters}, Squares.c_str(), L"Leaving.../",
        StageSilent},
    {"AskFromAStage", TypeId<Lobby::FromServer::Join>, Quay, Heroes.c_str(),
        L"Heading for the square.../Returning to your heroes.../", LobbySilent},
    {"AskForANewGame", TypeId<Lobby::FromServer::Join>, {Destination::NewStage, L"tide", {1, 1}}, Heroes.c_str(),
        L"Readying your boat.../Sailing to the island.../Returning to your heroes.../", LobbySilent},
    {"AskForAChannel", TypeId<Net::Protocol::Pvp::FromServer::Auth>, {Destination::Channel, Practice::PvpChannel},
        L"Stage/MainSquareButton", L"Heading for the ring.../", RingSilent},
};

}

class SilentServerTest : public RingTest, public testing::WithParamInterface<Silence> {};

INSTANTIATE_TEST_SUITE_P(, SilentServerTest, testing::ValuesIn(Silences), testing::PrintToStringParamName());

TEST_P(SilentServerTest, ThePlayerIsToldAndGoesOn) {
    const Silence& silence = GetParam();
    Go(SquarePage);
    if (silence.inSquare) EnterSquare();
    // Set only after the square has been entered, as the way there uses the same messages and
    // would fail too early.
    server->spoil = [&](std::span<std::byte> data) { return Lose(data, silence.lost); };
    if (silence.wish.place == Destination::Channel) AskForChannel();
    else journey->GoTo(silence.wish);
    std::wstring waiting;
    Comes([&] {
        const std::wstring text = VorxenUIForCEGUI::GetBoxText();
        if (text == silence.reason) return true;
        // The box is looked at again and again, so a text is added only if it differs from the
        // last one: "Leaving..." shown over many frames gives a single "Leaving.../".
        if (!text.empty() && !waiting.ends_with(text + L'/')) waiting += text + L'/';
        return false;
    });
    EXPECT_EQ(waiting, silence.waiting);
    EXPECT_EQ(AwaitMessage(), silence.reason);
    // From here on the server answers properly again, or the next attempt would fail the same way.
    server->spoil = {};
    if (silence.lost == TypeId<Lobby::FromServer::Join>) // now it comes, and isn't the answer to the next wish
        server->lobby.GetSessions().back().Send(Lobby::FromServer::Join{4});
    AwaitButton(silence.window);
    // The comparison is by content, since Heroes is a std::wstring. From the heroes one click
    // leads to the squares, where EnterSquare can begin.
    if (silence.window == Heroes) Click(Heroes);
    // Someone who asked for a channel has never left his square, so there is nothing to enter.
    if (silence.wish.place != Destination::Channel) EnterSquare();
    EXPECT_TRUE(FindHero());
}

TEST_F(PlayTest, WhoHasLoadedHasAMinuteToArrive) {
    Go(SquarePage);
    server->spoil = [](std::span<std::byte> data) { return Lose(data, TypeId<Stage::FromServer::CreatePlayer>); };
    AskForSquare();
    ASSERT_TRUE(Comes([&] { return FindHero() && FindHero()->entered; }));
    // Time is counted in frames, not by the clock. The row "Appear" loses the same message and
    // waits for the end; this loop shows that 15 seconds aren't enough to give up on a hero who
    // has loaded.
    for (float seconds = 0; seconds < 15; seconds += FrameSeconds) Frame();
    EXPECT_TRUE(GUIManager::Instance().IsLoadingShown());
}

TEST_F(PlayTest, WhoseNextIslandIsLostStandsStillUntilHeIsBack) {
    Go(SquarePage);
    EnterSquare().stage.MoveOn({StringUtil::Hash(L"NormalScenario"), 1});
    ASSERT_TRUE(Comes([&] { return FindHero() && !FindHero()->stage.IsSquare(); }));
    AwaitArrival();
    server->stage.GetSessions().back().Close();
    // He has already arrived on the island, so losing its stage shows the box about saving the
    // hero, and the journey counts as leaving.
    ASSERT_TRUE(Comes([] { return VorxenUIForCEGUI::GetBoxText() == VorxenUIForCEGUI::Message(L"SavingHero"); }));
    EXPECT_TRUE(journey->IsLeaving());
}

// The player plays on; if the server lets him go after all, he comes where he wanted.
TEST_F(PlayTest, AnErrorOnTheWayOutKeepsHimButForgetsNoDestination) {
    Go(SquarePage);
    EnterSquare();
    // The second round starts from the square in which the first one has left him.
    for (bool letsHimGo : {false, true}) {
        // The request to leave gets lost, so the stage doesn't let him go by itself and the error
        // is the first answer he gets.
        server->spoil = [](std::span<std::byte> data) { return Lose(data, TypeId<Stage::ToServer::Terminate>); };
        journey->GoTo({Destination::Characters});
        server->stage.GetSessions().back().Send(Stage::FromServer::Error{104});
        EXPECT_NE(AwaitMessage(), L"");
        EXPECT_FALSE(journey->IsLeaving());
        server->spoil = {};
        // The error has ended the leaving, but not forgotten the wish: if the stage lets him go
        // now, he comes to his heroes. Otherwise 20 seconds pass and he must still be in the
        // square.
        if (letsHimGo) {
            server->stage.GetSessions().back().Send(Stage::FromServer::Terminate{});
            server->stage.GetSessions().back().Close();
        } else
            for (float seconds = 0; seconds < 20; seconds += FrameSeconds) Frame();
        AwaitButton(letsHimGo ? Heroes : L"Stage/MainSquareButton");
    }
}

TEST_F(RingTest, WhoseMatchIsCalledOffReadsWhyInHisRoom) {
    EnterRoom();
    Click(base + L"PvPRoom/StartButton");
    // The hero exists but hasn't arrived, so the other player leaves while the match is loading.
    ASSERT_TRUE(Comes([&] { return FindHero(); }));
    server->pvp.GetSessions().back().Send(Net::Protocol::Pvp::FromServer::UserQuitedRoom{L"Tova"});
    EXPECT_EQ(AwaitMessage(), L"The match was called off because a player left while it was loading.");
    AwaitButton(base + L"PvPRoom/StartButton");

    // The same room has to be able to start another match after the one called off. This time the
    // stage ends it, with a message of its own.
    StartMatch();
    server->stage.GetSessions().back().Send(Stage::FromServer::Terminate{});
    server->stage.GetSessions().back().Close();
    EXPECT_EQ(AwaitMessage(), L"The server has ended the match.");
    AwaitButton(base + L"PvPRoom/StartButton");
}

TEST_F(RingTest, ARematchIsSeenInItsRoom) {
    EnterRoom();
    // Refers to the server's own room, so the waits below see its state change.
    Practice::PvpRoom& room = server->pvpRooms.rooms.front();
    Win(StartMatch());
    // The room has to stop playing first, or the last wait would succeed through the match that
    // has just been won.
    EXPECT_TRUE(Comes([&] { return !room.IsPlaying(); }));
    Click(L"Stage/PvPResult/Sheet/Out.Button");
    Click(L"Stage/MirvoVoteStageEndPopup/VoteRematch.Button");
    EXPECT_TRUE(Comes([&] { return room.IsPlaying(); }));
}

// The player has left the square's server by then.
TEST_F(PlayTest, ARefusedWishLeadsBackToTheSquareAndAnIslandIsTriedSixTimes) {
    Tests::LogLines log;
    Go(SquarePage);
    EnterSquare();
    const Destination full{Destination::OpenStage, L"full"}, unknown{Destination::OpenStage, L"embr"};
    for (const Destination& wish : {full, unknown, {Destination::Stage, {}, {1, 1}}}) {
        journey->GoTo(wish);
        // The second wish follows at once and must be ignored. If it counted, he would end up at
        // his heroes and not in the square awaited below.
        journey->GoTo({Destination::Characters}); // too late
        const std::wstring reason = AwaitMessage();
        EXPECT_NE(reason, L"");
        if (wish.name == unknown.name) { EXPECT_EQ(reason, L"No private stage has that password."); }
        EXPECT_EQ(AwaitArrival().stage.name, Quay.name);
    }
    // The log covers all three wishes, so this is the sum of their attempts.
    EXPECT_EQ(log.Count(L"QuickJoinStage : "), 6);
}

// If the square has closed meanwhile, too, only the lobby is left.
TEST_F(PlayTest, WhoseSquareIsFullMeanwhileIsBroughtToTheLobby) {
    Go(SquarePage);
    EnterSquare();
    // The square changes its status only after he has entered, so that just the way back is
    // closed. The old value is kept because Squares is shared with the other tests.
    const int32_t status = std::exchange(Practice::Squares[0].status, 4);
    journey->GoTo({Destination::OpenStage, L"full"});
    EXPECT_NE(AwaitMessage(), L"");
    // Restored once the message is there, which is when the way back has already failed.
    Practice::Squares[0].status = status;
    AwaitButton(Squares);
}

}
