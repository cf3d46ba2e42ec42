#include "base/Log.h"

#include "base/fileio/FileIO.h"

#include <fmt/format.h>

#include <atomic>
#include <ctime>
#include <fcntl.h>
#include <mutex>
#include <unistd.h>

namespace Kesk {

void LogText(Level level, const std::source_location& site, std::wstring_view text) {
    constexpr size_t MaxLength = 8191;
    Debugging::LoggerInstance().Write(level, site, text.substr(0, MaxLength));
}

}

namespace Kesk::Debugging {

namespace {
struct State {
    std::recursive_mutex lock;
    int limit = 1;
    bool exceptions = false;
    std::atomic<int> file = -1;
    Logger::Observer observer;
};

// Lines may be written until the very end of the process, so the state is never destroyed.
State& Shared() {
    static State& state = *new State;
    return state;
}

// A whole line goes into the file at once, so lines of several threads don't mix.
void Append(int file, Level level, const std::source_location& site, std::string_view text) {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    char time[32];
    std::strftime(time, sizeof time, "%Y-%m-%d %H:%M:%S", localtime_r(&now, &local));
    fmt::memory_buffer line;
    fmt::format_to(
        fmt::appender(line), "{} [{:2}] {} ({}:{})\n", time, int(level), text, site.file_name(), site.line());
    if (write(file, line.data(), line.size()) < 0) return; // a failure can't be reported anywhere
}

int OpenForAppending(const std::wstring& path) {
    return open(FileIO::ResolvePath(path).c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0666);
}
}

void Logger::SetLevel(int limit) {
    std::lock_guard guard(Shared().lock);
    Shared().limit = limit;
}

void Logger::Open(const std::wstring& path) {
    std::lock_guard guard(Shared().lock);
    close(Shared().file.exchange(OpenForAppending(path)));
}

void Logger::SetExceptionLogging(bool on) {
    std::lock_guard guard(Shared().lock);
    Shared().exceptions = on;
}

void Logger::SetObserver(Observer observer) {
    std::lock_guard guard(Shared().lock);
    Shared().observer = std::move(observer);
}

void Logger::Write(Level level, const std::source_location& site, std::wstring_view text) {
    State& state = Shared();
    std::lock_guard guard(state.lock);
    if (state.observer) state.observer(level, text);
    if (int(level) < state.limit) return;
    std::string line = StringUtil::ToUtf8(text);
    Append(state.file, level, site, line);
    if (!state.exceptions || level != Level::Error) return;
    int exceptions = OpenForAppending(L"exceptions.txt");
    Append(exceptions, level, site, line);
    close(exceptions);
}

void Logger::WriteLine(Level level, const std::source_location& site, std::string_view text) {
    Append(Shared().file, level, site, text);
}

Logger& LoggerInstance() {
    static Logger logger;
    return logger;
}

}
