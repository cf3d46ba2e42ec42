/*
 * Follows the pvp client through a refused login, an accepted one and the loss of the connection.
 * The listener hears of a connection when the server accepts the key, not when the socket opens.
 */
#include "net/protocol/PvpClient.h"
#include "net/protocol/pvp/Connection.h"
#include "tests/net/protocol/Peer.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Net {

using namespace Protocol::Pvp;
using Tests::PollUntil;

TEST(PvpClientTest, IsConnectedOnceTheServerAcceptsTheKey) {
    struct Listener : PvpClient::IEventListener {
        std::string events;
        void Connected(bool ok) override { events += ok ? "in " : "failed "; }
        void Closed() override { events += "closed "; }
        void AuthFailed(uint32_t result) override { events += "refused " + std::to_string(result) + " "; }
    } listener;
    PvpClient client;
    client.SetListener(&listener);
    Peer peer;
    uint32_t result = 4;
    int alive = 0;
    peer.bindings.On<ToServer::Auth>([&](const auto& m) {
        // The result is captured by reference, so setting it to 0 later makes the same peer
        // accept. A key that arrived damaged would show up as 99.
        peer.Send(FromServer::Auth{m.SecuKey == L"key" ? result : 99, {.CharacterName = L"Ori"}});
    });
    peer.bindings.On<ToServer::Alive>([&](const auto&) { ++alive; });

    EXPECT_TRUE(client.Connect("127.0.0.1", peer.GetPort(), L"key"));
    peer.Accept();
    PollUntil([&] { return listener.events == "refused 4 "; });
    // The refusal carries user data too, but the client must not keep it.
    EXPECT_FALSE(client.IsConnected() || client.GetUserInfo());

    result = 0;
    client.Connect("127.0.0.1", peer.GetPort(), L"key");
    peer.Accept();
    PollUntil([&] { return listener.events == "refused 4 in "; });
    EXPECT_EQ(client.GetUserInfo()->CharacterName, L"Ori");
    // While connected, a further Connect is turned down and leaves the connection as it is.
    EXPECT_FALSE(client.Connect("127.0.0.1", peer.GetPort(), L"other"));
    // The client has to answer the server's Alive with one of its own.
    peer.Send(FromServer::Alive{});
    PollUntil([&] { return alive == 1; });

    peer.Close();
    PollUntil([&] { return listener.events == "refused 4 in closed "; });
    EXPECT_FALSE(client.GetUserInfo());
}

}
