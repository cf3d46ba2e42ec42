/*
 * Opens a non-blocking listening socket and hands out waiting connections, whose descriptors then
 * belong to the caller.
 */
#include "base/net/TcpAcceptor.h"

#include "base/Exception.h"

#include <arpa/inet.h>
#include <unistd.h>

namespace Kesk::Net {

TcpAcceptor::TcpAcceptor(uint16_t port) : socket(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in own{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    if (bind(socket, reinterpret_cast<sockaddr*>(&own), sizeof own) || listen(socket, SOMAXCONN)) {
        // The destructor doesn't run after a throwing constructor.
        close(socket);
        throw Fail(L"can't listen on port %d", port);
    }
}

TcpAcceptor::~TcpAcceptor() { close(socket); }

// Asks the system, since port 0 is replaced at bind.
uint16_t TcpAcceptor::GetPort() const {
    sockaddr_in own{};
    socklen_t size = sizeof own;
    getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size);
    return ntohs(own.sin_port);
}

// Linux doesn't pass these flags on from the listening socket.
int TcpAcceptor::Accept() { return accept4(socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC); }

}
