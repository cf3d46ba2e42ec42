#pragma once

#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <source_location>

namespace Kesk::Tests {

// Compares a text with shown/NAME.txt beside the test. Where it changes on purpose, take the new file from pictures/.
inline void ExpectShown(
    const std::string& shown, const std::string& name, std::source_location test = std::source_location::current()) {
    const auto beside = SourceFolder() / std::filesystem::path(test.file_name()).parent_path() / "shown";
    const std::string file = name + ".txt";
    WriteFile(PictureFolder() / file, shown);
    EXPECT_EQ(shown, ReadFile(beside / file)) << "in " << name;
}

}
