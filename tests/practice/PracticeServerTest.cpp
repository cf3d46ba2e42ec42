/*
 * Plays a lobby client and a stage client against a PracticeServer over loopback, polling both
 * sides in turn. An answer from the server makes a binding send the next request, and the steps on
 * the way add words to the road, so one string shows how far a player came and in what order. The
 * later tests hook server.spoil to hit chosen messages, and then demand a whole good road from the
 * very same clients.
 */
#include "base/net/ConnectionPool.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/Constants.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Places.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Objects.h"
#include "net/protocol/stage/Party.h"
#include "tests/practice/PracticeTest.h"

#include <random>

namespace Kesk::Vorxen::Practice {

namespace {

namespace Lobby = Net::Protocol::Lobby;
namespace Stage = Net::Protocol::Stage;
using Stage::ToServer::Command;

constexpr auto Name = L"Ori";

// Goes the whole road by itself: log in, make and select a character, join the square, run, stop, chat, leave, log out.
class Player : Net::LobbyClient::IEventListener, Net::StageClient::IEventListener {
public:
    explicit Player(PracticeServer& server) : server(server) {
        lobby.SetListener(this);
        stage.SetListener(this);
        BindLobby();
        BindStage();
    }

    // Returns where the road ended, once nothing has happened for so many polls.
    std::wstring Play(int patience) {
        road.clear();
        stage.Close();
        lobby.Connect("127.0.0.1", server.lobby.GetPort(), L"tester", "secret", false);
        int steps = 0;
        for (int idle = 0; idle < patience && !road.ends_with(L"bye"); ++idle) {
            server.Poll(0.0005f);
            clients.Update();
            // The road's length tells whether a step was made. A new word puts idle back to 0 and
            // the loop raises it to 1, so with a patience of 30 the play ends after 29 further
            // polls without a word.
            if (std::exchange(steps, int(road.size())) != int(road.size())) idle = 0;
        }
        return road;
    }

private:
    void Go(const std::wstring& step) { road += (road.empty() ? L"" : L" ") + step; }

    void BindLobby() {
        lobbyBindings.On<Lobby::FromServer::ListCharacter>([&](const auto& m) {
            Go(L"characters");
            if (m.Characters.empty()) lobby.Send(Lobby::ToServer::CreateCharacter{Name, Constants::Vire});
            else lobby.Send(Lobby::ToServer::SelectCharacter{Name});
        });
        // Creating adds no word to the road, so the first play, which makes the character, and the
        // later ones, which find it listed, give the same string. After a refusal nothing more is
        // sent, and Play runs out of patience.
        lobbyBindings.On<Lobby::FromServer::CreateCharacter>([&](const auto& m) {
            if (m.Result || m.CharacterInfo.ClassType != Constants::Vire) return;
            lobby.Send(Lobby::ToServer::SelectCharacter{m.CharacterInfo.CharacterName});
        });
        lobbyBindings.On<Lobby::FromServer::SelectCharacter>([&](const auto& m) {
            Go(L"selected");
            if (!m.Result) lobby.Send(Lobby::ToServer::ListSquareStatus{});
        });
        lobbyBindings.On<Lobby::FromServer::ListSquareStatus>([&](const auto& m) {
            if (!m.SuqareList.empty()) lobby.Send(Lobby::ToServer::JoinSquare{m.SuqareList[0].Name});
        });
        lobbyBindings.On<Lobby::FromServer::Join>([&](const auto& m) {
            Go(L"admitted");
            if (!m.Result) stage.Connect("127.0.0.1", server.stage.GetPort(), m.KeyCode);
        });
        // Disconnected asks for this once the stage is left. The answer closes the lobby line too,
        // which leads to the last word, bye.
        lobbyBindings.On<Lobby::FromServer::UpdateCharacter>([&](const auto& m) {
            if (m.RecentInfo.CharacterName == Name) lobby.Send(Lobby::ToServer::Terminate{});
        });
    }

    void BindStage() {
        stageBindings.On<Stage::FromServer::CreatePlayer>([&](const auto& m) {
            if (m.charactername != Name) return;
            Go(L"in");
            serial = m.playerserial;
            stage.Send(Command{Command::Move, 6});
        });
        stageBindings.On<Stage::FromServer::ChangeAction>([&](const auto& m) {
            if (m.objectserial != serial) return;
            // Run follows the Move sent in CreatePlayer. The next action of his own that isn't Run
            // means that he has stopped, and only then does he speak.
            if (m.animation == StringUtil::Hash(L"Run")) stage.Send(Command{Command::Stop});
            else stage.Send(Stage::ToServer::Chat{0, L"hello"});
        });
        stageBindings.On<Stage::FromServer::Chat>([&](const auto& m) {
            Go(m.message);
            stage.Send(Stage::ToServer::Terminate{});
        });
    }

    void SocketConnected(bool ok) override { Go(ok ? L"lobby" : L"no-lobby"); }
    void SocketDisconnected() override { Go(L"bye"); }
    void AliveReceived(const Lobby::FromServer::Alive&) override {}

    void Connected() override { Go(L"stage"); }
    void Disconnected() override {
        Go(L"left");
        EXPECT_FALSE(stage.IsConnected() || stage.IsJoined());
        lobby.Send(Lobby::ToServer::UpdateCharacter{});
    }
    void StageStarted(const std::wstring&, const StageLocation&) override {
        stage.Send(Stage::ToServer::LoadEnd{0.5f});
        stage.Send(Stage::ToServer::LoadEnd{1});
    }
    void ItemListed(const std::vector<ItemSlot>& items) override { Go(std::to_wstring(items.size())); }

    PracticeServer& server;
    // Must stand before the references and bindings below: they are initialized from it and,
    // destroyed in reverse order, are gone before it.
    Net::ClientHolder clients;
    Net::LobbyClient& lobby = clients.GetLobbyClient();
    Net::StageClient& stage = clients.GetStageClient();
    Kesk::Net::Bindings lobbyBindings{lobby.GetParser()}, stageBindings{stage.GetParser()};
    std::wstring road;
    uint32_t serial = 0;
};

class PracticeServerTest : public PracticeTest {
protected:
    // The same clients must reach the end on a good line, whatever happened before.
    void ExpectAGoodEnd() {
        // The tests' hooks hold references to their local variables and would go on spoiling this
        // run.
        server.spoil = nullptr;
        EXPECT_EQ(player.Play(5000), L"lobby characters selected admitted stage 2 in hello left bye");
    }

    Player player{server};
};

}

TEST_F(PracticeServerTest, APlayerGoesTheWholeRoad) {
    ExpectAGoodEnd();
    ExpectAGoodEnd();
    // A new Characters object has only the file to go by, so this shows that the character was
    // stored.
    EXPECT_EQ(Characters(L"characters.xml").List(L"tester").at(0).CharacterName, Name);
}

TEST_F(PracticeServerTest, HasThePagesThatTheClientReads) {
    struct Browser : Kesk::Net::HttpListener {
        void HttpCompleted(Kesk::Net::Http::Response& response) override { answer = response; }
        Kesk::Net::Http::Response answer;
    };
    server.characters.Create(L"tester", L"가람", Constants::Vire)->Wins = 3;
    Kesk::Net::Http::ConnectionPool pool;
    // The name 가람 is asked for as B0 A1 B6 F7, two bytes for each syllable as in the Korean code
    // page, where UTF-8 would take three. Three wins and no losses make the rate 100.0. An unknown
    // name still gets status 200, with no-data in the body.
    const char* const pages[][3] = {
        {"population", "", "Practice\v1\v0\b\n"},
        {"pvp", "CharacterName=%B0%A1%B6%F7&GameServer=1", "\bwin\a3\blose\a0\brate\a100.0\b"},
        {"pvp", "CharacterName=Nobody&GameServer=1", "no-data\n"},
        {"guild.asp", "id=1", "Guild mark"},
    };
    for (auto [page, query, text] : pages) {
        Browser browser;
        const std::string url = Format("http://127.0.0.1:%d/%s", server.web.GetPort(), page);
        pool.Request({.url = url, .query = query}, browser);
        // The url stays empty until HttpCompleted stores a response, so it marks the end. Without
        // an answer the polls run out and the checks below fail.
        for (int polls = 0; polls < 5000 && browser.answer.url.empty(); ++polls) server.Poll(0.0005f);
        EXPECT_EQ(browser.answer.status, "HTTP/1.1 200 OK");
        EXPECT_NE(browser.answer.body.find(text), std::string::npos) << browser.answer.body;
    }
}

TEST_F(PracticeServerTest, ACutAtAnyMessageLeavesAClientThatCanStartAgain) {
    int count = 0;
    // A first run only counts the messages: the comma expression raises count and yields false.
    server.spoil = [&](auto) { return ++count, false; };
    player.Play(5000);
    const int all = count;
    ASSERT_GT(all, 40);
    for (int last = 0; last < all; ++last) {
        SCOPED_TRACE(last);
        count = 0;
        // True for a single message of the run: with last at 0 it is the first one, with last at 4
        // the fifth.
        server.spoil = [&](auto) { return ++count == last + 1; };
        EXPECT_NE(player.Play(30), L"");
        ExpectAGoodEnd();
    }
}

TEST_F(PracticeServerTest, DamagedFramesDoNoHarm) {
    // The fixed seed repeats the same numbers whenever the test is run, while the runs share one
    // generator and so get different damage.
    std::mt19937 random(1);
    for (int run = 0; run < 100; ++run) {
        SCOPED_TRACE(run);
        server.spoil = [&](std::span<std::byte> data) {
            if (random() % 10 == 0) data[random() % data.size()] = std::byte(random());
            return false;
        };
        player.Play(30);
    }
    ExpectAGoodEnd();
}

}
