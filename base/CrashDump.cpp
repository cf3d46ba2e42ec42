/*
 * Turns fatal signals and uncaught exceptions into a small dump file, log lines and perhaps a call
 * stack as text, then starts a reporter program and ends the process. SetDumpFile, SetReporter and
 * SetExceptionFilter fill static state while the program is still healthy. OnFault and
 * OnUncaughtException only read it, and both finish in EndProcess, which doesn't return. The dump
 * is one plain struct written byte for byte; ReadDump finds the fault again by the offsets of that
 * same struct.
 */
#include "base/CrashDump.h"

#include "base/Exception.h"
#include "base/Process.h"
#include "base/fileio/FileIO.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <climits>
#include <csignal>
#include <cstring>
#include <ctime>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <ucontext.h>
#include <unistd.h>

namespace Kesk::CrashDump {

// The handlers below run after a fault: what they need is ready beforehand, and only names of functions allocate.

static std::atomic<Filter> activeFilter = Filter::None;
static char dumpFile[512] = "error.dmp";
static bool keepsHistory = false;
// Points into the array that SetReporter keeps, or is null when no program is to be started.
static char* const* reporter = nullptr;

namespace {
// The smallest form of a minidump: a header, a directory of one entry and the exception stream.
struct Dump {
    char signature[4] = {'M', 'D', 'M', 'P'};
    uint32_t version = 0xA793, streamCount = 1, directoryOffset = 32, checksum = 0, time = uint32_t(std::time(nullptr));
    uint64_t flags = 0;

    // The only directory entry. The stream starts at 48: 32 bytes of header, 12 of entry and 4 of
    // gap, which bring it to a multiple of 8, so the 64-bit fields behind it need no padding.
    uint32_t streamType = 6, streamSize = 168, streamOffset = 48, gap = 0;

    uint32_t threadId = uint32_t(gettid()), reserved = 0;
    uint32_t code = 0, codeFlags = 0;
    uint64_t nextRecord = 0, address = 0;
    uint32_t parameterCount = 0, reserved2 = 0;
    uint64_t parameters[15] = {};
    // Both stay 0, since no registers are stored.
    uint32_t contextSize = 0, contextOffset = 0;
};
// The header names its offsets as constants, so a new field or hidden padding would make them
// point to the wrong bytes.
static_assert(offsetof(Dump, streamType) == 32 && offsetof(Dump, threadId) == 48 && sizeof(Dump) == 48 + 168);
}

static int Create(const char* path) { return open(path, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666); }

// Replaces what the file held. If it can't be created, write and close get -1 and do nothing.
static void WriteDump(const char* path, const Dump& dump) {
    int file = Create(path);
    write(file, &dump, sizeof dump);
    close(file);
}

// With a history, "logs/error.dmp" also gives "logs/20080218-072356error.dmp".
static void WriteFaultDumps(const Dump& dump) {
    WriteDump(dumpFile, dump);
    if (!keepsHistory) return;
    const char* slash = std::strrchr(dumpFile, '/');
    const char* name = slash ? slash + 1 : dumpFile;
    // The time is taken from the dump, not from the clock: when EndProcess writes the same crash
    // twice, the second dump replaces the first instead of adding a file.
    std::time_t now = dump.time;
    std::tm local{};
    char time[32], path[sizeof dumpFile + sizeof time] = {};
    std::strftime(time, sizeof time, "%Y%m%d-%H%M%S", localtime_r(&now, &local));
    fmt::format_to_n(path, sizeof path - 1, "{}{}{}", std::string_view(dumpFile, name), time, *name ? name : ".dmp");
    WriteDump(path, dump);
}

// The offset from where the module was loaded, which stays the same when the next run loads it
// elsewhere. 0 when the address lies in no module.
static uint64_t AddressInModule(void* address) {
    Dl_info place;
    return dladdr(address, &place) ? uintptr_t(address) - uintptr_t(place.dli_fbase) : 0;
}

// Own code is whatever lies in the same module as this function.
static bool IsOwn(void* address) {
    Dl_info place, own;
    return dladdr(address, &place) && dladdr(reinterpret_cast<void*>(IsOwn), &own) && place.dli_fbase == own.dli_fbase;
}

// Cuts the line at 399 characters. The formatting adds no terminator, so the zeroed last byte
// serves as one.
static void WriteLogLine(Level level, const char* name, const auto& value) {
    char line[400] = {};
    fmt::format_to_n(line, sizeof line - 1, "{} : {}", name, value);
    Debugging::LoggerInstance().WriteLine(level, std::source_location::current(), line);
}

// Has the form of a signal handler because the alarm set in EndProcess calls it too.
[[noreturn]] static void StartReporterAndEnd(int) {
    if (reporter && StartCommand(reporter) < 0) {
        // Kept at once, since getcwd and the logging may change errno.
        const int reason = errno;
        char folder[PATH_MAX];
        WriteLogLine(Level::Info, "Current Directory", getcwd(folder, sizeof folder) ? folder : "");
        WriteLogLine(Level::Data, "Run Error Report Failed", reason);
    }
    // Skips static destructors and exit handlers, which might touch damaged state.
    _exit(-1);
}

[[noreturn]] static void EndProcess(uint32_t code, void* faultAt, std::initializer_list<const char*> logLines) {
    // Holds the id of the first thread to get here. If that thread comes again, the crash handling
    // itself has failed, so it leaves without a reporter. Other threads wait until the process
    // ends, so they can't mix their dumps with the first.
    static std::atomic<int> endingThread = 0;
    int other = 0;
    if (!endingThread.compare_exchange_strong(other, gettid())) {
        if (other == gettid()) _exit(-1);
        for (;;) pause();
    }
    std::signal(SIGALRM, StartReporterAndEnd); // a process may be too damaged for the names of its functions
    alarm(10);

    Dump dump{.code = code, .address = AddressInModule(faultAt)};
    // Comes before the log and the stack, so a dump exists even if one of those steps hangs or
    // fails.
    WriteFaultDumps(dump);
    for (const char* line : logLines)
        Debugging::LoggerInstance().WriteLine(Level::Info, std::source_location::current(), line);
    if (activeFilter == Filter::DumpAndStack) {
        void* frames[256];
        std::span<void*> stack(frames, backtrace(frames, std::size(frames)));
        // Drops the frames of the handler itself, which lie before the fault. If the fault's
        // address isn't among the frames, the stack becomes empty and the dump keeps its first
        // address.
        stack = {std::ranges::find(stack, faultAt), stack.end()};
        // Many faults end in the same function of a library; what tells them apart is where our own code called it.
        if (auto own = std::ranges::find_if(stack, IsOwn); own != stack.end()) {
            dump.address = AddressInModule(*own);
            WriteFaultDumps(dump);
        }
        int file = Create("CrashCallStack.log");
        WriteCallStack(file, stack, "%m %a %s\r\n");
        close(file);
    }
    StartReporterAndEnd(0);
}

// SetExceptionFilter installs a handler for each row and OnFault looks its signal up here without
// a check for a miss, so both have to use this one table.
static constexpr struct {
    int signal;
    uint32_t code; // what dumps call it
    const char* logLine;
} Faults[] = {
    {SIGSEGV, 0xC0000005, "## Signal ## SIGSEGV ##"},
    {SIGBUS, 0xC0000006, "## Signal ## SIGBUS ##"},
    {SIGILL, 0xC000001D, "## Signal ## SIGILL ##"},
    {SIGFPE, 0xC0000094, "## Signal ## SIGFPE ##"},
    {SIGABRT, 0x40000015, "## Signal ## SIGABRT ##"},
};

static void OnFault(int signal, siginfo_t*, void* context) {
    auto& registers = static_cast<ucontext_t*>(context)->uc_mcontext.gregs;
    Dl_info place;
    // Nothing can be told of a call that led nowhere, and the stack can't be followed from there: its caller is at
    // fault.
    if (!dladdr(reinterpret_cast<void*>(registers[REG_RIP]), &place)) {
        // Does what a return would: a call has just pushed its return address, so that becomes the
        // instruction pointer and the stack shrinks by 8 bytes. After a call through a null
        // pointer the fault is thus placed in the caller. The saved registers themselves are
        // changed, because backtrace follows the stack from them.
        registers[REG_RIP] = *reinterpret_cast<greg_t*>(registers[REG_RSP]);
        registers[REG_RSP] += sizeof(greg_t);
    }
    auto faultAt = reinterpret_cast<void*>(registers[REG_RIP]);
    auto fault = std::ranges::find(Faults, signal, [](const auto& row) { return row.signal; });
    EndProcess(fault->code, faultAt, {fault->logLine, "## Exception ## Unknown # unknown ##"});
}

// Of a function or a class; empty for a C function.
static std::string ReadableName(const char* symbol) {
    // The demangled name comes from malloc, hence std::free. It is null when the symbol isn't a
    // mangled one.
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : "";
}

static void OnUncaughtException() {
    constexpr uint32_t UncaughtException = 0xE06D7363;
    std::wstring what = L"Unknown # unknown";
    try {
        // Throwing again is how the type is found out. Without a current exception, as when a
        // running std::thread is destroyed, the text above stays.
        if (std::current_exception()) throw;
    } catch (const Exception& error) {
        std::string name = ReadableName(typeid(error).name());
        // Cuts off the outer namespace: "Kesk::DateTimeException" is logged as
        // "DateTimeException".
        what = Format(L"%s # %s", StringUtil::FromUtf8(name.substr(name.find("::") + 2)), error.What());
    } catch (const std::exception& error) {
        what = L"std::exception # " + StringUtil::FromUtf8(error.what());
    } catch (...) {}
    Log(Level::Info, L"## Exception ## %s ##", what);
    // The return address is also one of the frames that backtrace lists, so EndProcess can cut the
    // stack there.
    EndProcess(UncaughtException, __builtin_return_address(0), {});
}

Filter SetExceptionFilter(Filter filter) {
    // Read on the first call only, before our own handler is set, so that Filter::None can bring
    // it back.
    static const std::terminate_handler defaultHandler = std::get_terminate();
    static std::byte stack[65536]; // for the fault that an endless recursion ends in
    stack_t faultStack{.ss_sp = stack, .ss_flags = 0, .ss_size = sizeof stack};
    sigaltstack(&faultStack, nullptr);
    Debugging::LoggerInstance();
    void* frame;
    backtrace(&frame, 1); // its first call loads a library

    struct sigaction action {};
    // SA_SIGINFO hands OnFault the registers. SA_ONSTACK runs it on the stack above, since the
    // normal one has no room left after an endless recursion.
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    action.sa_sigaction = OnFault;
    // Has to follow the assignment of OnFault, because both handler fields share the same memory.
    if (filter == Filter::None) action.sa_handler = SIG_DFL, action.sa_flags = 0;
    for (const auto& fault : Faults) sigaction(fault.signal, &action, nullptr);
    std::set_terminate(filter == Filter::None ? defaultHandler : OnUncaughtException);
    return activeFilter.exchange(filter);
}

void SetDumpFile(const std::wstring& path, bool history) {
    std::string real = FileIO::ResolvePath(path);
    // Copies at most 511 bytes; copy returns their number, which is where the terminator goes.
    dumpFile[real.copy(dumpFile, sizeof dumpFile - 1)] = 0;
    keepsHistory = history;
}

bool SetReporter(const std::wstring& program, std::vector<std::string> arguments) {
    // Never destroyed: a fault may come as late as at exit.
    static auto& words = *new std::vector<std::string>;
    static auto& command = *new std::vector<char*>;
    // Null while the words change, so a fault in between starts nothing instead of reading a
    // half-built array.
    reporter = nullptr;
    words = std::move(arguments);
    words.insert(words.begin(), FindProgram(program));
    command.clear();
    // These pointers lead into the strings above, so neither vector may change except through this
    // function. The null at the end marks the end of the arguments.
    for (std::string& word : words) command.push_back(word.data());
    command.push_back(nullptr);
    if (!words[0].empty()) reporter = command.data();
    return reporter;
}

bool HasReporter() { return reporter; }

void WriteMiniDump(const std::wstring& path) {
    // A stream count of 0 makes the directory empty, so ReadDump finds no fault in such a file.
    WriteDump(FileIO::ResolvePath(path).c_str(), {.streamCount = 0, .streamType = 0});
}

std::optional<Fault> ReadDump(std::span<const std::byte> bytes) {
    // Offsets less Stream are positions within the exception stream, which may lie anywhere in a
    // dump: the code is at 56 - 48 = 8, the address at 72 - 48 = 24.
    constexpr size_t EntrySize = 12, Stream = offsetof(Dump, threadId);
    // Sums are made in 64 bits, so 32-bit offsets and sizes from the file can't wrap round and
    // pass.
    auto has = [&](uint64_t offset, uint64_t size) { return offset + size <= bytes.size(); };
    auto read = [&](uint64_t offset, auto& value) { std::memcpy(&value, bytes.data() + offset, sizeof value); };
    const Dump expected;
    if (!has(0, expected.directoryOffset) || std::memcmp(bytes.data(), expected.signature, 4)) return {};
    uint32_t count, directory;
    read(offsetof(Dump, streamCount), count);
    read(offsetof(Dump, directoryOffset), directory);
    // Ends after the promised number of entries or where the bytes end, whichever comes first.
    for (uint64_t at = directory; count-- && has(at, EntrySize); at += EntrySize) {
        struct {
            uint32_t type, size, offset;
        } entry;
        read(at, entry);
        if (entry.type != expected.streamType) continue;
        if (entry.size < expected.streamSize || !has(entry.offset, entry.size)) return {};
        Fault fault;
        read(entry.offset + offsetof(Dump, code) - Stream, fault.code);
        read(entry.offset + offsetof(Dump, address) - Stream, fault.address);
        return fault;
    }
    return {};
}

// A C function gets empty brackets, as "main()"; a demangled C++ name already has its parameters.
static std::string FunctionName(const char* symbol) {
    if (!symbol) return "?()";
    std::string name = ReadableName(symbol);
    return name.empty() ? std::string(symbol) + "()" : name;
}

void WriteCallStack(int file, std::span<void* const> frames, const char* format) {
    for (void* frame : frames) {
        Dl_info place;
        // For a frame outside every module the base is the frame itself, so %a gives 0 and %s
        // gives "?()".
        if (!dladdr(frame, &place)) place = {"?", frame, nullptr, nullptr};
        auto distance = [&](void* from) { return from ? uintptr_t(frame) - uintptr_t(from) : 0; };

        fmt::memory_buffer line;
        auto put = [&](const auto& value) { fmt::format_to(fmt::appender(line), "{}", value); };
        std::string_view rest = format;
        auto takes = [&](std::string_view directive) {
            bool found = rest.starts_with(directive);
            if (found) rest.remove_prefix(directive.size());
            return found;
        };
        while (!rest.empty()) {
            // Longer directives are tried first: if %s came before %sd, the "d" would be left over
            // as text.
            if (takes("%a")) put(distance(place.dli_fbase));
            else if (takes("%sd")) put(distance(place.dli_saddr));
            else if (takes("%s")) put(FunctionName(place.dli_sname));
            else if (takes("%m")) put(basename(place.dli_fname));
            else if (takes("%f")) put(" ");
            else if (takes("%ld") || takes("%l")) put(0);
            else if (takes("%%")) put("%");
            else {
                // Other characters are copied one by one, and so is the percent sign of an unknown
                // directive.
                put(rest[0]);
                rest.remove_prefix(1);
            }
        }
        // One write for each frame, so the earlier ones are in the file even if a later name can't
        // be worked out.
        write(file, line.data(), line.size());
    }
}

}
