#pragma once

#include "base/StringUtil.h"

#include <functional>
#include <source_location>

namespace Kesk {

enum class Level {
    Trace = 1,    // state changes and detail
    Warning = 2,  // a bad argument or a failed step that the caller survives
    Data = 4,     // missing or inconsistent data
    Fallback = 8, // a failure that the caller works around
    Error = 16,   // before an exception
    Info = 32,    // progress and start-up facts
};

// A format that knows where it stands in the code.
struct LogFormat {
    const wchar_t* text;
    std::source_location site;

    LogFormat(const wchar_t* text, std::source_location site = std::source_location::current())
        : text(text), site(site) {}
};

// Writes one line, at most 8191 units of text.
void LogText(Level level, const std::source_location& site, std::wstring_view text);

template <class... Args> void Log(Level level, LogFormat format, const Args&... args) {
    LogText(level, format.site, Format(format.text, args...));
}

}

namespace Kesk::Debugging {

// The log of the whole process; any thread may write.
class Logger {
public:
    using Observer = std::function<void(Level, std::wstring_view text)>;

    // Lines below the limit are not written.
    void SetLevel(int limit);

    // Lines go behind the end of this file from now on.
    void Open(const std::wstring& path);

    // Error lines also go to "exceptions.txt".
    void SetExceptionLogging(bool on);

    // Shown every line, whatever the limit; an empty one ends it.
    void SetObserver(Observer observer);

    void Write(Level level, const std::source_location& site, std::wstring_view text);

    // Writes a short line past all settings. Takes no lock and no memory, so it works after a fault.
    void WriteLine(Level level, const std::source_location& site, std::string_view text);
};

Logger& LoggerInstance();

}
