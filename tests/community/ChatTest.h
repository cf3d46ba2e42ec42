/*
 * Gives chat tests a user without a client, who hands raw lines to the rooms and keeps what they
 * send him, and a wait that drives the server by hand.
 */
#pragma once

#include "tests/practice/PracticeTest.h"
#include "tests/support/Language.h"

namespace Kesk::Vorxen::Community {

// Somebody on a chat server who writes his lines by hand.
class Forger : public Practice::IrcUser {
public:
    Forger(Practice::IrcRooms& rooms, const std::string& nick) : rooms(rooms) { Say("NICK " + nick); }
    ~Forger() { rooms.Quit(*this); }

    void Say(const std::string& line) { rooms.Handle(*this, IRCC::Line(line)); }
    void Send(const std::string& line) override { heard += line + '\n'; }

    std::string heard;

private:
    Practice::IrcRooms& rooms;
};

class ChatTest : public Practice::PracticeTest {
protected:
    ChatTest() { server.realTime = false; }

    static void SetUpTestSuite() {
        PracticeTest::SetUpTestSuite();
        Tests::SetLanguage(L"English");
    }

    bool Comes(const std::function<bool()>& done) {
        for (int round = 0; round < 10'000 && !done(); ++round) {
            // A round is 0.1 seconds of server time, so a wait ends after at most 1000 of them.
            server.Poll(0.002f);
            server.Step(0.1f);
        }
        return done();
    }
};

}
