/*
 * Moves bytes between one non-blocking socket and its listener. Send queues bytes and tries at
 * once, and each Poll sends the rest, reads what has come and, unless the owner delivers itself,
 * offers it to the listener. Failures while sending only shut the socket down; the polling thread
 * then reads the end and reports it, so Closed comes from one place. The lock covers pending and
 * the socket's end, not received, which belongs to the polling thread.
 */
#include "base/net/TcpChannel.h"

#include "base/Log.h"
#include "base/net/NetworkSystem.h"

#include <algorithm>
#include <cerrno>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <tuple>
#include <unistd.h>
#include <utility>

namespace Kesk::Net {

TcpChannel::TcpChannel(ISocketListener& listener, size_t bufferSize, Delivery delivery)
    : listener(listener), bufferSize(bufferSize), delivery(delivery) {
    NetworkSystem::Instance().channels.push_back(this);
}

TcpChannel::~TcpChannel() {
    TcpChannel::Close();
    std::ranges::replace(NetworkSystem::Instance().channels, this, nullptr);
}

void TcpChannel::Attach(int accepted) {
    Close();
    // A network that is gone is noticed when bytes stay unconfirmed for so long, or when nothing comes back.
    constexpr int PatienceMs = 25'000, IdleSeconds = 10, ProbeSeconds = 5, Probes = 3;
    // A silent peer is given up after 10 s and 3 probes 5 s apart, 25 s in all, which matches the
    // patience for unconfirmed bytes.
    const std::tuple<int, int, int> options[] = {{IPPROTO_TCP, TCP_NODELAY, 1},
        {IPPROTO_TCP, TCP_USER_TIMEOUT, PatienceMs}, {SOL_SOCKET, SO_KEEPALIVE, 1},
        {IPPROTO_TCP, TCP_KEEPIDLE, IdleSeconds}, {IPPROTO_TCP, TCP_KEEPINTVL, ProbeSeconds},
        {IPPROTO_TCP, TCP_KEEPCNT, Probes}};
    for (auto [level, option, value] : options) setsockopt(accepted, level, option, &value, sizeof value);
    std::lock_guard guard(lock);
    socket = accepted;
    connected = true;
}

void TcpChannel::Close() {
    std::lock_guard guard(lock);
    if (socket != -1) close(socket);
    socket = -1;
    // Clearing delivering tells a Deliver further up the stack that its connection is gone.
    connected = ended = delivering = false;
    received.clear();
    pending.clear();
}

void TcpChannel::Send(std::span<const std::byte> data) {
    std::lock_guard guard(lock);
    if (!connected) return;
    pending.insert(pending.end(), data.begin(), data.end());
    Flush();
    if (pending.size() <= bufferSize) return;
    Log(Level::Data, L"buffer overflow (%d/%d)", pending.size(), bufferSize);
    shutdown(socket, SHUT_RDWR);
}

void TcpChannel::Flush() {
    if (pending.empty()) return;
    ssize_t sent = send(socket, pending.data(), pending.size(), MSG_NOSIGNAL);
    if (sent > 0) pending.erase(pending.begin(), pending.begin() + sent);
    // After this, polling reads what has arrived, meets the end and reports it.
    else if (errno != EAGAIN && errno != EINTR) shutdown(socket, SHUT_RDWR);
}

void TcpChannel::Poll() {
    if (!connected) return;
    {
        std::lock_guard guard(lock);
        Flush();
    }
    Receive();
    if (delivery == Delivery::Polled) Deliver();
}

void TcpChannel::Receive() {
    if (ended || received.size() >= bufferSize) return;
    std::byte chunk[65536];
    // Reads no more than there is room for: with 900 of 1000 bytes held, at most 100. The rest
    // waits in the system.
    ssize_t count = recv(socket, chunk, std::min(sizeof chunk, bufferSize - received.size()), 0);
    if (count > 0) received.insert(received.end(), chunk, chunk + count);
    else if (count == 0 || (errno != EAGAIN && errno != EINTR)) {
        Log(Level::Info, L"readbytes = %d, %d", count, count ? errno : 0);
        ended = true;
    }
}

void TcpChannel::Deliver() {
    // The listener may poll from within Received; its bytes must not be offered twice.
    if (delivering) return;
    if (!received.empty()) {
        delivering = true;
        std::vector<std::byte> data = std::exchange(received, {});
        int taken = listener.Received(data);
        // If the flag is already down, the listener closed the channel, and perhaps reopened it.
        // The old bytes must not get into the new connection.
        bool closed = !std::exchange(delivering, false);
        if (closed) return;

        // A full buffer of which nothing is taken can't go on, because Receive reads no more.
        bool overflow = taken == 0 && data.size() >= bufferSize;
        if (overflow) Log(Level::Data, L"buffer overflow (%d/%d)", data.size(), bufferSize);
        if (overflow || taken < 0) ended = true;
        else {
            bool moreHasCome = !received.empty(); // when the listener polled; it comes before the end
            // Untaken bytes go before newer ones: of 10 with 4 taken, 6 stand before what came
            // meanwhile.
            received.insert(received.begin(), data.begin() + taken, data.end());
            if (moreHasCome) return;
        }
    }
    if (!ended) return;
    // Closed comes last and after Close, since the listener may reopen or destroy the channel in
    // it.
    Close();
    listener.Closed();
}

}
