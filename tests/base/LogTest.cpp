/*
 * Checks which lines reach the log file and where long texts are cut. The logger is one shared
 * instance, so the first test sets its level and exception logging back before it ends.
 */
#include "base/Exception.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace Kesk {

using Tests::ReadFile;

TEST(Log, WritesWhatIsNotBelowTheLimit) {
    Tests::TemporaryFolder folder;
    Debugging::Logger& log = Debugging::LoggerInstance();
    log.Open(L"log.txt");
    // Trace lies below level 2 and Info doesn't, so log.txt gets two lines: the Info text and the
    // exception's.
    log.SetLevel(2);
    log.SetExceptionLogging(true);
    Log(Level::Trace, L"traced");
    Log(Level::Info, L"started 서울");
    EXPECT_THROW(throw Fail(L"%s failed", L"all"), Exception);
    log.SetExceptionLogging(false);
    log.SetLevel(1);
    log.Open(L"other.txt");
    Log(Level::Trace, L"moved");

    std::string lines = ReadFile("log.txt");
    EXPECT_EQ(lines.find("traced"), lines.npos);
    EXPECT_NE(lines.find(" [32] started 서울 ("), lines.npos) << lines;
    EXPECT_NE(lines.find("tests/base/LogTest.cpp:"), lines.npos) << lines;
    EXPECT_NE(lines.find("[16] all failed"), lines.npos);
    EXPECT_EQ(std::ranges::count(lines, '\n'), 2);
    EXPECT_NE(ReadFile("exceptions.txt").find("all failed"), std::string::npos);
    EXPECT_NE(ReadFile("other.txt").find("moved"), std::string::npos);
}

TEST(Log, CutsLongTexts) {
    Tests::LogLines log;
    Exception error = Fail(L"%s", std::wstring(9000, L'x'));
    EXPECT_EQ(std::wstring(error.What()).size(), 1023u);
    // The exception keeps 1023 characters, but its log line is cut separately, at 8191.
    EXPECT_EQ(log.Count(std::wstring(8191, L'x')), 1);
    EXPECT_EQ(log.Count(std::wstring(8192, L'x')), 0);
}

}
