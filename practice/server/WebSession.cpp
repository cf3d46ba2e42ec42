/*
 * Answers one HTTP request for each connection and then closes it. Received waits for the whole
 * request, chooses the body by the beginning of its first line, and sends it with status 200; what
 * fits no branch gets 404 with an empty body. The contents come from the server's reports, lobby,
 * characters and resources.
 */
#include "practice/server/WebSession.h"

#include "base/net/ConnectionPool.h"
#include "practice/server/PracticeServer.h"
#include "practice/server/PvpRecord.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Practice {

// Guilds have a mark from level 2 on.
static bool HasMark(PracticeServer& server, std::string_view request) {
    return std::ranges::any_of(server.characters.GetGuilds(), [&](const Guild& guild) {
        // The space behind the number ends it, so that guild 1 isn't found in "&guildid=12 ". The
        // number therefore has to be the last thing in the address.
        return guild.Info.GuildLevel >= 2 && request.find(Format("&guildid=%d ", guild.Info.GuildId)) != request.npos;
    });
}

int WebSession::Received(std::span<std::byte> data) {
    constexpr int ServerCode = 1; // as data/ConnectInfo.xml lists this server
    constexpr int Busiest = 12;

    std::string_view request(reinterpret_cast<const char*>(data.data()), data.size());
    // 0 says that nothing was taken yet, so the data is looked at again when more has come.
    if (!Kesk::Net::Http::IsWhole(request)) return 0;
    std::string status = "404 Not Found", body;
    if (request.starts_with("GET /report?") || request.starts_with("POST /upload?")) {
        status = "200 OK";
        body = request.starts_with("GET") ? server.reports.Report(request) : server.reports.Upload(request);
    } else if (request.starts_with("GET /population ")) {
        status = "200 OK";
        int players = int(server.lobby.GetSessions().size());
        // The number stops at Busiest: 30 players are told as 12.
        body = StringUtil::ToUtf8(Format(L"Practice\v%d\v%d\b\n", ServerCode, std::min(players, Busiest)));
    } else if (request.starts_with("GET /pvp?CharacterName=")) {
        status = "200 OK";
        body = GetPvpRecord(server.characters, request);
    } else if (request.starts_with("GET /guildmark?") && HasMark(server, request)) {
        status = "200 OK";
        body = Resource::ResourceInstance().Read(L"Practice/GuildMark.jpg");
    } else if (request.starts_with("GET /guild.asp?")) {
        status = "200 OK";
        body =
            "<!DOCTYPE html><title>Guild mark</title><p>In practice all guilds from level 2 on have the same mark.\n";
    }
    std::string answer =
        "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    channel.Send(std::as_bytes(std::span(answer)));
    channel.Close();
    // Everything counts as taken, even what follows the request, as the connection is closed.
    return int(data.size());
}

}
