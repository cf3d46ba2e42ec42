#include "practice/server/WebSession.h"

#include "practice/server/PracticeServer.h"

namespace Kesk::Vorxen::Practice {

int WebSession::Received(std::span<std::byte> data) {
    constexpr int ServerCode = 1; // as data/ConnectInfo.xml lists this server
    constexpr int Busiest = 12;

    std::string_view request(reinterpret_cast<const char*>(data.data()), data.size());
    if (request.find("\r\n\r\n") == request.npos) return 0;
    std::string status = "404 Not Found", body;
    if (request.starts_with("GET /population ")) {
        status = "200 OK";
        int players = int(server.lobby.GetSessions().size());
        body = StringUtil::ToUtf8(Format(L"Practice\v%d\v%d\b\n", ServerCode, std::min(players, Busiest)));
    }
    std::string answer =
        "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    channel.Send(std::as_bytes(std::span(answer)));
    channel.Close();
    return int(data.size());
}

}
