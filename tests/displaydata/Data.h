#pragma once

#include "tests/support/Support.h"

namespace Kesk::Tests {

// An empty working folder above the shipped data: a file in it takes the place of the shipped one.
struct DataFolder : TemporaryFolder {
    DataFolder();

    // Puts a changed copy of a shipped file into the folder. Every occurrence is replaced, and there must be one.
    void Change(const std::string& file, const std::string& text, const std::string& with);
};

}
