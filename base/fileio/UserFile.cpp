/*
 * Replaces, deletes and sets aside files so that a failed save leaves the old contents in place.
 * SaveUserFile writes a second file beside the target and renames it over the target once
 * complete; KeepUserFile does the same but swallows file errors.
 */
#include "base/fileio/UserFile.h"

#include <cstdio>

namespace Kesk::FileIO {

void SaveUserFile(const std::wstring& path, std::string_view bytes) {
    if (Exists(path)) File(path, Mode::Append); // refuses a read-only file like any other write
    std::wstring fresh = path + L".new";
    File file(fresh, Mode::Write);
    try {
        file.Write(bytes.data(), bytes.size());
        // Must come before the rename, or a crash could leave the final name on incomplete data.
        file.Flush();
        if (std::rename(ResolvePath(fresh).c_str(), ResolvePath(path).c_str()) != 0) ThrowFileException(path);
    } catch (const FileException&) {
        std::remove(ResolvePath(fresh).c_str());
        throw;
    }
}

void KeepUserFile(const std::wstring& path, std::string_view bytes) {
    try {
        SaveUserFile(path, bytes);
    } catch (const FileException&) {} // logged already
}

void Discard(const std::wstring& path) {
    if (!Exists(path)) return;
    // Lifts read-only first, since DeleteFile refuses such files.
    SetFileAttributes(path, Normal);
    try {
        DeleteFile(path);
    } catch (const FileException&) {} // logged already
}

void SetAside(const std::wstring& path, const std::exception& reason) {
    std::wstring aside = path + L".damaged";
    Log(Level::Data, L"%s is damaged and set aside: %s", path, StringUtil::FromUtf8(reason.what()));
    if (std::rename(ResolvePath(path).c_str(), ResolvePath(aside).c_str()) != 0)
        Log(Level::Warning, L"can't rename %s", path);
}

}
