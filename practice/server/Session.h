#pragma once

#include "net/protocol/Bindings.h"
#include "net/protocol/ServerClient.h"

namespace Kesk::Vorxen::Practice {

class PracticeServer;

// The server's end of a client's connection. The server drops it once it is closed.
class Session : public Net::ServerClient {
public:
    void Close() { channel.Close(); }

protected:
    Session(PracticeServer& server, int socket) : ServerClient(1 << 20), server(server) { channel.Attach(socket); }

    void Connected(bool) override {}
    void Closed() override {}
    int Received(std::span<std::byte> data) override;
    void SendFrame(std::span<std::byte> frame) override;

    PracticeServer& server;
    Kesk::Net::Bindings bindings{parser};
};

}
