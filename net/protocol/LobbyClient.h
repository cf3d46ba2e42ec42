#pragma once

#include "net/protocol/Bindings.h"
#include "net/protocol/ServerClient.h"
#include "net/protocol/lobby/Connection.h"

namespace Kesk::Vorxen::Net {

// The connection to the lobby server. It logs in by itself.
class LobbyClient : public ServerClient {
public:
    class IEventListener {
    public:
        virtual void SocketConnected(bool ok) = 0;
        virtual void SocketDisconnected() = 0;

        // The same message must go back.
        virtual void AliveReceived(const Protocol::Lobby::FromServer::Alive& alive) = 0;

    protected:
        ~IEventListener() = default;
    };

    LobbyClient();

    void SetListener(IEventListener* newListener) { listener = newListener; }

    // Sent with the protocol version.
    void SetChecksums(std::vector<std::string> texts) { checksums = std::move(texts); }

    // The publisher's log-in needs no password.
    void Connect(const std::string& address, int port, const std::wstring& accountId, const std::string& password,
        bool isGarnoLogin);

    // The listener isn't called.
    void Close();

private:
    void Connected(bool ok) override;
    void Closed() override;

    IEventListener* listener = nullptr;
    std::vector<std::string> checksums;
    Protocol::Lobby::ToServer::Auth account;
    Kesk::Net::Bindings bindings{parser};
};

}
