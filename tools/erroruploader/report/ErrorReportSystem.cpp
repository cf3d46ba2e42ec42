/*
 * Takes a crash report through its stages. The constructor reads the files into memory, and Report
 * makes a query from them, asks the server, shows its message and uploads the files if the reply
 * requests them. Both requests go through Attempt, which repeats them and tells the listener each
 * state. The listener can stop the work between attempts and, through the client, during a
 * request.
 */
#include "tools/erroruploader/report/ErrorReportSystem.h"

#include "base/CrashDump.h"
#include "base/fileio/FileIO.h"
#include "runtime/locale/Locale.h"

namespace Kesk::ErrorUploader {

using namespace ErrorReportLib::Info;

// A file that can't be read keeps its name but has no bytes. What that means is decided later: an
// empty text for the symbol, a failed upload for the files to send.
static ReportFile Read(const std::wstring& name) {
    try {
        if (FileIO::Exists(name)) return {name, FileIO::ReadWholeFile(name)};
    } catch (const FileIO::FileException&) {} // logged already
    return {name, {}};
}

// The text ends at the first zero byte.
static std::wstring GetText(const ReportFile& file) { return StringUtil::ToWide(file.bytes.value_or("").c_str()); }

// Of the lines up to the first empty one.
static uint32_t HashCallStack(const std::wstring& text) {
    constexpr size_t LongestLine = 2047;
    std::wstring joined;
    // The lines "a", "b", "", "c" give the hash of "a - b". A line longer than LongestLine is cut
    // and is the last one used.
    for (const std::wstring& line : StringUtil::Split(text, L'\n')) {
        if (line.empty()) break;
        joined += (joined.empty() ? L"" : L" - ") + line.substr(0, LongestLine);
        if (line.size() > LongestLine) break;
    }
    return StringUtil::Hash(joined);
}

ErrorReportSystem::ErrorReportSystem(ErrorReportInfo report, IEventListener& listener)
    : info(std::move(report)), listener(listener), symbol(Read(info.SymbolFile)),
      callStack(Read(info.CallStackFile)), files{Read(info.DumpFile)} {
    // These go behind the dump, which MakeQuery expects at index 0.
    for (const std::wstring& name : info.Files) files.push_back(Read(name));
}

std::string ErrorReportSystem::MakeQuery() const {
    const std::string dump = files[0].bytes.value_or("");
    auto fault = CrashDump::ReadDump(std::as_bytes(std::span(dump)));
    if (!fault) {
        listener.ErrorComment(Locale::LocalizeText(L"$Tool.ErrorReporter.Message.WrongDumpFile$"));
        throw Fail(L"dump read faild");
    }
    // The hash takes the place of the dump's own address whenever the call stack file could be
    // read, even if it is empty.
    if (callStack.bytes) fault->address = HashCallStack(GetText(callStack));
    return Query::MakeReportQuery(
        Locator(symbol.name).GetFilenameNoExtension(), GetText(symbol), fault->code, fault->address);
}

bool ErrorReportSystem::Report() {
    const std::string query = MakeQuery();
    ReportHttpClient client(info.Url, info.Port, [&] { return listener.GoesOn(); });
    ReportHttpClient::Reply reply;
    // Both lambdas store into the same reply. It holds a value once ask has succeeded, so the
    // lines after the first Attempt may dereference it.
    auto ask = [&] {
        reply = client.SendRequest(StringUtil::ToNarrow(info.ErrorReportPage) + query);
        return reply.has_value();
    };
    auto upload = [&] {
        reply = client.PostZipFile(StringUtil::ToNarrow(info.ErrorFileUploadPage) + query, files,
            info.ZipFile.empty() ? L"error.zip" : info.ZipFile);
        return reply && Query::IsFileUploadSuccess(*reply);
    };

    if (!Attempt(ReportTrying, ReportCancel, ask)) return false;
    // The server answered, but without fields. That counts as a successful attempt above, so it
    // isn't asked again.
    if (reply->empty()) {
        End(Failed);
        listener.ErrorComment(Locale::LocalizeText(L"$Tool.ErrorReporter.Message.RequestFailed$"));
        return false;
    }
    listener.ErrorComment(Query::GetReplyMessage(*reply));
    // With no files requested, the upload is skipped and the report is complete. If the upload
    // gives up, the listener hears UploadCancel first and then Failed.
    return End(!Query::IsFileRequested(*reply) || Attempt(UploadingFile, UploadCancel, upload) ? Complete : Failed);
}

bool ErrorReportSystem::Attempt(State trying, State givenUp, const std::function<bool()>& request) {
    for (int attempt = 0; attempt < 5 && listener.GoesOn(); ++attempt) {
        listener.ErrorReportState(trying);
        bool done = request();
        // From ReportTrying, 1, failure gives 2 and success 3; from UploadingFile, 4, they are 5
        // and 6. Reordering the enum would break this.
        listener.ErrorReportState(State(trying + (done ? 2 : 1)));
        if (done) return true;
    }
    // Reached after five failures or when the listener stops. The result is false, as neither
    // cancel state is Complete.
    return End(givenUp);
}

bool ErrorReportSystem::End(State state) {
    listener.ErrorReportState(state);
    return state == Complete;
}

}
