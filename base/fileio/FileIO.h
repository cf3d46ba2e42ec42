#pragma once

#include "base/Exception.h"

// The machine's files and folders. Paths take "/" and "\" and find a name whatever its case.
namespace Kesk::FileIO {

class FileException : public Exception {
public:
    FileException(std::wstring_view description, std::wstring_view path)
        : Exception(Format(L"%s [%s]", description, path)), fileName(path) {}

    std::wstring fileName;
};

struct FileNotFoundException : FileException {
    using FileException::FileException;
};
struct PathNotFoundException : FileException {
    using FileException::FileException;
};
struct TooManyOpenFilesException : FileException {
    using FileException::FileException;
};
struct AccessDeniedException : FileException {
    using FileException::FileException;
};
struct BadUnitException : FileException {
    using FileException::FileException;
};
struct HandleEofException : FileException {
    using FileException::FileException;
};
struct FileExistsException : FileException {
    using FileException::FileException;
};
struct InvalidNameException : FileException {
    using FileException::FileException;
};

// Logs and throws what errno says about the path.
[[noreturn]] void ThrowFileException(const std::wstring& path);

// The path as the system takes it: the exact name, else one that differs in case only, else the name as given.
// Every open goes through it.
std::string ResolvePath(std::wstring_view path);

enum class Mode {
    Read = 1,
    Write = 2,  // creates or empties the file
    Append = 6, // creates the file or goes on behind its last byte
};

// An open file; closed with the object. Others may read it meanwhile, but only one may write.
class File {
public:
    File() = default;
    File(const std::wstring& path, Mode mode) { Open(path, mode); }
    File(const File&) = delete;
    ~File() { Close(); }

    // Gives the position, which is the end for writing.
    int64_t Open(const std::wstring& path, Mode mode);

    // From SEEK_SET, SEEK_CUR or SEEK_END; gives the new position.
    int64_t Seek(int64_t distance, int method);

    // Gives less than asked for at the end only.
    size_t Read(void* buffer, size_t count);
    void Write(const void* data, size_t count);

    // Returns when the disk has everything.
    void Flush();
    void Close();

private:
    int handle = -1;
    std::wstring name;
};

std::string ReadWholeFile(const std::wstring& path);

void DeleteFile(const std::wstring& path);

// Only an empty one. Unused by the game.
void RemoveDirectory(const std::wstring& path);

// The text, which may come from outside, as the name of one file or folder.
std::wstring ToFileName(std::wstring text);

// With all that are missing above it; failures show when the folder is used.
void CreateDirectories(const std::wstring& path);

std::wstring GetCurrentDirectory(); // unused by the game

constexpr uint32_t ReadOnly = 0x1, Directory = 0x10, Normal = 0x80;

struct FileInfo {
    std::wstring name;
    uint64_t size = 0;
    int64_t creationTime = 0, lastWriteTime = 0; // seconds since 1970
    uint32_t attributes = 0;
};

FileInfo GetFileInfo(const std::wstring& path);
uint32_t GetFileAttributes(const std::wstring& path);

// Only ReadOnly can change: such a file refuses writing and deletion. Gives false on failure.
bool SetFileAttributes(const std::wstring& path, uint32_t attributes);

// These two never throw.
bool Exists(const std::wstring& path);
bool IsDirectory(const std::wstring& path);

}
