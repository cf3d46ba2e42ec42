#pragma once

#include "base/net/TcpChannel.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Kesk::Net {

// A connection that is opened from this side.
class TcpClient : public TcpChannel {
public:
    using TcpChannel::TcpChannel;

    // Closes what is open. The outcome, good or bad, arrives as Connected.
    void Connect(const std::string& host, int port);

    void Close() override;
    void Poll() override;

private:
    struct Lookup;

    std::shared_ptr<Lookup> lookup;
    uint16_t port = 0;
};

}
