#include "Info/CheckDatabase.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

TEST(World, IsWhole) {
    Resource::ResourceInstance().AddSearchPath((SourceFolder() / "data").wstring());
    for (const std::wstring& problem : Vorxen::Database::CheckDatabase()) ADD_FAILURE() << StringUtil::ToUtf8(problem);
}

}
