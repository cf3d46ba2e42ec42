/*
 * Keeps the log-in to the PvP server and the character it returns. Once connected, the client
 * sends its key; the answer either fills in the character or closes the connection. The listener
 * hears of success only after that answer, but of a failed connection at once.
 */
#include "net/protocol/PvpClient.h"

#include "net/protocol/pvp/Connection.h"

namespace Kesk::Vorxen::Net {

using namespace Protocol::Pvp;

PvpClient::PvpClient() : ServerClient(102400) {
    bindings.On<FromServer::Alive>([&](const auto&) { Send(ToServer::Alive{}); });
    bindings.On<FromServer::Auth>([&](const auto& m) {
        if (m.Result == 0) {
            // Stored before the listener is told, so that GetUserInfo already works inside its
            // callback.
            userInfo = m.UserInfo;
            if (listener) listener->Connected(true);
        } else {
            // Closed first, so that the listener may call Connect from AuthFailed; Connect refuses
            // while a connection exists.
            Close();
            if (listener) listener->AuthFailed(m.Result);
        }
    });
}

bool PvpClient::Connect(const std::string& address, int port, const std::wstring& key) {
    if (IsConnected()) return false;
    userInfo = {};
    secuKey = key;
    channel.Connect(address, port);
    return true;
}

void PvpClient::Close() {
    userInfo = {};
    channel.Close();
}

void PvpClient::Connected(bool ok) {
    Log(Level::Info, L"==[PvpClient::Connected(%s)] called.==", ok ? L"True" : L"False");
    if (ok) Send(ToServer::Auth{secuKey});
    else if (listener) listener->Connected(false);
}

void PvpClient::Closed() {
    Log(Level::Info, L"==[PvpClient::Closed()] called.==");
    userInfo = {};
    if (listener) listener->Closed();
}

}
