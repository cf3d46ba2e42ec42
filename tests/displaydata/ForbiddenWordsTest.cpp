/*
 * Checks the masking of forbidden words and the rules for names, free text, character sets and
 * text lengths. The fixture supplies short word lists in place of long ones, so the expected
 * results follow from the few entries below. It has to exist before the first check, because the
 * lists are read once and then kept.
 */
#include "displaydata/ForbiddenWords.h"

#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"
#include "tests/displaydata/Data.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

using namespace Vorxen::MirvoBase;

struct ForbiddenWords : testing::Test {
    ForbiddenWords() {
        // The lists are read once, so these hold for the whole program.
        static const Locale::Parameters words({
            {L"InvalidStrings.FobbidenStrings", L"foo,bar,***,"},
            {L"InvalidStrings.FobbidenNames", L"admin"},
            {L"InvalidStrings.InvalidNames", L"gm,"},
        });
        Config::ConfigInstance().Set(L"Locale", L"Language", L"None");
    }
};

// Words are found inside other words and in either case, and each letter becomes one mask
// character: "barfoo" holds two words of three letters and turns into six stars.
TEST_F(ForbiddenWords, AreMasked) {
    EXPECT_EQ(ReplaceForbiddenWords(L"xFOOx"), L"x***x");
    EXPECT_EQ(ReplaceForbiddenWords(L"barfoo, foofoo"), L"******, ******");
    EXPECT_EQ(ReplaceForbiddenWords(L"fo o ****"), L"fo o ****");
    EXPECT_EQ(ReplaceForbiddenWords(L"a foo", L'#'), L"a ###");
}

TEST_F(ForbiddenWords, RuleNames) {
    struct Case {
        const wchar_t* text;
        bool name, free;
    };
    // The forbidden words and names match anywhere in a text, as in "theAdmin", but "gm" has to be
    // the whole name, so "GMX" passes. The characters in the last three cases are refused in a
    // text, though not in a name. The comma at the end of a list adds no word that would match
    // "Ana".
    for (auto [text, name, free] : {
             Case{L"Ana", true, true},
             Case{L"Foobert", false, false},
             Case{L"theAdmin", false, false},
             Case{L"GM", false, true},
             Case{L"GMX", true, true},
             Case{L"", false, true},
             Case{L"a/b", true, false},
             Case{L"50%", true, false},
             Case{L"$Npc.Murkle$", true, false},
         }) {
        EXPECT_EQ(IsAllowedName(text), name) << StringUtil::ToUtf8(text);
        EXPECT_EQ(IsAllowedText(text), free) << StringUtil::ToUtf8(text);
    }
}

TEST_F(ForbiddenWords, CharactersAndLengths) {
    EXPECT_TRUE(IsAllowedCharacters(L"abc123", Digits | Latin));
    EXPECT_FALSE(IsAllowedCharacters(L"abc123", Digits));
    EXPECT_FALSE(IsAllowedCharacters(L"a b", AllCharacters));
    EXPECT_FALSE(IsAllowedCharacters(L"가나", AllCharacters));
    EXPECT_TRUE(IsAllowedCharacters(L"天1a", AllCharacters));
    EXPECT_FALSE(IsAllowedCharacters(L"\u4E02", AllCharacters)) << "not in the code page";

    // A Korean letter counts as two: two letters reach the minimum of 4, eight reach the maximum
    // of 16, and one more Latin letter makes 17.
    EXPECT_FALSE(IsValidTextLength(L"abc", 4, 16));
    EXPECT_TRUE(IsValidTextLength(L"가나", 4, 16));
    EXPECT_TRUE(IsValidTextLength(L"가나다라마바사아", 4, 16));
    EXPECT_FALSE(IsValidTextLength(L"가나다라마바사아a", 4, 16));
}

}
