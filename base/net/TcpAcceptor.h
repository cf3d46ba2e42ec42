#pragma once

#include <cstdint>

namespace Kesk::Net {

// Listens on the loopback interface.
class TcpAcceptor {
public:
    // Port 0 takes a free one.
    explicit TcpAcceptor(uint16_t port = 0);
    ~TcpAcceptor();
    TcpAcceptor(const TcpAcceptor&) = delete;

    uint16_t GetPort() const;

    // The next connection that waits, for TcpChannel::Attach, or -1.
    int Accept();

private:
    int socket;
};

}
