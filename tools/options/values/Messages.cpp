/*
 * Brings failures and questions to the player through showBox, which has to be set beforehand.
 * Guard turns an exception into an error box and a false result, so that its callers can go on
 * with the next item.
 */
#include "tools/options/values/Messages.h"

#include "base/fileio/FileIO.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Options {

using Locale::LocalizeText;

void ShowErrorBox(const std::wstring& text) {
    // The raw text is the fallback when localizing throws, so trouble with the language files
    // doesn't hide the error itself.
    try {
        showBox(LocalizeText(text), LocalizeText(L"$Options.ErrorDialogTitle$"), false);
    } catch (...) { showBox(text, L"Error", false); }
}

bool Guard(const std::function<void()>& work) {
    // The first handler that fits wins, so the general ones must stay last.
    try {
        work();
        return true;
    } catch (const Resource::ResourceNotFoundException& error) {
        ShowErrorBox(Format(L"%s\n\n%s", Resource::MissingFilesText, error.What()));
    } catch (const FileIO::AccessDeniedException& error) {
        ShowErrorBox(Format(L"$Options.AccessDenied$\n\n%s", error.What()));
    } catch (const FileIO::FileException& error) {
        ShowErrorBox(Format(L"$Exception.RunFolder$\n\n%s", error.What()));
    } catch (const std::exception& error) { ShowErrorBox(StringUtil::FromUtf8(error.what())); } catch (...) {
        ShowErrorBox(L"Unknown Exception");
    }
    return false;
}

bool ConfirmWritable(const std::wstring& file) {
    if (!FileIO::Exists(file)) return true;
    uint32_t attributes = FileIO::GetFileAttributes(file);
    if (!(attributes & FileIO::ReadOnly)) return true;
    if (!showBox(file + LocalizeText(L" $Options.ConfirmToModifyReadOnlyFileMessage$"),
            LocalizeText(L"$Options.WarningDialogTitle$"), true))
        return false;
    // Clears this one flag and leaves the others; nothing here sets it again after the write.
    FileIO::SetFileAttributes(file, attributes & ~FileIO::ReadOnly);
    return true;
}

}
