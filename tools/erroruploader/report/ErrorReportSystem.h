#pragma once

#include "tools/erroruploader/report/ReportHttpClient.h"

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

    // Reads the crash's files at once: the next start of the game empties them.
    ErrorReportSystem(ErrorReportLib::Info::ErrorReportInfo info, IEventListener& listener);

    // Throws when the dump can't be read.
    bool Report();

private:
    // Five attempts. The state of a failed one and that of success follow `trying`.
    bool Attempt(State trying, State givenUp, const std::function<bool()>& request);
    bool End(State state);

    std::string MakeQuery() const;

    const ErrorReportLib::Info::ErrorReportInfo info;
    IEventListener& listener;
    const ReportFile symbol, callStack;
    std::vector<ReportFile> files; // the dump, then what else is sent
};

}
