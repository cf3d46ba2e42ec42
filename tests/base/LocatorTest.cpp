/*
 * Checks how a Locator splits a path into a file and an inner part at the first bar, turns
 * backslashes into slashes, and joins a path to a base.
 */
#include "base/Locator.h"

#include <gtest/gtest.h>

namespace Kesk {

TEST(Locator, TakesPathsApart) {
    Locator sword(L"Data\\Pack.b|Items\\Sword");
    EXPECT_EQ(sword.ToWString(), L"Data/Pack.b|Items/Sword");
    EXPECT_EQ(sword.GetFilePath(), L"Data/Pack.b");
    EXPECT_EQ(sword.GetInnerPath(), L"Items/Sword");
    EXPECT_EQ(sword.GetFileName(), L"Pack.b");
    EXPECT_EQ(sword.GetExtension(), L".b");
    EXPECT_EQ(sword.GetFilePathNoExtension(), L"Data/Pack");
    EXPECT_EQ(sword.GetFilenameNoExtension(), L"Pack");

    // With nothing before the bar, the rest is taken as the file.
    EXPECT_EQ(Locator(L"|abc").GetFilePath(), L"abc");
    EXPECT_EQ(Locator(L"|abc").GetInnerPath(), L"");
    EXPECT_EQ(Locator(L"a|b|c").GetInnerPath(), L"b|c");
    // A dot in a folder's name doesn't start an extension.
    EXPECT_EQ(Locator(L"old.dir/readme").GetExtension(), L"");
    EXPECT_EQ(Locator(L"old.dir/readme").GetFilePathNoExtension(), L"old.dir/readme");
    EXPECT_EQ(Locator(std::wstring(600, L'a')).ToWString().size(), 511u);
}

TEST(Locator, JoinsPathsToABase) {
    // A leading bar replaces the base's inner path, a leading slash puts the file into the base's
    // folder, and other paths ignore the base.
    struct {
        const wchar_t *path, *base, *joined, *relative;
    } cases[] = {
        {L"|Sub", L"Data/A.xml|Top", L"Data/A.xml|Sub", L"|Sub"},
        {L"/B.xml", L"Data/A.xml", L"Data/B.xml", L"/B.xml"},
        {L"\\B.xml", L"Data\\A.xml", L"Data/B.xml", L"/B.xml"},
        {L"Other/B.xml", L"Data/A.xml", L"Other/B.xml", L"Other/B.xml"},
    };
    for (const auto& [path, base, joined, relative] : cases) {
        Locator locator(path, Locator(base));
        EXPECT_EQ(locator.ToWString(), joined);
        EXPECT_EQ(locator.GetRelativePath(), relative);
    }
}

}
