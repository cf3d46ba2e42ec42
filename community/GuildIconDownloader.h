#pragma once

#include "base/Signal.h"
#include "base/net/ConnectionPool.h"

#include <chrono>
#include <deque>
#include <optional>

namespace Kesk::Vorxen::Community {

// Where a guild's mark lies once it has come, from the working directory.
std::wstring GuildMarkPath(int guildId);

// Fetches the marks of guilds, one at a time. A new request gives up one whose server has been silent too long.
class GuildIconDownloader : Kesk::Net::HttpListener {
public:
    void DownloadGuildMark(int guildId);

    std::wstring baseUrl;
    int serverCode = 0;
    std::chrono::seconds patience{15};
    Signal<int> downloaded; // the guild's id

private:
    void StartDownload();
    void HttpCompleted(Kesk::Net::Http::Response& response) override;

    std::optional<Kesk::Net::Http::ConnectionPool> pool;
    std::deque<int> queue; // the first one is on its way
    std::chrono::steady_clock::time_point started;
};

}
