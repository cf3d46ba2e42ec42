#pragma once

#include "base/net/TcpChannel.h"

namespace Kesk::Vorxen::Practice {

class PracticeServer;

// Answers one request of a web page: /population tells how full the servers are.
class WebSession : Kesk::Net::ISocketListener {
public:
    WebSession(PracticeServer& server, int socket) : server(server), channel(*this, 1 << 22) { channel.Attach(socket); }

    bool IsConnected() const { return channel.IsConnected(); }

private:
    void Connected(bool) override {}
    void Closed() override {}
    int Received(std::span<std::byte> data) override;

    PracticeServer& server;
    Kesk::Net::TcpChannel channel;
};

}
