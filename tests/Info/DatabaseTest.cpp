#include "Info/CheckDatabase.h"
#include "Info/InfoDatabase.h"
#include "Info/Loader.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"
#include "tests/Info/World.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

using namespace Vorxen::Database;
using namespace Vorxen::Database::Info;

TEST(Database, Works) {
    TemporaryFolder folder;
    WriteWorld();
    EXPECT_EQ(CheckDatabase(), std::vector<std::wstring>());
}

}
