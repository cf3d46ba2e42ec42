/*
 * Clears away old data files, then either starts the launcher or runs the game inside RunGuarded.
 */
#include "Framework/Application.h"
#include "base/Log.h"
#include "client/module/DeleteFileManager.h"
#include "client/module/FatalErrors.h"
#include "client/module/MirvoModule.h"

using namespace Kesk;
using namespace Kesk::Vorxen;

// Started by the launcher as "MirvoClient2 RUNGAME <passport>"; anything else starts the launcher.
int main(int count, char** arguments) {
    Mirvo::DeleteFileManager::Run();
    if (count < 2 || std::string_view(arguments[1]) != "RUNGAME") {
        StartProgram(L"Mirvo.exe");
        return 0;
    }
    std::wstring passport = count > 2 ? StringUtil::FromUtf8(arguments[2]) : L"";
    Mirvo::RunGuarded([&] {
        // The application is built inside the guard, so that errors during its construction are
        // handled as well.
        Framework::Application application(std::make_unique<Mirvo::MirvoModule>(passport));
        // Only the arrival is logged, not the passport itself.
        if (!passport.empty()) Log(Level::Trace, L"the publisher's passport has arrived");
        application.MainLoop();
    });
}
