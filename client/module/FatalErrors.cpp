/*
 * Decides what the player sees when an exception gets out of the game. RunGuarded catches the
 * known kinds, and for these Tell logs the error and shows a message. The others reach
 * OnUncaughtException through std::terminate, which shows what it can and then calls the handler
 * saved in report. Translate supplies the texts, with a fallback where none is found.
 */
#include "client/module/FatalErrors.h"

#include "Framework/Application.h"
#include "base/CrashDump.h"
#include "base/fileio/DamagedFile.h"
#include "base/fileio/FileIO.h"
#include "client/module/MirvoModule.h"
#include "graphics/Adapter.h"
#include "platform/window/MessageBox.h"
#include "platform/window/Video.h"
#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Mirvo {

// The texts may be what is missing.
static std::wstring Translate(const wchar_t* text, const wchar_t* otherwise = L"Mirvo can't start.") {
    std::wstring found = Locale::LocaleInstance().Translate(text);
    // Getting the key back unchanged is taken to mean that there is no translation.
    return found == text ? otherwise : found;
}

static void Tell(const wchar_t* name, const Exception& error, const std::wstring& text,
    const std::wstring& caption = Translate(L"$Exception.ErrorText$")) {
    Log(Level::Info, L"## Exception ## %s # %s ##", name, error.What());
    Platform::ShowMessageBox(text, caption, {Translate(L"$Options.ButtonOK$", L"OK")});
}

static void TellOfFile(const Exception& error) {
    Tell(L"DamagedFile", error, Translate(L"$Exception.DamagedFile$") + L"\n\n" + error.What());
}

// For developers.
static void OfferLoggedErrors() {
    const std::wstring file = L"exceptions.txt";
    if (!Setting(L"logging", L"ExceptionAlert", false) || !FileIO::Exists(file)) return;
    size_t size = FileIO::ReadWholeFile(file).size();
    std::wstring question = Format(L"exceptions의 사이즈는 %d 입니다.\n\n열어서 확인해 보시겠습니까?", size);
    // An empty file brings no question, since the condition ends before the box is shown.
    if (size && Platform::ShowMessageBox(question, L"Error", {L"확인", L"취소"}))
        StartProgram(L"/usr/bin/xdg-open", {StringUtil::ToUtf8(file)});
}

// The reporter and the texts come with the game's other files: without it those are missing, too.
static void TellWithoutReporter() {
    std::wstring text = Resource::MissingFilesText;
    try {
        // Throws the current exception again to get at its text. If terminate was called without
        // one, this calls std::terminate once more, which leads to report because
        // OnUncaughtException has put it back.
        throw;
    } catch (const Exception& error) { text += Format(L"\n\n%s", error.What()); } catch (...) {
    }
    Platform::ShowMessageBox(text, L"Mirvo");
}

static std::terminate_handler report;

static void OnUncaughtException() {
    // This goes first, so that a second failure in the lines below ends in report and not here
    // again.
    std::set_terminate(report);
    OfferLoggedErrors();
    if (!CrashDump::HasReporter()) TellWithoutReporter();
    report();
}

void RunGuarded(const std::function<void()>& game) {
    CrashDump::SetExceptionFilter(CrashDump::Filter::DumpAndStack);
    // The handler is swapped after SetExceptionFilter, so report holds whichever one is in place
    // by then.
    report = std::set_terminate(OnUncaughtException);
    try {
        // When a handler below shows its message, the objects that the game had on the stack are
        // already destroyed. A catch-all must not be added: what matches no handler has to stay
        // uncaught to reach OnUncaughtException.
        game();
    } catch (const Framework::MutexDuplicatedException& error) {
        Tell(L"MutexDuplicated", error, Translate(L"$Exception.MutexDuplicated$"));
    } catch (const Framework::RunFolderException& error) {
        Tell(L"RunFolderException", error, Translate(L"$Exception.RunFolder$") + L"\n\n" + error.What());
    } catch (const FileIO::DamagedFileException& error) {
        TellOfFile(error);
    } catch (const FileIO::AccessDeniedException& error) {
        TellOfFile(error);
    } catch (const Platform::NoScreenException& error) {
        Tell(L"NoScreen", error, Translate(L"$Exception.NoScreen$"));
    } catch (const Graphics::IncorrectDirectXVersionException& error) {
        Tell(L"Graphics::IncorrectDirectXVersionException", error, Translate(L"$Exception.IncorrectDirectXVersion$"));
    } catch (const Graphics::IncorrectDriverVersionException& error) {
        Tell(L"Graphics::IncorrectDriverVersionException", error, Translate(L"$Exception.IncorrectDriverVersion$"));
    } catch (const Graphics::UnsupportedScreenModeException& error) {
        Tell(L"Graphics::UnsupportedScreenModeException", error, Translate(L"$Exception.UnsupportedScreen$"));
        StartProgram(L"MirvoOption.exe");
    } catch (const GameScreenResolutionException& error) {
        // Here What() is itself the text for the player, and the caption is fixed, so neither is
        // looked up in the locale.
        Tell(L"GameScreenResolutionException", error, error.What(), L"Error");
        StartProgram(L"MirvoOption.exe");
    } catch (const GarnoManagerLoginFailedException& error) {
        Tell(L"GarnoManagerLoginFailedException", error, error.What(), L"Error");
    }
}

}
