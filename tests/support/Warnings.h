/*
 * Holds the logger's observer while it lives and keeps the lines whose level lies from Warning to
 * Error.
 */
#pragma once

#include "base/Log.h"

#include <mutex>
#include <utility>
#include <vector>

namespace Kesk::Tests {

// The lines that a healthy game never logs. Not together with LogLines.
class Warnings {
public:
    Warnings() {
        Debugging::LoggerInstance().SetObserver([this](Level level, std::wstring_view text) {
            std::lock_guard guard(lock);
            if (level >= Level::Warning && level <= Level::Error) lines.emplace_back(text);
        });
    }

    ~Warnings() { Debugging::LoggerInstance().SetObserver({}); }

    std::vector<std::wstring> Take() {
        std::lock_guard guard(lock);
        // Leaves the list empty, so the next call gives just the lines logged since this one.
        return std::exchange(lines, {});
    }

private:
    std::mutex lock;
    std::vector<std::wstring> lines;
};

}
