#pragma once

#include "base/net/TcpAcceptor.h"
#include "base/net/TcpClient.h"

#include <deque>
#include <functional>
#include <memory>

namespace Kesk::Tests {

// A line that takes its time, between one client and a server on this machine. It counts in frames, so it is exact.
class SlowLine {
public:
    explicit SlowLine(uint16_t server) : server(server) {}

    uint16_t GetPort() const { return acceptor.GetPort(); }

    // Hands on what is due in this frame. Nothing overtakes what was sent before.
    void Step();

    std::function<int()> delay = [] { return 0; }; // each way, in frames
    bool standsStill = false;

private:
    struct End : Kesk::Net::ISocketListener {
        explicit End(SlowLine& line) : line(line) {}
        void Connected(bool) override {}
        int Received(std::span<std::byte> data) override;
        void Closed() override { other->channel.Close(); }

        SlowLine& line;
        End* other = nullptr;
        Kesk::Net::TcpClient channel{*this, 1 << 20};
        std::deque<std::pair<int, std::vector<std::byte>>> sent; // with the frame in which it arrives
    };

    const uint16_t server;
    Kesk::Net::TcpAcceptor acceptor;
    std::unique_ptr<End> ends[2]; // the client's and the server's
    int frame = 0;
};

}
