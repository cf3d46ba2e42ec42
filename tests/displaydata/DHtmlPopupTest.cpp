/*
 * Puts a script in the browser's place and checks that a web address reaches it as a single
 * argument, while other addresses are refused.
 */
#include "displaydata/DHtmlPopup.h"

#include "runtime/config/Config.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

TEST(DHtmlPopup, HandsWebAddressesToTheBrowserUnchanged) {
    TemporaryFolder folder;
    // The file gets its final name only when complete, so AwaitFile can't read half of it.
    WriteScript("browser", "printf '%s' \"$#$1\" > new && mv new opened");
    Config::ConfigInstance().Set(L"web", L"browser", L"./browser");

    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "--help", ""})
        EXPECT_FALSE(DHtmlPopup::OpenHTMLPopup(address)) << address;

    const char* address = "https://example.net/?name=a b;touch x&id=$(id)";
    ASSERT_TRUE(DHtmlPopup::OpenHTMLPopup(address));
    // The leading 1 is the number of arguments; a shell that split at the blank or semicolon would
    // change it.
    EXPECT_EQ(AwaitFile("opened"), Format("1%s", address));
}

}
