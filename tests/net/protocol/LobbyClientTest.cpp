/*
 * Plays the lobby server against a real client over a local socket and records the talk as text.
 * The client sends Head on connecting, Auth after a good Head and Terminate after a refusal. The
 * listener returns the server's Alive, which marks the end of each talk because messages arrive in
 * order.
 */
#include "net/protocol/LobbyClient.h"
#include "tests/net/protocol/Peer.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Net {

namespace Lobby = Protocol::Lobby;
using Tests::PollUntil;

TEST(LobbyClientTest, LogsIn) {
    struct Listener : LobbyClient::IEventListener {
        std::string events;
        LobbyClient& client;
        explicit Listener(LobbyClient& client) : client(client) {}
        void SocketConnected(bool ok) override { events += ok ? "up " : "failed "; }
        void SocketDisconnected() override { events += "down "; }
        void AliveReceived(const Lobby::FromServer::Alive& alive) override { client.Send(alive); }
    };
    struct {
        bool isGarnoLogin;
        int32_t headResult, authResult;
        // A Garno login sends an empty password, the others a digest. A refused Head leads to
        // Terminate without Auth, a refused Auth to Terminate after it.
        std::string expected;
    } cases[] = {
        {false, 0, 0, "head 18 sum, auth Ori 5ebe2294ecd0e0f08eab7690d2a6ee69, alive 1 2 3 4, "},
        {true, 0, 0, "head 18 sum, auth Ori , alive 1 2 3 4, "},
        {false, 1, 0, "head 18 sum, terminate, alive 1 2 3 4, "},
        {false, 0, 2, "head 18 sum, auth Ori 5ebe2294ecd0e0f08eab7690d2a6ee69, terminate, alive 1 2 3 4, "},
    };
    Tests::LogLines log;
    LobbyClient client;
    Listener listener(client);
    client.SetListener(&listener);
    client.SetChecksums({"sum"});
    for (auto& [isGarnoLogin, headResult, authResult, expected] : cases) {
        // Each case listens on a peer of its own, while the one client connects again after its
        // former connection has ended.
        Peer peer;
        std::string said;
        peer.bindings.On<Lobby::ToServer::Head>([&](const auto& m) {
            said += Format("head %d %s, ", m.ProtocolVersion, m.Checksums.at(0));
            peer.Send(Lobby::FromServer::Head{headResult, DateTime::Now()});
            // After a refused Head no Auth will come, so the closing Alive has to be sent from
            // here.
            if (headResult) peer.Send(Lobby::FromServer::Alive{1, 2, 3, 4});
        });
        peer.bindings.On<Lobby::ToServer::Auth>([&](const auto& m) {
            said += Format("auth %s %s, ", StringUtil::ToUtf8(m.AccountId), m.EncryptedPassword);
            peer.Send(Lobby::FromServer::Auth{authResult});
            peer.Send(Lobby::FromServer::Alive{1, 2, 3, 4});
        });
        peer.bindings.On<Lobby::ToServer::Terminate>([&](const auto&) { said += "terminate, "; });
        peer.bindings.On<Lobby::ToServer::Alive>(
            [&](const auto& m) { said += Format("alive %d %d %d %d, ", m.Index, m.Value1, m.Value2, m.Value3); });
        listener.events.clear();
        client.Connect("127.0.0.1", peer.GetPort(), L"Ori", "secret", isGarnoLogin);
        peer.Accept();
        PollUntil([&] { return said.ends_with("4, "); });
        EXPECT_EQ(said, expected);
        peer.Close();
        // A refusal by the server is not told to the listener as a failed connection; it hears of
        // the connection and, once the peer closes, of its end.
        PollUntil([&] { return listener.events == "up down "; });
    }
    Peer peer;
    client.Connect("127.0.0.1", peer.GetPort(), L"Ori", "secret", false);
    PollUntil([&] { return client.IsConnected(); });
    client.Close();
    EXPECT_FALSE(client.IsConnected());
    // Neither the password nor its digest may reach the log, in any of the logins above.
    EXPECT_EQ(log.Count(L"secret") + log.Count(L"5ebe2294"), 0);
}

}
