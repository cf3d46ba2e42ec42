/*
 * Logs in to the lobby server by answering its messages. A new connection sends Head, an accepted
 * Head sends the stored account, and a refusal at either step sends Terminate. The account
 * therefore has to be stored before the connection is opened, and it is wiped when the connection
 * ends.
 */
#include "net/protocol/LobbyClient.h"

#include "base/cryption/MD5.h"

namespace Kesk::Vorxen::Net {

using namespace Protocol::Lobby;

LobbyClient::LobbyClient() : ServerClient(102400) {
    bindings.On<FromServer::Head>([&](const auto& m) {
        if (m.Result == 0) Send(account);
        else Send(ToServer::Terminate{});
    });
    bindings.On<FromServer::Auth>([&](const auto& m) {
        if (m.Result != 0) Send(ToServer::Terminate{});
    });
    bindings.On<FromServer::Alive>([&](const auto& m) {
        if (listener) listener->AliveReceived(m);
    });
}

void LobbyClient::Connect(const std::string& address, int port, const std::wstring& accountId,
    const std::string& password, bool isGarnoLogin) {
    Log(Level::Info, L"Client Version %d", ProtocolVersion);
    // Kept until the server answers Head. Only the MD5 text of a password is stored, not the
    // password itself.
    account = {accountId, isGarnoLogin ? "" : StringUtil::GetMD5String(password), isGarnoLogin};
    channel.Connect(address, port);
}

void LobbyClient::Close() {
    channel.Close();
    account = {};
}

void LobbyClient::Connected(bool ok) {
    if (listener) listener->SocketConnected(ok);
    if (ok) Send(ToServer::Head{ProtocolVersion, checksums});
}

void LobbyClient::Closed() {
    // Cleared before the listener is called, because a listener that reconnects at once stores a
    // new account, which a later reset would wipe.
    account = {};
    if (listener) listener->SocketDisconnected();
}

}
