/*
 * Drives the stage client against a peer that deciphers what it receives. The client connects,
 * gets its cipher key with Way, answers with its ticket and has joined once Stage arrives.
 * Messages reach the listener when Dispatch is called, so waiting loops have to call it. Further
 * tests cover sending from two threads, the order of closing events, reports to the pvp server and
 * messages that do not fit.
 */
#include "net/protocol/StageClient.h"
#include "net/protocol/PvpClient.h"
#include "net/protocol/pvp/Connection.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Party.h"
#include "tests/net/protocol/Peer.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Net {

using namespace Protocol::Stage;
using Tests::PollUntil;

namespace {

struct Listener : StageClient::IEventListener {
    std::string events;
    void Connected() override { events += "up "; }
    void Disconnected() override { events += "down "; }
    void WayReceived() override { events += "way "; }
    void StageStarted(const std::wstring& name, const StageLocation&) override {
        events += StringUtil::ToUtf8(name) + " ";
    }
};

class StageClientTest : public testing::Test {
protected:
    StageClientTest() {
        client.SetListener(&listener);
        peer.bindings.On<ToServer::Stage>([&](const auto& m) { key = m.secukey + std::to_wstring(m.Version); });
        peer.bindings.On<ToServer::Alive>([&](const auto& m) { ++alive, aliveKey = m.EncryptKey; });
    }

    void Join(uint32_t way) {
        peer.Close(); // with what is still on its way
        alive = 0;
        key.clear();
        listener.events.clear();
        client.Connect("127.0.0.1", peer.GetPort(), "ticket");
        peer.Accept();
        // The cipher must stand ready before Way leaves, since the client's answer already comes
        // enciphered with that key.
        peer.cipher = std::make_unique<Kesk::Net::StreamCipher>(false, way);
        peer.Send(FromServer::Way{way});
        PollUntil([&] { return client.Dispatch(), !key.empty(); });
        EXPECT_EQ(key, L"ticket18");
        // No Alive may be sent before the server has confirmed the stage.
        EXPECT_EQ(alive, 0);
        peer.Send(FromServer::Stage{L"Ori"});
        PollUntil([&] { return client.Dispatch(), client.IsJoined(); });
    }

    // Moves the network without calling Dispatch, so that what arrives stays queued in the client.
    void Wait() {
        for (int i = 0; i < 20; ++i) Kesk::Net::NetworkSystem::Instance().Update(0.001f);
    }

    Listener listener;
    Peer peer, pvpPeer;
    PvpClient pvp;
    StageClient client{&pvp, std::chrono::milliseconds(15)};
    std::wstring key;
    int alive = 0;
    uint32_t aliveKey = 0;
};

}

TEST_F(StageClientTest, KeepsAJoinedConnectionAliveOnly) {
    Join(77);
    PollUntil([&] { return alive >= 2; });
    // Each Alive carries the key received with Way.
    EXPECT_EQ(aliveKey, 77);
    client.Close();
    Join(99); // with a cipher that begins anew
}

TEST_F(StageClientTest, TwoThreadsSendInTheOrderOfTheCipher) {
    StageClient busy(nullptr, std::chrono::milliseconds(-1)); // Alive whenever the worker looks
    busy.SetListener(&listener);
    busy.Connect("127.0.0.1", peer.GetPort(), "ticket");
    peer.Accept();
    peer.cipher = std::make_unique<Kesk::Net::StreamCipher>(false, 5);
    int chats = 0;
    // Counts a chat only if it carries the number expected next. One that is lost, repeated,
    // swapped or garbled stops the count, and the total of 20,000 is never reached.
    peer.bindings.On<ToServer::Chat>([&](const auto& m) { chats += m.chattype == chats; });
    peer.Send(FromServer::Way{5});
    peer.Send(FromServer::Stage{L"Ori"});
    PollUntil([&] { return busy.Dispatch(), busy.IsJoined(); });

    Kesk::Net::NetworkSystem::Instance().SetPeriod(6);
    for (int i = 0; i < 20'000; ++i) {
        busy.Send(ToServer::Chat{i, L"hello"});
        if (i % 100 == 0) Kesk::Net::NetworkSystem::Instance().Update(0);
    }
    PollUntil([&] { return chats == 20'000; });
    Kesk::Net::NetworkSystem::Instance().SetPeriod(4);
    // Without any Alive from the worker in between, the order of two senders would not have been
    // tested.
    EXPECT_GT(alive, 0);
}

TEST_F(StageClientTest, TheEndOfAConnectionIsToldOnceAndAfterItsMessages) {
    bool terminates, closes, clientCloses;
    // A second set of handlers on the client's own parser stands for the code above it, which may
    // close the client while a message is handled.
    Kesk::Net::Bindings layer(client.GetParser());
    layer.On<FromServer::Terminate>([&](const auto&) {
        listener.events += "terminated ";
        if (clientCloses) client.Close();
    });
    for (int way = 1; way < 7; ++way) {
        // The bits of the number choose the case, and without Terminate the peer closes in any
        // event. Thus 1 is Terminate alone, 2 a plain close, 3 both, and 5 Terminate with the
        // client closing itself.
        terminates = way & 1, closes = way & 2 || !terminates, clientCloses = way & 4;
        Join(way);
        if (terminates) peer.Send(FromServer::Terminate{});
        if (closes) peer.Close();
        Wait();
        // The end has arrived by now but must wait for Dispatch, like a message.
        EXPECT_EQ(listener.events, "up way Ori ") << way;
        client.Dispatch();
        // The second call shows that the end is not told again.
        client.Dispatch();
        std::string told = std::string("up way Ori ") + (terminates ? "terminated " : "");
        // A client that closes by itself is not told "down"; Terminate alone is enough for it
        // otherwise, even if the peer keeps the socket open.
        EXPECT_EQ(listener.events, told + (terminates && clientCloses ? "" : "down ")) << way;
        EXPECT_FALSE(client.IsConnected() || client.IsJoined());
    }
}

TEST_F(StageClientTest, TellsThePvpServerOfMissionsAndLosses) {
    std::string told;
    pvpPeer.bindings.On<Protocol::Pvp::ToServer::PvpMissionCleared>([&](const auto&) { told += "cleared "; });
    pvpPeer.bindings.On<Protocol::Pvp::ToServer::StageDisconnected>([&](const auto&) { told += "lost "; });
    // The pvp peer never answers the login, yet both reports have to arrive.
    pvp.Connect("127.0.0.1", pvpPeer.GetPort(), L"key");
    pvpPeer.Accept();
    Join(1);
    client.DispatchLocally(FromServer::PvpMissionCleared{});
    peer.Close();
    PollUntil([&] { return client.Dispatch(), told == "cleared lost "; });
}

TEST_F(StageClientTest, AMessageThatIsTooLongStaysHere) {
    Tests::LogLines log;
    std::wstring said;
    peer.bindings.On<ToServer::Chat>([&](const auto& m) { said += m.message; });
    Join(1);
    client.Send(ToServer::Chat{0, std::wstring(30'000, L'x')});
    // The short text is readable only if the dropped message left the cipher where it was;
    // otherwise both ends would be out of step.
    client.Send(ToServer::Chat{0, L"short"});
    PollUntil([&] { return !said.empty(); });
    EXPECT_EQ(said, L"short");
    EXPECT_EQ(log.Count(L"buffer overflow at writing string"), 1);
}

}
