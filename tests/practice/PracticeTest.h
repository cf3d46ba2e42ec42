#pragma once

#include "practice/server/PracticeServer.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Practice {

// A server with the game's data and no characters yet.
class PracticeTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        Resource::ResourceInstance().AddSearchPath((Tests::SourceFolder() / "data").wstring());
    }

    Tests::TemporaryFolder folder;
    PracticeServer server;
};

}
