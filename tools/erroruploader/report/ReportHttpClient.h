#pragma once

#include "tools/erroruploader/report/Query.h"

#include <functional>

namespace Kesk::ErrorUploader {

struct ReportFile {
    std::wstring name;
    std::optional<std::string> bytes; // nothing when it can't be read
};

// Asks the report server. Nothing comes back when it can't be reached or stays silent; any page counts as a reply.
class ReportHttpClient {
public:
    using Reply = std::optional<ErrorReportLib::Info::Query::Reply>;

    // `goesOn` is asked again and again while a request waits.
    ReportHttpClient(const std::wstring& server, uint32_t port, std::function<bool()> goesOn);

    Reply SendRequest(const std::string& object) { return Exchange(object, nullptr); }

    // The archive stays on the disk. A file that is missing fails the request before anything is sent.
    Reply PostZipFile(const std::string& object, const std::vector<ReportFile>& files, const std::wstring& archive);

private:
    Reply Exchange(const std::string& object, const std::string* form);

    const std::string site;
    const std::function<bool()> goesOn;
};

}
