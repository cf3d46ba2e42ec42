/*
 * Sends requests to the report server with libcurl and packs the files to upload with libzip. A
 * plain request and an upload both end in Exchange, which runs one transfer in small steps so that
 * goesOn is asked between them. An upload first writes the archive to disk, then reads it back
 * into a form held in memory. A failure at any of these steps gives no reply, which the caller may
 * answer with another attempt.
 */
#include "tools/erroruploader/report/ReportHttpClient.h"

#include "base/fileio/FileIO.h"
#include "runtime/config/Config.h"

#include <curl/curl.h>
#include <zip.h>

namespace Kesk::ErrorUploader {

// The header names it as it is; in the body two more dashes precede it, and two follow the last
// one.
static const std::string Boundary = "---------------------------7d13a23b368";
// 1048576 bytes. A longer answer fails the transfer.
constexpr size_t LongestReply = 1 << 20;

template <auto Free, class T> static auto Own(T* handle) { return std::unique_ptr<T, decltype(Free)>(handle, Free); }

ReportHttpClient::ReportHttpClient(const std::wstring& server, uint32_t port, std::function<bool()> goesOn)
    : site(StringUtil::ToUtf8(Format(L"http://%s:%d", server, port))), goesOn(std::move(goesOn)) {}

static bool Pack(const std::vector<ReportFile>& files, const std::wstring& name) {
    FileIO::SetFileAttributes(name, FileIO::Normal); // an older one may be read-only
    zip_t* archive = zip_open(FileIO::ResolvePath(name).c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    if (!archive) return false;
    // Goes backwards, so the first file of the list is added last, and stops at the first one
    // without bytes.
    bool packed = std::all_of(files.rbegin(), files.rend(), [&](const ReportFile& file) {
        if (!file.bytes) return false;
        // The 0 leaves the bytes with the caller. libzip doesn't copy them and reads them in
        // zip_close, so the files must live until then.
        zip_source_t* source = zip_source_buffer(archive, file.bytes->data(), file.bytes->size(), 0);
        if (source && zip_file_add(archive, StringUtil::ToUtf8(file.name).c_str(), source, ZIP_FL_OVERWRITE) >= 0)
            return true;
        // A successful zip_file_add takes over the source, so it is freed only when adding failed.
        zip_source_free(source);
        return false;
    });
    if (packed && zip_close(archive) == 0) return true;
    Log(Level::Fallback, L"%s can't be packed: %s", name, StringUtil::FromUtf8(zip_strerror(archive)));
    // A failed zip_close leaves the archive open, so it has to be released here in either case.
    zip_discard(archive);
    return false;
}

ReportHttpClient::Reply ReportHttpClient::PostZipFile(
    const std::string& object, const std::vector<ReportFile>& files, const std::wstring& archive) {
    if (!Pack(files, archive)) return {};
    const std::string part = "\r\n--" + Boundary + "\r\nContent-Disposition: form-data; name=";
    std::string form = part + "\"var1\"\r\n\r\n" + part + "\"File1\"; filename=\"" + StringUtil::ToNarrow(archive) +
                       "\"; \r\nContent-Type: application/octet-stream\r\n\r\n";
    try {
        form += FileIO::ReadWholeFile(archive) + "\r\n--" + Boundary + "--\r\n";
    } catch (const FileIO::FileException&) { return {}; }
    return Exchange(object, &form);
}

ReportHttpClient::Reply ReportHttpClient::Exchange(const std::string& object, const std::string* form) {
    // An empty Expect header keeps libcurl from waiting for the server's consent before it sends a
    // large form. The list is declared before the request, so it is freed after it.
    auto headers = Own<curl_slist_free_all>(curl_slist_append(nullptr, "Expect:"));
    auto transfers = Own<curl_multi_cleanup>(curl_multi_init());
    auto request = Own<curl_easy_cleanup>(curl_easy_init());
    auto set = [&](CURLoption option, auto value) { curl_easy_setopt(request.get(), option, value); };
    std::string body;
    set(CURLOPT_URL, (site + (object.starts_with('/') ? "" : "/") + object).c_str());
    set(CURLOPT_USERAGENT, "ErrorReporter");
    set(CURLOPT_WRITEDATA, &body);
    set(
        CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t count, void* text) {
            // Returning less than count makes libcurl abort the transfer.
            return static_cast<std::string*>(text)->append(data, count).size() <= LongestReply ? count : 0;
        });
    if (form) {
        // Appending leaves the head of the list as it was, so headers still owns all of it.
        curl_slist_append(headers.get(), ("Content-Type: multipart/form-data;boundary=" + Boundary).c_str());
        set(CURLOPT_HTTPHEADER, headers.get());
        set(CURLOPT_POSTFIELDS, form->data());
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(form->size()));
    }

    using Clock = std::chrono::steady_clock;
    const std::chrono::duration<float> patience(Setting(L"report", L"timeout", 10.0f));
    curl_multi_add_handle(transfers.get(), request.get());
    Clock::time_point lastSign = Clock::now();
    int running = 1;
    // Patience counts from the last progress, not from the start: with 10 seconds and a byte moved
    // at second 9, the wait lasts until second 19.
    for (curl_off_t moved = 0; Clock::now() - lastSign < patience && goesOn();) {
        if (curl_multi_perform(transfers.get(), &running) != CURLM_OK || !running) break;
        curl_off_t sent = 0;
        curl_easy_getinfo(request.get(), CURLINFO_SIZE_UPLOAD_T, &sent);
        if (sent + std::ssize(body) > moved) moved = sent + std::ssize(body), lastSign = Clock::now();
        // Sleeps 20 milliseconds at most, so that goesOn is asked often even when nothing moves.
        curl_multi_poll(transfers.get(), nullptr, 0, 20, nullptr);
    }
    // Null when the loop ended by timeout or by goesOn, as the transfer hasn't finished then. It
    // must be read before the handle is removed, because the message doesn't survive that.
    const CURLMsg* end = curl_multi_info_read(transfers.get(), &running);
    bool answered = end && end->data.result == CURLE_OK;
    curl_multi_remove_handle(transfers.get(), request.get());
    return answered ? Reply(ErrorReportLib::Info::Query::ReadReplyFields(body)) : std::nullopt;
}

}
