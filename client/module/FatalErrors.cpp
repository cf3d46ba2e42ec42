#include "client/module/FatalErrors.h"

#include "Framework/Application.h"
#include "base/CrashDump.h"
#include "client/module/MirvoModule.h"
#include "graphics/Adapter.h"
#include "platform/window/MessageBox.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Mirvo {

static std::wstring Translate(const wchar_t* text) { return Locale::LocaleInstance().Translate(text); }

static void Tell(const wchar_t* name, const Exception& error, const std::wstring& text) {
    Log(Level::Info, L"## Exception ## %s # %s ##", name, error.What());
    Platform::ShowMessageBox(text, Translate(L"$Exception.ErrorText$"));
}

void RunGuarded(const std::function<void()>& game) {
    CrashDump::SetExceptionFilter(CrashDump::Filter::DumpAndStack);
    try {
        game();
    } catch (const Framework::MutexDuplicatedException& error) {
        Tell(L"MutexDuplicated", error, Translate(L"$Exception.MutexDuplicated$"));
    } catch (const Graphics::IncorrectDirectXVersionException& error) {
        Tell(L"Graphics::IncorrectDirectXVersionException", error, Translate(L"$Exception.IncorrectDirectXVersion$"));
    } catch (const Graphics::IncorrectDriverVersionException& error) {
        Tell(L"Graphics::IncorrectDriverVersionException", error, Translate(L"$Exception.IncorrectDriverVersion$"));
    } catch (const Graphics::UnsupportedScreenModeException& error) {
        Tell(L"Graphics::UnsupportedScreenModeException", error, Translate(L"$Exception.UnsupportedScreen$"));
    } catch (const GameScreenResolutionException& error) {
        Tell(L"GameScreenResolutionException", error, error.What());
        StartProgram(L"MirvoOption.exe");
    } catch (const GarnoManagerLoginFailedException& error) {
        Tell(L"GarnoManagerLoginFailedException", error, error.What());
    }
}

}
