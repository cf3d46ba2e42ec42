#include "displaydata/DisplayDatabase.h"

#include "runtime/resource/Resource.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::MirvoBase {

TEST(DisplayDatabase, Loads) {
    Tests::TemporaryFolder folder;
    Resource::ResourceInstance().AddSearchPath(StringUtil::FromUtf8((Tests::SourceFolder() / "data").string()));
    try {
        DisplayDatabase display;
        EXPECT_TRUE(display.ObjectInfos.NonPlayerInfos.Find(L"Murkle"));
    } catch (const Exception& e) { FAIL() << e.what(); }
}

}
