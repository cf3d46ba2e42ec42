/*
 * Checks that programs are found by name whatever the case and with or without .exe, that
 * arguments reach them unchanged, and that a SingleInstance is released when its process dies.
 */
#include "base/Process.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>

namespace Kesk {

TEST(Process, StartsProgramsWithTheirArguments) {
    Tests::TemporaryFolder folder;
    std::filesystem::create_directory("Tool");
    Tests::WriteFile("tool.exe", "");
    EXPECT_FALSE(StartProgram(L"Tool")) << "not executable";
    // Ends each argument with a bar, so splitting, expansion by a shell or a lost empty argument
    // would show.
    Tests::WriteScript("tool.exe", "printf '%s|' \"$@\" > part; mv part out");
    ASSERT_TRUE(StartProgram(L"Tool", {"a b; $HOME '\"*", "\xB0\xA1\b", ""}));
    EXPECT_EQ(Tests::AwaitFile("out"), "a b; $HOME '\"*|\xB0\xA1\b||");
}

TEST(Process, FindsProgramsBesideTheRunningOne) {
    Tests::TemporaryFolder folder;
    std::string own = std::filesystem::read_symlink("/proc/self/exe");
    EXPECT_EQ(FindProgram(L"tests-base.exe"), own);
    EXPECT_EQ(FindProgram(L"Tests-Base"), own);
    EXPECT_EQ(FindProgram(L"none.exe"), "");
}

TEST(SingleInstance, EndsWithItsProcess) {
    Tests::TemporaryFolder folder;
    setenv("TMPDIR", folder.path.c_str(), true);
    std::string name = "Mirvo";
    // The child writes a byte once it holds the name, so the parent can't try too early.
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    pid_t child = fork();
    if (child == 0) {
        SingleInstance held(name);
        write(ready[1], "", 1);
        pause();
    }
    char byte;
    ASSERT_EQ(read(ready[0], &byte, 1), 1);
    EXPECT_FALSE(SingleInstance(name).IsFirst());
    // SIGKILL lets no destructor run, so the name has to come free without the child's help.
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    EXPECT_TRUE(SingleInstance(name).IsFirst());
    unsetenv("TMPDIR");
}

}
