#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

// What a crash leaves behind for the error uploader.
namespace Kesk::CrashDump {

enum class Filter { None, Dump, DumpAndStack };

// Decides what a fault or an uncaught exception does, on any thread: with a filter it writes the dump, a log line and
// perhaps "CrashCallStack.log", starts the reporter and ends the process with the exit code -1. Gives the former
// filter.
Filter SetExceptionFilter(Filter filter);

// With a history every crash also keeps a dump of its own, with the time before its name.
void SetDumpFile(const std::wstring& path, bool history);

// The program that a crash starts; false when it can't be found.
bool SetReporter(const std::wstring& program, std::vector<std::string> arguments);
bool HasReporter();

// A dump of the running process without a fault.
void WriteMiniDump(const std::wstring& path);

struct Fault {
    uint32_t code = 0;
    uint64_t address = 0; // in its module
};

// The fault in a dump's bytes, if they are a dump and hold one.
std::optional<Fault> ReadDump(std::span<const std::byte> bytes);

// Writes one entry a frame; the module of a frame that lies outside every one is "?". In the format, %a is the frame's
// address in its module, so equal crashes give equal texts; %s the function and %sd the distance from its beginning; %m
// the module's file; %f the source file, %l its line and %ld the distance from it, which stay blank and 0; %% a percent
// sign.
void WriteCallStack(int file, std::span<void* const> frames, const char* format);

}
