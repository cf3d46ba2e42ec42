#include "tests/client/PlayTest.h"
#include "tests/hostile/Forger.h"
#include "tests/hostile/Monkey.h"

namespace Kesk::Vorxen::Mirvo {

using Tests::Dice;
using Tests::Forger;

class HostileGameTest : public RingTest {
protected:
    void Flood(Net::ServerClient& client, Forger::Server from) {
        forger.names.push_back(L"Wanderer");
        for (int count = 1; count <= Dice::Length(400); ++count) {
            Forger::Message message = forger.Forge(from);
            SCOPED_TRACE(StringUtil::ToUtf8(message.name));
            ASSERT_NO_THROW(client.GetParser().Parse(message.frame));
            if (count % 20 == 0) Step();
        }
    }

    void Step() {
        hasQuit |= !game->Step();
        server->Poll();
    }

    void Mouse(uint32_t message, Math::Vector2 at) { Send(message, 0, int64_t(at.x) | int64_t(at.y) << 16); }

    Forger forger;
};

TEST_F(HostileGameTest, NoMessageOfTheLobbyEndsTheClient) {
    Go(SquarePage);
    Flood(Net::ClientHolder::Instance().GetLobbyClient(), Forger::Lobby);
    EXPECT_FALSE(hasQuit);
}

TEST_F(HostileGameTest, NoMessageOfThePvpServerEndsTheClient) {
    EnterRoom();
    Flood(Net::ClientHolder::Instance().GetPvpClient(), Forger::Pvp);
    EXPECT_FALSE(hasQuit);
}

TEST_F(HostileGameTest, AMonkeyInAPvpRoomBreaksNothing) {
    EnterRoom();
    Tests::Monkey monkey;
    // It may find the way out of the game.
    for (int count = 1; count <= Dice::Length(160) && !hasQuit; ++count) {
        const Math::Vector2 from = monkey.Aim(), to = monkey.dice.OneIn(5) ? monkey.Aim() : from;
        const bool right = monkey.dice.OneIn(4);
        Mouse(WM_MOUSEMOVE, from);
        Mouse(right ? WM_RBUTTONDOWN : WM_LBUTTONDOWN, from);
        Mouse(WM_MOUSEMOVE, to);
        Mouse(right ? WM_RBUTTONUP : WM_LBUTTONUP, to);
        if (monkey.dice.OneIn(6)) Type(monkey.ChooseText());
        if (monkey.dice.OneIn(6)) Press(monkey.ChooseKey());
        if (count % 2 == 0) Step();
    }
    auto takesClicks = [] { return !VorxenUIForCEGUI::GUIManager::Instance().OnWindowMessage({WM_MOUSEMOVE, 0, 0}); };
    EXPECT_TRUE(hasQuit || Comes(takesClicks));
}

}
