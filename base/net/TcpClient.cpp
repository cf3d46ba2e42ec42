#include "base/net/TcpClient.h"

#include "base/net/NetworkSystem.h"

#include <arpa/inet.h>
#include <atomic>
#include <thread>
#include <utility>

namespace Kesk::Net {

// The answer to a host name, shared with the thread that asks for it.
struct TcpClient::Lookup {
    std::atomic<bool> done = false;
    uint32_t address = INADDR_NONE;
};

void TcpClient::Connect(const std::string& host, int port) {
    Close();
    this->port = uint16_t(port);
    lookup = std::make_shared<Lookup>();
    const bool isPort = port == this->port; // other numbers fail like a port where nobody listens
    if (isPort) lookup->address = inet_addr(host.c_str());
    lookup->done = !isPort || lookup->address != INADDR_NONE;
    if (lookup->done) return;
    // Nobody waits for this thread: a name server may take longer than the program runs.
    std::thread([host, lookup = lookup] {
        std::vector<std::string> addresses = FindAddresses(host);
        if (!addresses.empty()) lookup->address = inet_addr(addresses.front().c_str());
        lookup->done = true;
    }).detach();
}

void TcpClient::Close() {
    lookup.reset();
    TcpChannel::Close();
}

void TcpClient::Poll() {
    if (IsConnected()) return TcpChannel::Poll();
    if (!lookup || !lookup->done) return;
    bool ok = false;
    if (lookup->address != INADDR_NONE) {
        if (socket == -1) socket = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        sockaddr_in target{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {lookup->address}};
        // Asking again tells how far the attempt has come.
        ok = connect(socket, reinterpret_cast<sockaddr*>(&target), sizeof target) == 0;
        if (!ok && (errno == EINPROGRESS || errno == EALREADY || errno == EINTR)) return;
    }
    ok ? Attach(std::exchange(socket, -1)) : Close();
    listener.Connected(ok);
}

}
