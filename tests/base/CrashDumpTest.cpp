/*
 * Crashes child processes on purpose and checks what the crash handlers leave behind. EXPECT_EXIT
 * forks a child that calls Prepare and then faults; the parent waits for exit code 255 and reads
 * the dump, call stack, log and reporter output from the temporary folder. The last tests need no
 * crash: they read dumps without a fault and format frames directly.
 */
#include "base/CrashDump.h"
#include "base/Exception.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <dlfcn.h>
#include <fcntl.h>
#include <gnu/libc-version.h>
#include <thread>

namespace Kesk::CrashDump {

using Tests::ReadFile;

// Address 64 lies in the first page, which Linux leaves unmapped, so a write there raises SIGSEGV.
// The pointer itself is volatile, so the compiler can't see where it leads.
static int* volatile nowhere = reinterpret_cast<int*>(64);
[[gnu::noinline]] static void WriteNowhere() { *nowhere = 1; }

// Jumping to null leaves an instruction address that is in no module, so the report has to find
// the caller on the stack.
static void (*volatile noFunction)() = nullptr;
[[gnu::noinline]] static void CallNowhere() {
    noFunction();
    *nowhere = 2; // so that the call isn't the last thing
}

static void (*volatile giveUp)() = std::abort; // the compiler would move a call that it knows out of the function
[[gnu::noinline]] static void Abort() {
    giveUp();
    *nowhere = 2;
}

// The addition is still to be done when the inner call returns, so each level keeps its stack
// frame; the volatile read hides from the compiler that the recursion has no end.
static volatile int endless = 1;
static int Recurse(int depth) { return endless ? Recurse(depth + 1) + endless : depth; }

static std::optional<Fault> ReadDumpFile(const std::string& path) {
    std::string bytes = ReadFile(path);
    return ReadDump(std::as_bytes(std::span(bytes)));
}

struct CrashDumpTest : testing::Test {
    Tests::TemporaryFolder folder;
    testing::ExitedWithCode died{255};

    // Runs in the child only, so the test process keeps its own handlers and log.
    static void Prepare() {
        Debugging::LoggerInstance().Open(L"log.txt");
        SetDumpFile(L"error.dmp", false);
        SetExceptionFilter(Filter::DumpAndStack);
    }
};

TEST_F(CrashDumpTest, LeavesAReportOfAFault) {
    // The rename makes the output appear whole, so AwaitFile can't catch it half written.
    Tests::WriteScript("reporter", "printf '%s' \"$1\" > part; mv part reported");
    auto crash = [] {
        Prepare();
        SetReporter(L"reporter.exe", {"a\bb c\b"});
        WriteNowhere();
    };
    EXPECT_EXIT(crash(), died, "");

    std::optional<Fault> fault = ReadDumpFile("error.dmp");
    ASSERT_TRUE(fault);
    EXPECT_EQ(fault->code, 0xC0000005);
    Dl_info place;
    ASSERT_TRUE(dladdr(reinterpret_cast<void*>(WriteNowhere), &place));
    // The dump counts addresses from where the module is loaded: a function at 0x401200 in a
    // module at 0x400000 is 0x1200.
    uint64_t function = uintptr_t(WriteNowhere) - uintptr_t(place.dli_fbase);
    EXPECT_TRUE(fault->address >= function && fault->address < function + 1000) << fault->address;

    std::string stack = ReadFile("CrashCallStack.log");
    EXPECT_TRUE(stack.starts_with("tests-base " + std::to_string(fault->address) + " ")) << stack;
    EXPECT_NE(stack.find(" __libc_start_main()\r\n"), std::string::npos) << stack;
    EXPECT_GT(std::ranges::count(stack, '\n'), 3);
    EXPECT_NE(ReadFile("log.txt").find("[32] ## Exception ## Unknown # unknown ##"), std::string::npos);
    EXPECT_NE(ReadFile("log.txt").find("## Signal ## SIGSEGV ##"), std::string::npos);
    EXPECT_EQ(Tests::AwaitFile("reported"), "a\bb c\b");
}

TEST_F(CrashDumpTest, BlamesWhoCallsANullPointerOrALibraryThatGivesUp) {
    // Both rounds write error.dmp, so a dump left from the first would blame the wrong function in
    // the second.
    for (void (*function)() : {CallNowhere, Abort}) {
        auto crash = [=] {
            Prepare();
            function();
        };
        EXPECT_EXIT(crash(), died, "");
        Dl_info place;
        ASSERT_TRUE(dladdr(reinterpret_cast<void*>(function), &place));
        uint64_t begin = uintptr_t(function) - uintptr_t(place.dli_fbase), address = ReadDumpFile("error.dmp")->address;
        EXPECT_TRUE(address >= begin && address < begin + 100) << address << " " << begin;
        EXPECT_GT(std::ranges::count(ReadFile("CrashCallStack.log"), '\n'), 3);
    }
}

TEST_F(CrashDumpTest, LeavesAReportOfAnUncaughtException) {
    Tests::WriteScript("reporter", "");
    auto crash = [] {
        Prepare();
        SetReporter(L"reporter.exe", {});
        // The script exists when the reporter is set and is gone at the crash, so starting it
        // fails with 2, which is ENOENT.
        std::filesystem::remove("reporter");
        SetDumpFile(L"dumps/last.dmp", true);
        std::thread([] { throw Fail(L"no %s", L"way"); }).join();
    };
    std::filesystem::create_directory("dumps");
    EXPECT_EXIT(crash(), died, "");
    EXPECT_EQ(ReadDumpFile("dumps/last.dmp")->code, 0xE06D7363);
    for (const std::string& line : {std::string("## Exception ## Exception # no way ##"),
             "Current Directory : " + folder.path.string(), std::string("Run Error Report Failed : 2")})
        EXPECT_NE(ReadFile("log.txt").find(line), std::string::npos) << line;
    EXPECT_GT(std::ranges::count(ReadFile("CrashCallStack.log"), '\n'), 3);

    // Passing true to SetDumpFile leaves a second dump beside last.dmp, with a stamp of 15
    // characters before the name.
    int stamped = 0;
    for (const auto& entry : std::filesystem::directory_iterator("dumps"))
        stamped += std::string(entry.path().filename()).find("last.dmp") == strlen("20080218-072356");
    EXPECT_EQ(stamped, 1);
}

TEST_F(CrashDumpTest, SurvivesAnEndlessRecursion) {
    auto crash = [] {
        Prepare();
        exit(Recurse(0));
    };
    // The fault comes when the stack is used up, so the handler can't run on that same stack.
    EXPECT_EXIT(crash(), died, "");
    EXPECT_TRUE(ReadDumpFile("error.dmp"));
    EXPECT_GT(std::ranges::count(ReadFile("CrashCallStack.log"), '\n'), 100);
}

TEST_F(CrashDumpTest, ReadsOnlyDumpsOfFaults) {
    WriteMiniDump(L"EnterShop 오류. error.dmp");
    EXPECT_EQ(ReadFile("EnterShop 오류. error.dmp").substr(0, 4), "MDMP");
    EXPECT_FALSE(ReadDumpFile("EnterShop 오류. error.dmp"));
    Tests::WriteFile("text", std::string(1000, 'x'));
    EXPECT_FALSE(ReadDumpFile("text"));
    EXPECT_FALSE(ReadDumpFile("none"));
}

TEST_F(CrashDumpTest, FormatsFrames) {
    void* frames[] = {reinterpret_cast<char*>(&gnu_get_libc_version) + 3, nullptr, frames[0]};
    int file = open("stack", O_WRONLY | O_CREAT, 0600);
    // %sd is the offset and has to be matched before %s, or a plain d would follow the name. The
    // unknown %q stays as it is.
    WriteCallStack(file, frames, "%m!%s+%sd (%f:%l) 100%% %q\n");
    close(file);
    EXPECT_EQ(ReadFile("stack"), "libc.so.6!gnu_get_libc_version()+3 ( :0) 100% %q\n"
                                 "?!?()+0 ( :0) 100% %q\n"
                                 "libc.so.6!gnu_get_libc_version()+3 ( :0) 100% %q\n");
}

}
