/*
 * Floods the client outside the stages, on its lobby and PvP pages, with forged messages and
 * random input. Besiege joins the two: Flood feeds frames straight to a client's parser, and
 * LetMonkeyLoose clicks on what they left on the screen. Only the monkey may end the game, which
 * hasQuit tells; after messages alone the game must still be there and the screen must grow bright
 * again.
 */
#include "gui/core/BoxOwner.h"
#include "net/protocol/stage/Connection.h"
#include "tests/client/PlayTest.h"
#include "tests/hostile/Forger.h"
#include "tests/hostile/Monkey.h"

namespace Kesk::Vorxen::Mirvo {

using Tests::Dice;
using Tests::Forger;

class HostileGameTest : public RingTest {
protected:
    HostileGameTest() { forger.names.push_back(L"Wanderer"); }

    void Flood(Forger::Server from, int usual, const std::set<std::wstring>& heldBack = {}) {
        auto& clients = Net::ClientHolder::Instance();
        // Only Lobby and Pvp make sense here, as whatever isn't Lobby goes to the PvP client.
        auto& parser =
            from == Forger::Lobby ? clients.GetLobbyClient().GetParser() : clients.GetPvpClient().GetParser();
        for (int count = 0; count < Dice::Length(usual);) {
            Forger::Message message = forger.Forge(from);
            // Not counted, so the full number is still parsed. At least one kind of message must
            // remain, or the loop never ends.
            if (heldBack.contains(message.name)) continue;
            SCOPED_TRACE(StringUtil::ToUtf8(message.name));
            ASSERT_NO_THROW(parser.Parse(message.frame));
            if (++count % 20 == 0) Frame();
        }
    }

    // It may find the way out of the game.
    void LetMonkeyLoose(int usual) {
        for (int count = 1; count <= Dice::Length(usual) && !hasQuit; ++count) {
            // Four times in five both points are the same, which makes the drag a click.
            const Math::Vector2 from = monkey.Aim(), to = monkey.dice.OneIn(5) ? monkey.Aim() : from;
            Drag(from, to, monkey.dice.OneIn(4));
            if (monkey.dice.OneIn(6)) Type(monkey.ChooseText());
            if (monkey.dice.OneIn(6)) Press(monkey.ChooseKey());
            if (count % 2 == 0) Frame();
        }
        // After a click the game draws before it hears on, so some of them are still waiting.
        for (int count = 0; count < Dice::Length(usual) && !hasQuit; ++count) Frame();
    }

    // First all but the messages that lead away from the window, then clicks on what they left there, then all.
    void Besiege(const std::wstring& window, Forger::Server from, const std::set<std::wstring>& leadingAway) {
        Flood(from, 400, leadingAway);
        EXPECT_TRUE(Find(window).IsOnScreen());
        EXPECT_FALSE(hasQuit);
        // Monkey::Aim looks only inside a modal box while there is one, so a box left open would
        // keep the monkey from the window itself.
        VorxenUIForCEGUI::Boxes().HideAll();
        LetMonkeyLoose(30);
        // Here the monkey may have left the game by its own click, which is no failure.
        if (hasQuit) return;
        // Nothing is held back any more, so the window may be gone afterwards and isn't checked
        // again.
        Flood(from, 200);
        EXPECT_TRUE(AwaitBrightness());
        EXPECT_FALSE(hasQuit);
    }

    Forger forger;
    Tests::Monkey monkey;
};

TEST_F(HostileGameTest, NoMessageEndsTheClientAmongItsHeroes) {
    Go(HeroPage);
    Besiege(L"LobbyCharacterSelect", Forger::Lobby, {L"Error", L"Head", L"Auth", L"Join", L"SelectCharacter"});
}

TEST_F(HostileGameTest, NoMessageEndsTheClientAmongTheSquares) {
    Go(SquarePage);
    Besiege(L"LobbySquareSelect", Forger::Lobby,
        {L"Error", L"Head", L"Auth", L"Join", L"JoinPvpChannel", L"DeselectCharacter", L"ListCharacter",
            L"CreateCharacter"});
}

TEST_F(HostileGameTest, NoMessageEndsTheClientAtThePvpRoomList) {
    EnterChannel();
    Besiege(base + L"PvPRoomList", Forger::Pvp, {L"Auth", L"CreateRoom", L"JoinRoom", L"StartGame"});
}

TEST_F(HostileGameTest, NoMessageEndsTheClientInAPvpRoom) {
    EnterRoom();
    Besiege(base + L"PvPRoom", Forger::Pvp, {L"Auth", L"QuitRoom", L"StartGame"});
}

TEST_F(HostileGameTest, AnUnknownStageDuringAFadeLeadsBack) {
    using Net::Protocol::Stage::FromServer::Stage;
    Go(SquarePage);
    EnterSquare();
    // Both messages are dispatched with no frame between them, so the second comes before the
    // client has finished with the first.
    for (auto group : {L"NormalScenario", L"Atlantis"})
        Net::ClientHolder::Instance().GetStageClient().DispatchLocally(
            Stage{L"Wanderer", {StringUtil::Hash(group), 0}});
    EXPECT_EQ(AwaitMessage(), L"The stage isn't responding.");
    // Entering again shows that the failed attempt hasn't left the client stuck.
    EnterSquare();
}

TEST_F(HostileGameTest, AMonkeyInAPvpRoomBreaksNothing) {
    EnterRoom();
    LetMonkeyLoose(160);
    EXPECT_TRUE(hasQuit || AwaitBrightness());
}

}
