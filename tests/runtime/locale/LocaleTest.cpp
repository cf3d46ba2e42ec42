#include "runtime/locale/Locale.h"
#include "runtime/config/Config.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Locale {

class LocaleTest : public testing::Test {
protected:
    LocaleTest() {
        std::filesystem::create_directories("Locale/English");
        Tests::WriteFile("Locale/English/Texts.xml", R"(<texts name="UI">
            <text name="Welcome">Welcome, $Runtime.UserName$!</text>
            <texts name="Box"><text name="Ok">OK</text></texts>
            <text name="Loop">$UI.Loop$</text>
        </texts>)");
        Tests::WriteFile("Locale/English/Fonts.xml", "<texts name='Font'><text name='Gulim'>Nanum</text></texts>");
        Config::ConfigInstance().Set(L"Locale", L"Language", L"English");
    }

    Tests::TemporaryFolder folder;
    Translator translator;
};

TEST_F(LocaleTest, ReplacesKeys) {
    EXPECT_EQ(translator.Translate(L"[$UI.Box.Ok$] [$UI.Box.Ok$]"), L"[OK] [OK]");
    EXPECT_EQ(translator.Translate(L"5$ or $UI.Box.Ok$ or $None$"), L"5$ or OK or $None$");
    EXPECT_EQ(translator.Translate(L"$UI.Loop$"), L"$UI.Loop$");
    EXPECT_EQ(translator.Translate(std::wstring(5000, L'x')).size(), 4068u);
    EXPECT_EQ(translator.GetFontSubstitute(L"Gulim"), L"Nanum");
    EXPECT_EQ(translator.GetFontSubstitute(L"Arial"), L"");
}

TEST_F(LocaleTest, ParametersHoldWhileTheyLiveAndAreNotParsed) {
    {
        Parameters older{{L"Runtime.UserName", L"Bo"}}, newer{{L"Runtime.UserName", L"$UI.Box.Ok$"}};
        EXPECT_EQ(translator.Translate(L"$UI.Welcome$"), L"Welcome, $UI.Box.Ok$!");
    }
    EXPECT_EQ(translator.Translate(L"$UI.Welcome$"), L"Welcome, $Runtime.UserName$!");
}

TEST_F(LocaleTest, GroupsDigits) {
    EXPECT_EQ(translator.GetNumberText(-1234567), L"-1,234,567");
    EXPECT_EQ(translator.GetNumberText(-123), L"-123");
    EXPECT_EQ(translator.GetNumberText(1000), L"1,000");
}

TEST_F(LocaleTest, KeepsFixedTexts) {
    const std::wstring& text = GetLocaleString(L"$UI.Welcome$");
    EXPECT_EQ(text, L"Welcome, $Runtime.UserName$!");
    EXPECT_EQ(LocalizeText(L"$UI.Welcome$", {{L"Runtime.UserName", L"Bo"}}), L"Welcome, Bo!");
    EXPECT_EQ(&GetLocaleString(L"$UI.Welcome$"), &text);
}

TEST_F(LocaleTest, AnUnknownLanguageIsEnglish) {
    Config::ConfigInstance().Set(L"Locale", L"Language", L"Elvish");
    EXPECT_EQ(translator.Translate(L"$UI.Box.Ok$"), L"OK");
}

TEST_F(LocaleTest, ATextThatNamesItselfOftenEnds) {
    std::string text;
    for (int i = 0; i < 100; ++i) text += "$Echo$ ";
    Tests::WriteFile("Locale/English/Echo.xml", "<text name='Echo'>" + text + "</text>");
    EXPECT_EQ(translator.Translate(L"$Echo$").size(), 4068u);
}

}
