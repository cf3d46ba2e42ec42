#include "runtime/config/Config.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Config {

TEST(Config, LaterFilesWinAndCaseDoesNotMatter) {
    Tests::TemporaryFolder folder;
    Tests::WriteFile("SystemConfig.xml", "<config><Graphics version='1' Width='800' height='600'/></config>");
    Tests::WriteFile("config.xml",
        "\xEF\xBB\xBF<kesk><graphics><width value='1024.000000'/><fullscreen value='0'/></graphics></kesk>");
    Store& store = ConfigInstance();
    store.Load(L"SystemConfig.xml");
    store.Load(L"config.xml");
    EXPECT_EQ(Setting(L"GRAPHICS", L"width", 1), 1024);
    EXPECT_EQ(Setting(L"graphics", L"Height", 1u), 600u);
    EXPECT_FALSE(store.Exists(L"graphics", L"version"));
}

TEST(Config, SettingsAreReadAsTheirDefaultIs) {
    Store& store = ConfigInstance();
    auto read = [&](const wchar_t* text, auto otherwise) {
        store.Set(L"test", L"key", text);
        return Setting(L"test", L"key", otherwise);
    };
    EXPECT_FALSE(read(L"0", true));
    EXPECT_FALSE(read(L"False", true));
    EXPECT_TRUE(read(L"1", false));
    EXPECT_EQ(read(L"0x10", 0u), 16u);
    EXPECT_FLOAT_EQ(read(L"0.5", 1.0f), 0.5f);
    EXPECT_EQ(read(L"Korean", L"English"), L"Korean");

    EXPECT_EQ(Setting(L"test", L"none", L"English"), L"English");
    EXPECT_TRUE(Setting(L"test", L"none", true));
}

}
