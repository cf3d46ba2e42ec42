#include "base/Log.h"

#include <cstdio>
#include <ctime>
#include <fstream>
#include <memory>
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
    std::ofstream file;
    Logger::Observer observer;
};

// Lines may be written until the very end of the process, so the state is never destroyed.
State& Shared() {
    static State& state = *new State;
    return state;
}
}

void Logger::SetLevel(int limit) {
    std::lock_guard guard(Shared().lock);
    Shared().limit = limit;
}

void Logger::Open(const std::wstring& path) {
    std::lock_guard guard(Shared().lock);
    Shared().file = std::ofstream(StringUtil::ToUtf8(path), std::ios::app);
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
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    char time[32];
    std::strftime(time, sizeof time, "%Y-%m-%d %H:%M:%S", &local);
    std::string line =
        Format("%s [%2d] %s (%s:%d)\n", time, int(level), StringUtil::ToUtf8(text), site.file_name(), site.line());

    State& state = Shared();
    std::lock_guard guard(state.lock);
    if (state.observer) state.observer(level, text);
    if (int(level) < state.limit) return;
    state.file << line << std::flush;
    if (state.exceptions && level == Level::Error) std::ofstream("exceptions.txt", std::ios::app) << line;
}

Logger& LoggerInstance() {
    static Logger logger;
    return logger;
}

// Pages in the given column of the process's memory figures.
static uint32_t MemoryPages(int column) {
    std::ifstream figures("/proc/self/statm");
    uint64_t pages = 0;
    for (int i = 0; i <= column; ++i) figures >> pages;
    return uint32_t(std::min<uint64_t>(pages * sysconf(_SC_PAGESIZE), UINT32_MAX));
}

uint32_t MemProfiler::GetUsedVirtualMemory() { return MemoryPages(0); }
uint32_t MemProfiler::GetUsedPhysicalMemory() { return MemoryPages(1); }

}
