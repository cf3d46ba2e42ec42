/*
 * Drives real loopback connections between a TcpClient and a TcpChannel that plays the far side.
 * Nothing is reported while a test merely sends; events and bytes reach the listeners when the
 * network is updated, mostly inside PollUntil. The tests deal with the order of bytes and closing,
 * failed and abandoned connections, full buffers, and listeners that poll or reconnect from within
 * a callback. The last test covers the updaters of the NetworkSystem, which are called without any
 * such update from the test.
 */
#include "base/net/TcpClient.h"
#include "base/StringUtil.h"
#include "base/net/NetworkSystem.h"
#include "base/net/TcpAcceptor.h"
#include "tests/support/Network.h"
#include "tests/support/Support.h"

#include <atomic>
#include <functional>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace Kesk::Net {

using Tests::PollUntil;

namespace {

// Records events and bytes separately, so a test that compares them joined learns nothing about
// their order.
struct Listener : ISocketListener {
    std::string events, text;
    // Tests replace this to take less or to act during the call. The result is the number of bytes
    // taken; the rest stays with the channel.
    std::function<int(std::span<std::byte>)> take = [this](std::span<std::byte> data) {
        text += StringUtil::AsText(data);
        return int(data.size());
    };

    void Connected(bool ok) override { events += ok ? "up " : "failed "; }
    void Closed() override { events += "closed "; }
    int Received(std::span<std::byte> data) override { return take(data); }
};

void Send(TcpChannel& channel, std::string_view text) { channel.Send(std::as_bytes(std::span(text))); }

class TcpClientTest : public testing::Test {
protected:
    void Connect(const std::string& host = "127.0.0.1") {
        client.Connect(host, acceptor.GetPort());
        int socket = -1;
        // Both ends must be ready before a test goes on. A socket once accepted is kept, since
        // another Accept would replace it with -1.
        PollUntil([&] { return (socket = socket == -1 ? acceptor.Accept() : socket) != -1 && client.IsConnected(); });
        peer.Attach(socket);
    }

    TcpAcceptor acceptor;
    // The listeners are declared before the channels that refer to them and are therefore
    // destroyed after them.
    Listener listener, peerListener;
    TcpClient client{listener, 100'000};
    TcpChannel peer{peerListener, 100'000'000};
};

}

TEST_F(TcpClientTest, ReadsEverythingBeforeTheEndIsReported) {
    Connect("localhost");
    Send(client, "hello");
    PollUntil([&] { return peerListener.text == "hello"; });

    // The end follows directly behind 5000 bytes, and all of them must be delivered before closed
    // is reported.
    Send(peer, std::string(5000, 'x'));
    peer.Close();
    PollUntil([&] { return !client.IsConnected(); });
    EXPECT_EQ(listener.text, std::string(5000, 'x'));
    EXPECT_EQ(listener.events, "up closed ");
}

TEST_F(TcpClientTest, AListenerThatPollsLosesNothing) {
    Connect();
    // Only the first call finds the text empty. It lets more bytes and the end arrive while it is
    // still running, then takes just the bytes it was given.
    listener.take = [&](std::span<std::byte> data) {
        if (listener.text.empty()) {
            Tests::LogLines log;
            Send(peer, " last");
            peer.Close();
            // The log line tells that the nested polls have read the end of the stream. The data
            // is used only afterwards, so those polls must not move or overwrite it.
            PollUntil([&] { return client.Poll(), log.Count(L"readbytes = 0"); });
        }
        listener.text += StringUtil::AsText(data);
        return int(data.size());
    };
    Send(peer, "first");
    PollUntil([&] { return !client.IsConnected(); });
    EXPECT_EQ(listener.text, "first last");
}

TEST_F(TcpClientTest, ReportsEveryConnectionThatCannotBeMade) {
    uint16_t unused = TcpAcceptor().GetPort();
    // The first host refuses the port, the second has an empty label and fails as a name; each
    // must report failure once and no closing.
    for (const char* host : {"127.0.0.1", "no..host"}) {
        listener.events.clear();
        client.Connect(host, unused);
        PollUntil([&] { return !listener.events.empty(); });
        EXPECT_EQ(listener.events, "failed ") << host;
    }
}

TEST_F(TcpClientTest, HearsNothingOfAConnectionThatWasGivenUp) {
    client.Connect("127.0.0.1", acceptor.GetPort());
    client.Close();
    // Several updates give a late result the chance to arrive; neither success nor failure may be
    // heard.
    for (int i = 0; i < 5; ++i) NetworkSystem::Instance().Update(0.001f);
    EXPECT_EQ(listener.events, "");
}

// Without these the system would wait for hours.
TEST_F(TcpClientTest, NoticesANetworkThatIsGone) {
    // The options are set by Attach, so an unconnected socket is enough to read them back.
    const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
    peer.Attach(socket);
    auto get = [&](int level, int option) {
        int value = 0;
        socklen_t size = sizeof value;
        getsockopt(socket, level, option, &value, &size);
        return value;
    };
    // Keepalive probes watch a silent connection; the user timeout covers bytes that were sent but
    // not acknowledged.
    EXPECT_TRUE(get(SOL_SOCKET, SO_KEEPALIVE) && get(IPPROTO_TCP, TCP_USER_TIMEOUT));
    // A silent peer is given up after the idle time plus one interval for each unanswered probe.
    const int probes = get(IPPROTO_TCP, TCP_KEEPINTVL) * get(IPPROTO_TCP, TCP_KEEPCNT);
    EXPECT_LE(get(IPPROTO_TCP, TCP_KEEPIDLE) + probes, 30) << "seconds";
}

TEST_F(TcpClientTest, BytesThatWaitKeepTheirOrder) {
    Connect();
    std::string expected;
    for (int i = 0; i < 20'000; ++i) {
        std::string line = std::to_string(i) + '\n';
        // 200 of the lines are about 10,000 bytes longer, which makes some two million bytes that
        // are sent without an update in between.
        if (i % 100 == 0) line += std::string(10'000, '.');
        expected += line;
        Send(peer, line);
    }
    PollUntil([&] { return listener.text.size() >= expected.size(); });
    // Compared as a truth value, so that a failure does not print both texts.
    EXPECT_TRUE(listener.text == expected);
}

TEST_F(TcpClientTest, APeerThatDoesNotReadIsLost) {
    Connect();
    std::string much(1'000'000, 'x');
    // Twenty million bytes are handed over with no polling in between. The client has to give the
    // connection up instead of storing them without end.
    for (int i = 0; i < 20; ++i) Send(client, much);
    PollUntil([&] { return listener.events == "up closed "; });
}

TEST_F(TcpClientTest, AFailedSendArrivesAsClosed) {
    Connect();
    Send(client, "unread bytes make the peer reset the connection");
    peer.Close();
    Send(client, "one");
    Send(client, "two");
    // Even if a send has failed by now, the listener must not be called from inside Send; closed
    // comes with a later update.
    EXPECT_EQ(listener.events, "up ");
    PollUntil([&] { return listener.events == "up closed "; });
}

TEST_F(TcpClientTest, UntakenBytesAreOfferedAgainUntilTheBufferIsFull) {
    Connect();
    std::string seen;
    // Takes nothing until four bytes have gathered, then two. "abc" is kept, "d" makes it "abcd",
    // and after two are taken "cd" is offered again.
    listener.take = [&](std::span<std::byte> data) {
        seen = StringUtil::AsText(data);
        return seen == "abcd" ? 2 : 0;
    };
    Send(peer, "abc");
    PollUntil([&] { return seen == "abc"; });
    Send(peer, "d");
    PollUntil([&] { return seen == "cd"; });
    Send(peer, std::string(200'000, 'x'));
    PollUntil([&] { return listener.events == "up closed "; });
    // The two bytes left over count towards the 100,000 of the buffer. When a full buffer is
    // offered and nothing is taken, the connection is closed.
    EXPECT_EQ(seen.size(), 100'000);
}

TEST_F(TcpClientTest, AListenerMayCloseAndReconnect) {
    Connect();
    listener.take = [&](std::span<std::byte>) {
        // Replaces the connection while its bytes are being delivered, and updates the network on
        // top of that. The 3 returned below belongs to the old connection and must not be taken
        // from the new one.
        client.Connect("127.0.0.1", acceptor.GetPort());
        NetworkSystem::Instance().Update(0);
        return 3;
    };
    Send(peer, "old bytes");
    // The client gave up the first connection itself, so no closed stands between the two.
    PollUntil([&] { return listener.events == "up up "; });
    peer.Attach(acceptor.Accept());
    std::string seen;
    // The earlier function would reconnect again at the next bytes.
    listener.take = [&](std::span<std::byte> data) {
        seen += StringUtil::AsText(data);
        return int(data.size());
    };
    Send(peer, "new");
    PollUntil([&] { return seen == "new"; });
}

TEST_F(TcpClientTest, TheOwnerMayCallForTheBytes) {
    Listener late;
    // This client hides the one of the fixture. With Called, updates still report the connection,
    // but bytes and the end wait for Deliver.
    TcpClient client(late, 1000, TcpChannel::Delivery::Called);
    client.Connect("127.0.0.1", acceptor.GetPort());
    PollUntil([&] { return client.IsConnected(); });
    peer.Attach(acceptor.Accept());
    Send(peer, "news");
    peer.Close();
    for (int i = 0; i < 20; ++i) NetworkSystem::Instance().Update(0.001f);
    EXPECT_EQ(late.events + late.text, "up ");
    client.Deliver();
    EXPECT_EQ(late.events + late.text, "up closed news");
}

TEST(NetworkSystemTest, UpdatersRunUntilTheyAreRemoved) {
    struct Counter : NetworkSystem::IUpdater {
        // Atomic because the updaters run on another thread while the test reads the counts.
        std::atomic<int> calls = 0;
        int last = 3;
        void Update() override {
            // An updater may remove itself during its own call, and no further call may follow.
            if (++calls == last) NetworkSystem::Instance().RemoveUpdater(*this);
        }
    } once, always;
    // Counting up from 0 does not meet -1, so this one runs until the test removes it.
    always.last = -1;
    NetworkSystem& network = NetworkSystem::Instance();
    network.SetPeriod(5);
    network.AddUpdater(once);
    // Adding it twice must count as one entry, otherwise the calls could go beyond 3.
    network.AddUpdater(once);
    network.AddUpdater(always);
    while (always.calls < 10) std::this_thread::yield();
    // Both counters are local, so none may remain registered when the test ends.
    network.RemoveUpdater(always);
    network.SetPeriod(4);
    EXPECT_EQ(once.calls, 3);
}

}
