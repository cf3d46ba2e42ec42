/*
 * Checks that error names and numbers convert both ways, at compile time too; numbers may share a
 * name, and unknown ones get a fallback name and a log line.
 */
#include "net/protocol/Errors.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Errors {

TEST(Errors, HaveNames) {
    static_assert(ErrorCode(L"InventoryFull") == 402);
    EXPECT_STREQ(ToString(412), L"GuildCreateFailed");
    EXPECT_STREQ(ToString(417), L"GuildCreateFailed");
    EXPECT_STREQ(ToString(701), L"TooManyFriends");

    Tests::LogLines log;
    for (int unknown : {-1, 0, 97, 409, 702}) EXPECT_STREQ(ToString(unknown), L"UnIdentifiedError");
    EXPECT_EQ(log.Count(L"Unknown error number : 409"), 1);
}

}
