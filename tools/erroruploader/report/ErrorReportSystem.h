#pragma once

#include "base/ErrorReportInfo.h"

#include <functional>

namespace Kesk::ErrorUploader {

// Tells the report server which crash happened, and uploads its files when the server doesn't know it yet.
class ErrorReportSystem {
public:
    enum State {
        ReportTrying = 1,
        ReportFailed,
        ReportSuccess,
        UploadingFile,
        UploadFailed,
        UploadSuccess,
        ReportCancel,
        UploadCancel,
        Complete,
        Failed,
    };

    class IEventListener {
    public:
        virtual void ErrorReportState(State state) = 0;
        virtual void ErrorComment(const std::wstring& text) = 0;

        // Asked again and again while the report waits for the server.
        virtual bool GoesOn() = 0;

    protected:
        ~IEventListener() = default;
    };

    // Throws when the dump can't be read.
    ErrorReportSystem(const std::wstring& symbolFile, const std::wstring& dumpFile, const std::wstring& callStackFile,
        IEventListener& listener);

    bool Report(const ErrorReportLib::Info::ErrorReportInfo& info, const std::vector<std::wstring>& files);

private:
    // Five attempts, with a pause between them. The state of a failed one and that of success follow `trying`.
    bool Attempt(State trying, State givenUp, const std::function<bool()>& request);
    bool Rest(int attempt);
    bool End(State state);

    IEventListener& listener;
    std::string query;
};

}
