#include "displaydata/DHtmlPopup.h"

#include "runtime/config/Config.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <thread>

namespace Kesk::Tests {

TEST(DHtmlPopup, HandsWebAddressesToTheBrowserUnchanged) {
    TemporaryFolder folder;
    WriteFile("browser", "#!/bin/sh\nprintf '%s' \"$#$1\" > new && mv new opened\n");
    std::filesystem::permissions("browser", std::filesystem::perms::owner_all);
    Config::ConfigInstance().Set(L"web", L"browser", L"./browser");

    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "--help", ""})
        EXPECT_FALSE(DHtmlPopup::OpenHTMLPopup(address)) << address;

    const char* address = "https://example.net/?name=a b;touch x&id=$(id)";
    ASSERT_TRUE(DHtmlPopup::OpenHTMLPopup(address));
    for (int i = 0; i < 500 && !std::filesystem::exists("opened"); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(ReadFile("opened"), std::string("1") + address);
}

}
