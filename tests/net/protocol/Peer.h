/*
 * Acts as the server's end of a connection in the client tests: it listens on a port, takes one
 * client at a time and passes its messages to the bindings.
 */
#pragma once

#include "base/net/TcpAcceptor.h"
#include "net/protocol/Bindings.h"
#include "net/protocol/ServerClient.h"
#include "net/protocol/StreamCipher.h"
#include "tests/support/Network.h"

namespace Kesk::Vorxen::Net {

class Peer : public ServerClient {
public:
    Peer() : ServerClient(10'000'000) {}

    uint16_t GetPort() const { return acceptor.GetPort(); }

    void Accept() {
        Tests::PollUntil([&] {
            int socket = acceptor.Accept();
            if (socket != -1) channel.Attach(socket);
            return socket != -1;
        });
    }

    void Close() {
        channel.Close();
        deciphered = 0;
    }

    Kesk::Net::Bindings bindings{parser};
    std::unique_ptr<Kesk::Net::StreamCipher> cipher;

private:
    void Connected(bool) override {}
    void Closed() override {}
    int Received(std::span<std::byte> data) override {
        /* Bytes of an unfinished frame are handed in again with the next data, but the cipher may
           run over each byte once only. If 30 bytes come and 22 are taken, the next call skips the
           first 8. */
        if (cipher) cipher->Transform(data.subspan(deciphered));
        int taken = ServerClient::Received(data);
        deciphered = data.size() - taken;
        return taken;
    }

    Kesk::Net::TcpAcceptor acceptor;
    size_t deciphered = 0;
};

}
