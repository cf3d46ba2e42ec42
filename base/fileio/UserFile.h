#pragma once

#include "base/fileio/FileIO.h"

// The player's own files (options, tutorial progress, chat settings), which must survive a crash and a full disk.
namespace Kesk::FileIO {

// Replaces the file in one step, so it always holds either the old bytes or the new ones.
void SaveUserFile(const std::wstring& path, std::string_view bytes);

// The same for a file that the program can do without: failure costs a log line.
void KeepUserFile(const std::wstring& path, std::string_view bytes);

// Deletes a file that nobody needs any more, a read-only one too. Failure costs a log line.
void Discard(const std::wstring& path);

// Renames a file that can't be read to "*.damaged" and logs why.
void SetAside(const std::wstring& path, const std::exception& reason);

// What `read` makes of the file's bytes; a fresh value when the file is missing or damaged.
//     Options options = LoadUserFile(path, [](auto text) { return XmlStreamReader(text).Read<Options>(L"Options"); });
template <class Read> auto LoadUserFile(const std::wstring& path, Read read) {
    decltype(read(std::string_view())) result{};
    if (!Exists(path)) return result;
    try {
        std::string bytes = ReadWholeFile(path);
        result = read(std::string_view(bytes));
    } catch (const FileException&) { // logged already, and no damage
    } catch (const std::exception& reason) { SetAside(path, reason); }
    return result;
}

}
