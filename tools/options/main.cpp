/*
 * Starts the option tool: log, settings, look and graphics configuration come first, then the main
 * dialog, unless another instance is running. The work happens inside Guard, whose result becomes
 * the exit code, 0 for true and 1 for false.
 */
#include "base/Process.h"
#include "graphics/Adapter.h"
#include "tools/options/values/Messages.h"
#include "tools/options/windows/MainDialog.h"

#include <SDL_hints.h>

using namespace Kesk;

int main(int count, char** arguments) {
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // it only lists the screens, and hears no signal
    Options::showBox = Options::ShowBox;
    return !Options::Guard([&] {
        Debugging::LoggerInstance().Open(L"OptionLog.html");
        std::string line = arguments[0];
        for (int i = 1; i < count; ++i) line += std::string(" ") + arguments[i];
        Log(Level::Info, L"[%s]", StringUtil::FromUtf8(line));
        Dialogs::LoadConfiguration();
        Dialogs::ChooseLook(Options::FontData().GetFace());
        try {
            Graphics::Config2::Instance();
        } catch (const Graphics::IncorrectDirectXVersionException&) {
            throw Exception(L"$Exception.IncorrectDirectXVersion$");
        }
        // Lives until Run returns, so a second start is noticed as long as the dialog is open.
        SingleInstance instance("MirvoOption");
        if (!instance.IsFirst()) throw Fail(L"$Options.AlreadyExcutedMessage$");
        Options::MainDialog().Run();
    });
}
