/*
 * Carries out file and folder work with POSIX calls and turns their errno values into typed
 * exceptions. Callers' paths pass through ResolvePath before they reach the system, while errors
 * are reported with the path as the caller gave it. A File owns one handle and remembers its path,
 * so that a later Seek, Read, Write or Flush can name the file when it fails. ThrowFileException
 * takes its reason from errno, so nothing that changes errno may come between the failed call and
 * it.
 */
#include "base/fileio/FileIO.h"

#include "base/Locator.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Kesk::FileIO {

template <class E> static void Throw(const wchar_t* description, const std::wstring& path) {
    throw E(description, path);
}

// Maps errno values to an exception type and its two texts. ThrowFileException takes the first row
// that lists the error; raise never returns, so no later row is tried.
static constexpr struct {
    int errors[4];
    const wchar_t *description, *log;
    void (*raise)(const wchar_t*, const std::wstring&);
} Failures[] = {
    {{ENOENT}, L"File not found", L"FileNotFound, filename=%s", Throw<FileNotFoundException>},
    {{ENOTDIR}, L"Path not found", L"Path Not Found, filename=%s", Throw<PathNotFoundException>},
    {{EMFILE, ENFILE}, L"Too many files are opened", L"Too Many Open Files, filename=%s",
        Throw<TooManyOpenFilesException>},
    {{EACCES, EPERM, EROFS, EISDIR}, L"Access denied", L"AccessDeniedException, filename=%s",
        Throw<AccessDeniedException>},
    {{ENXIO}, L"Bad unit", L"Bad Unit, filename=%s", Throw<BadUnitException>},
    {{ENODATA}, L"End of file handle", L"Error Handle EOF, filename=%s", Throw<HandleEofException>},
    {{EEXIST}, L"Already file exists", L"FileExists, filename=%s", Throw<FileExistsException>},
    {{EINVAL, ENAMETOOLONG}, L"Invalid file/directory name", L"Invalid name, filename=%s", Throw<InvalidNameException>},
};

void ThrowFileException(const std::wstring& path) {
    // Copied at once, because the folder check and the logging below make calls that can change
    // errno.
    int error = errno;
    std::wstring folder = Locator(path).GetDirectory();
    // The system reports ENOENT both for a missing file and for a missing folder above it; the
    // second case is told apart here and becomes a PathNotFoundException.
    if (error == ENOENT && !folder.empty() && !IsDirectory(folder)) error = ENOTDIR;

    for (const auto& failure : Failures)
        if (std::ranges::count(failure.errors, error)) {
            Log(Level::Error, failure.log, path);
            failure.raise(failure.description, path);
        }
    // Reached by errors without a row, such as EWOULDBLOCK when another writer holds the lock.
    std::wstring description = StringUtil::FromUtf8(std::generic_category().message(error));
    Log(Level::Error, L"File error : %s, filename=%s", description, path);
    throw FileException(description, path);
}

// The entry of the folder that has this name, or has it in another case; else the name itself.
static std::string FindEntry(const std::string& folder, const std::wstring& name) {
    std::string exact = StringUtil::ToUtf8(name);
    if (access((folder + exact).c_str(), F_OK) == 0) return exact;
    std::error_code failed;
    // A folder that can't be opened yields no entries, so the name is returned as given.
    for (const auto& entry : std::filesystem::directory_iterator(folder.empty() ? "." : folder, failed)) {
        std::string found = entry.path().filename().string();
        if (StringUtil::EqualNoCase(StringUtil::FromUtf8(found), name)) return found;
    }
    return exact;
}

std::string ResolvePath(std::wstring_view path) {
    std::wstring wanted(path);
    StringUtil::Replace(wanted, L'\\', L'/');
    std::string result = StringUtil::ToUtf8(wanted);
    if (access(result.c_str(), F_OK) == 0) return result;

    result.clear();
    // Each name is looked up in the folder resolved so far. "/Data/a.txt" splits into "", "Data"
    // and "a.txt"; the result grows from "/" to "/Data/" to "/Data/a.txt/", and the last slash is
    // dropped after the loop.
    for (const std::wstring& name : StringUtil::Split(wanted, L'/')) {
        if (!name.empty()) result += FindEntry(result, name);
        result += '/';
    }
    result.pop_back();
    return result;
}

// Readies an open file, or gives the error that refuses it. The system itself would let folders be read, read-only
// files be written by root, and two writers mix their bytes.
static int Prepare(int handle, Mode mode) {
    struct stat info;
    if (fstat(handle, &info) != 0) return errno;
    if (S_ISDIR(info.st_mode)) return EISDIR;
    if (mode == Mode::Read) return 0;
    if (!(info.st_mode & S_IWUSR)) return EACCES;
    // The lock is asked for without waiting and goes away when the handle is closed. Only a lock
    // held by someone else refuses the file; other failures of flock are let pass.
    if (flock(handle, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return errno;
    // The file is emptied only now, not by a flag of open, so that a refused or locked file keeps
    // its contents.
    return mode == Mode::Write && S_ISREG(info.st_mode) && ftruncate(handle, 0) != 0 ? errno : 0;
}

int64_t File::Open(const std::wstring& path, Mode mode) {
    Close();
    int access = mode == Mode::Read ? O_RDONLY : O_WRONLY | O_CREAT;
    handle = open(ResolvePath(path).c_str(), access | O_CLOEXEC, 0666);
    if (int error = handle < 0 ? errno : Prepare(handle, mode)) {
        Close();
        // Restored because closing the handle may overwrite errno, which ThrowFileException reads.
        errno = error;
        ThrowFileException(path);
    }
    name = path;
    return mode == Mode::Read ? 0 : Seek(0, SEEK_END);
}

int64_t File::Seek(int64_t distance, int method) {
    int64_t position = lseek(handle, distance, method);
    if (position < 0) ThrowFileException(name);
    return position;
}

size_t File::Read(void* buffer, size_t count) {
    size_t done = 0;
    // One call may deliver fewer bytes than asked for, so reading goes on until the buffer is full
    // or the end is reached; a call interrupted by a signal is repeated.
    while (done < count) {
        ssize_t read = ::read(handle, static_cast<char*>(buffer) + done, count - done);
        if (read == 0) break;
        if (read > 0) done += read;
        else if (errno != EINTR) ThrowFileException(name);
    }
    return done;
}

void File::Write(const void* data, size_t count) {
    for (size_t done = 0; done < count;) {
        ssize_t written = ::write(handle, static_cast<const char*>(data) + done, count - done);
        if (written >= 0) done += written;
        else if (errno != EINTR) ThrowFileException(name);
    }
}

void File::Flush() {
    if (fsync(handle) != 0) ThrowFileException(name);
}

void File::Close() {
    if (handle >= 0) close(handle);
    handle = -1;
    name.clear();
}

std::string ReadWholeFile(const std::wstring& path) {
    File file(path, Mode::Read);
    std::string bytes(file.Seek(0, SEEK_END), '\0');
    file.Seek(0, SEEK_SET);
    // Cuts the text to what was really read, in case the file has shrunk since its size was taken.
    bytes.resize(file.Read(bytes.data(), bytes.size()));
    return bytes;
}

void DeleteFile(const std::wstring& path) {
    // Throws by itself when the file is missing. The check is needed because unlink goes by the
    // rights of the folder and would delete a read-only file.
    bool readOnly = GetFileAttributes(path) & ReadOnly;
    if (!readOnly && unlink(ResolvePath(path).c_str()) == 0) return;
    if (readOnly) errno = EACCES;
    ThrowFileException(path);
}

void RemoveDirectory(const std::wstring& path) {
    if (rmdir(ResolvePath(path).c_str()) != 0) ThrowFileException(path);
}

std::wstring ToFileName(std::wstring text) {
    for (wchar_t& unit : text)
        if (unit < L' ' || std::wstring_view(L"/\\:*?\"<>|").find(unit) != std::wstring_view::npos) unit = L'_';
    // The leading underscore keeps "." and ".." from naming folders and an empty text from naming
    // nothing: ".." becomes "_..", and "a/b" has become "a_b" above.
    return text.empty() || text[0] == L'.' ? L'_' + text : text;
}

void CreateDirectories(const std::wstring& path) {
    std::error_code ignored;
    std::filesystem::create_directories(ResolvePath(path), ignored);
}

std::wstring GetCurrentDirectory() {
    std::error_code ignored;
    return StringUtil::FromUtf8(std::filesystem::current_path(ignored).string());
}

FileInfo GetFileInfo(const std::wstring& path) {
    // Unlike stat, statx also reports the creation time.
    struct statx info;
    if (statx(AT_FDCWD, ResolvePath(path).c_str(), 0, STATX_BASIC_STATS | STATX_BTIME, &info) != 0)
        ThrowFileException(path);
    // Normal stands alone: it is given only when neither Directory nor ReadOnly applies.
    uint32_t attributes = (S_ISDIR(info.stx_mode) ? Directory : 0) | (info.stx_mode & S_IWUSR ? 0 : ReadOnly);
    return {path, info.stx_size, info.stx_btime.tv_sec, info.stx_mtime.tv_sec, attributes ? attributes : Normal};
}

uint32_t GetFileAttributes(const std::wstring& path) { return GetFileInfo(path).attributes; }

bool SetFileAttributes(const std::wstring& path, uint32_t attributes) {
    std::string real = ResolvePath(path);
    struct stat info;
    if (stat(real.c_str(), &info) != 0) return false;
    // Read-only takes the write right from everyone, but lifting it returns it to the owner alone:
    // 0664 becomes 0444, then 0644.
    return chmod(real.c_str(), attributes & ReadOnly ? info.st_mode & ~0222 : info.st_mode | S_IWUSR) == 0;
}

bool Exists(const std::wstring& path) { return access(ResolvePath(path).c_str(), F_OK) == 0; }

bool IsDirectory(const std::wstring& path) {
    std::error_code ignored;
    return std::filesystem::is_directory(ResolvePath(path), ignored);
}

}
