/*
 * Fetches guild marks one after another and writes each to its own file. DownloadGuildMark queues
 * an id, StartDownload asks for the one at the front, and HttpCompleted takes it off and starts
 * the next before it saves the answer. An answer is booked on whatever guild stands at the front,
 * so the front must stay the guild of the running request.
 */
#include "community/GuildIconDownloader.h"

#include "base/fileio/FileIO.h"
#include "base/fileio/UserFile.h"

namespace Kesk::Vorxen::Community {

using Kesk::Net::Http::Response, StringUtil::ToWide;

// A body must be smaller than this: 40959 bytes are saved, 40960 are not.
constexpr size_t MarkSizeLimit = 40960;
constexpr auto MarkFolder = L"GuildMark";

std::wstring GuildMarkPath(int guildId) { return Format(L"%s/%d.jpg", MarkFolder, guildId); }

void GuildIconDownloader::DownloadGuildMark(int guildId) {
    if (!queue.empty() && std::chrono::steady_clock::now() - started > patience) {
        Log(Level::Data, L"[GuildIconDownloader::DownloadGuildMark] No answer. [%d]", queue.front());
        queue.pop_front();
        // A late answer would be booked on the queue's new front, so the pool goes along with the
        // request given up.
        pool.reset();
        if (!queue.empty()) StartDownload();
    }
    if (std::ranges::count(queue, guildId)) return;
    queue.push_back(guildId);
    // A size of one means that nothing was running. If the timeout above has started the next job,
    // the queue holds at least two here and no second request begins.
    if (queue.size() == 1) StartDownload();
    else Log(Level::Trace, L"[GuildIconDownloader::DownloadGuildMark] Queuing jobs. [%d]", guildId);
}

void GuildIconDownloader::StartDownload() {
    started = std::chrono::steady_clock::now();
    if (!pool) pool.emplace();
    pool->Request(
        StringUtil::ToNarrow(Format(L"%s?servercode=%d&guildid=%d", baseUrl, serverCode, queue.front())), *this);
}

static bool Validate(const Response& response) {
    constexpr int Ok = 200, NoMark = 404; // which is no fault: most guilds have none
    size_t blank = response.status.find(' ');
    // "HTTP/1.1 404 Not Found" gives 404. A status without a blank gives 0 and fails.
    int code = blank == std::string::npos ? 0 : StringUtil::ToInt(response.status.substr(blank));
    if (code == Ok) return true;
    Log(code == NoMark ? Level::Info : Level::Data, L"[GuildIconDownloader::CheckError] Http response : %s\n%s\n%s",
        ToWide(response.url), ToWide(response.status), ToWide(response.body));
    return false;
}

static bool Save(int guildId, const std::string& picture) try {
    FileIO::CreateDirectories(MarkFolder);
    FileIO::SaveUserFile(GuildMarkPath(guildId), picture);
    return true;
} catch (const FileIO::FileException& error) {
    Log(Level::Data, L"[GuildIconDownloader::HttpCompleted] FileIO Error. [%s]", error.What());
    return false;
}

void GuildIconDownloader::HttpCompleted(Response& response) {
    int guildId = queue.front();
    queue.pop_front();
    if (!queue.empty()) {
        Log(Level::Trace, L"[GuildIconDownloader::HttpCompleted] Processing queued jobs. [%d]", queue.front());
        Log(Level::Trace, L"[GuildIconDownloader::HttpCompleted] Jobs left [%d]", queue.size() - 1);
        StartDownload();
    }
    // The signal comes last, so its listeners can already open the file.
    if (Validate(response) && response.body.size() < MarkSizeLimit && Save(guildId, response.body)) downloaded(guildId);
}

}
