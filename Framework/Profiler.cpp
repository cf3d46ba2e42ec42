/*
 * Averages the frame rate over a period and then writes one line with it and the memory use to
 * each writer. Initialize has to run before Update does anything, since profiling is off until the
 * settings turn it on.
 */
#include "Framework/Profiler.h"

#include "base/DateTime.h"
#include "base/MemProfiler.h"
#include "runtime/config/Config.h"

#include <loki/Singleton.h>

namespace Kesk::Vorxen::Mirvo::Profile {

void WriteUtf16(std::ostream& to, std::wstring_view text) {
    // The low byte goes first: the letter A, 0x41, becomes 41 00.
    for (wchar_t unit : text) to.put(char(unit)).put(char(unit >> 8));
    to.flush();
}

Profiler& Profiler::Instance() { return Loki::SingletonHolder<Profiler>::Instance(); }

void Profiler::Initialize() {
    enabled = Setting(L"Profile", L"Enable", false);
    tick = timer = Setting(L"Profile", L"Tick", 10.0f);
    if (enabled) Log(Level::Info, L"Profile Enable, Tick = %f", tick);
    else Log(Level::Info, L"Profile Disable");
}

void Profiler::Close() {
    Log(Level::Info, L"Profile Finish");
    writers.clear();
}

void Profiler::AddWriter(Writer writer) {
    WriteUtf16(*writer, L"[Time]\t[Profile]\t[FPS]\t[RAM]\t[VRAM]\r\n");
    writers.push_back(std::move(writer));
}

void Profiler::Update(float seconds) {
    if (!enabled) return;
    // A running mean that needs no list of frames: 0.02 s gives 50, then 0.01 s, a rate of 100,
    // gives 50 + 50 / 2 = 75. A frame of 0 seconds is left out, as it would divide by zero.
    if (seconds > 0) meanRate += (1 / seconds - meanRate) / float(++frames);
    timer -= seconds;
    Log(Level::Trace, L"Now Update Time = %f", timer);
    if (timer >= 0) return;
    // Starts a full period again; what the last frame ran over is dropped.
    timer = tick;
    Log(Level::Trace, L"Outer size = %d", writers.size());

    constexpr double Megabyte = 1048576;
    std::wstring line =
        Format(L"%s\tProfile\t%.2f\t%.2f\t%.2f\t\r\n", DateTime::Now().ToString(DateTime::Format::Readable), meanRate,
            Debugging::MemProfiler::GetUsedPhysicalMemory() / Megabyte,
            Debugging::MemProfiler::GetUsedVirtualMemory() / Megabyte);
    for (const Writer& writer : writers) {
        Log(Level::Trace, L"Write profile");
        WriteUtf16(*writer, line);
    }
    frames = 0;
    meanRate = 0;
}

}
