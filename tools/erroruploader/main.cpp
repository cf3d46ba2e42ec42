#include "tools/erroruploader/CKeskErrorUploaderDlg.h"
#include "tools/erroruploader/report/Query.h"

using namespace Kesk;

// Started by a crashing client, with the report's settings as one argument.
int main(int count, char** arguments) {
    Dialogs::LoadConfiguration();
    try {
        Debugging::LoggerInstance().Open(L"ErrorReportLog.html");
    } catch (const Exception&) {} // the report matters more
    Log(Level::Data, L"Start Error Reporter");
    if (count < 2) return Log(Level::Data, L"Command Line is Null"), 1;
    Log(Level::Info, L"Start Command Line Parse");
    auto info = ErrorReportLib::Info::GetErrorReportInfo(StringUtil::ToWide(arguments[1]));
    if (!info) return Log(Level::Data, L"wrong command line"), 1;
    Log(Level::Info, L"End Command Line Parse");
    ErrorUploader::CKeskErrorUploaderDlg dialog(*info);
    Dialogs::RunModal(dialog);
}
