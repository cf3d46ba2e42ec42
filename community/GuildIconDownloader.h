#pragma once

#include "base/Signal.h"
#include "base/net/ConnectionPool.h"

#include <deque>

namespace Kesk::Vorxen::Community {

// Where a guild's mark lies once it has come, from the working directory.
std::wstring GuildMarkPath(int guildId);

// Fetches the marks of guilds, one at a time.
class GuildIconDownloader : Kesk::Net::HttpListener {
public:
    void DownloadGuildMark(int guildId);

    std::wstring baseUrl;
    int serverCode = 0;
    Signal<int> downloaded; // the guild's id

private:
    void StartDownload();
    void HttpCompleted(Kesk::Net::Http::Response& response) override;

    Kesk::Net::Http::ConnectionPool pool;
    std::deque<int> queue; // the first one is on its way
};

}
