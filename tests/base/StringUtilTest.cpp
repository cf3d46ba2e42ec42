/*
 * Pins down the exact results of the string helpers, above all for odd input: numbers with text
 * behind them, broken UTF-8, empty search texts and incomplete vectors. Most cases are independent
 * calls, each compared with a fixed result.
 */
#include "base/StringUtil.h"
#include "base/Trim.h"

#include <gtest/gtest.h>

namespace Kesk::StringUtil {

TEST(StringUtil, HashesNames) {
    EXPECT_EQ(Hash(L""), 0u);
    EXPECT_EQ(Hash(L"abc"), 4005u);
    EXPECT_EQ(Hash(L"NetStream"), 33183200u);
    EXPECT_EQ(Hash(L"square"), 9031229u);
    EXPECT_LT(Hash(std::wstring(100000, L'z')), 64000000u);
}

TEST(StringUtil, ReadsNumbersLeniently) {
    EXPECT_EQ(ToInt(L" -12px"), -12);
    EXPECT_EQ(ToInt(L"none"), 0);
    EXPECT_EQ(ToUInt(L"0x1F"), 31u);
    // The prefix chooses the base, so a leading zero means octal: 017 is 8 + 7.
    EXPECT_EQ(ToUInt(L"017"), 15u);
    // This is 2 to the 32nd plus 100, so a result that wrapped around would be 100 instead of the
    // limit.
    EXPECT_EQ(ToInt(L"4294967396"), INT32_MAX);
    EXPECT_EQ(ToInt(L"-4294967396"), INT32_MIN);
    EXPECT_EQ(ToUInt(L"4294967396"), UINT32_MAX);
    EXPECT_EQ(ToUInt("4294967295"), 4294967295u);
    EXPECT_FLOAT_EQ(ToFloat(L"\t+1.5e1 apples"), 15);
    EXPECT_FALSE(ToBool(L"FALSE"));
    EXPECT_TRUE(ToBool(L""));
}

TEST(StringUtil, FormatsWithTheSizesOfTheArguments) {
    EXPECT_EQ(
        Format(L"%s has %02d of %I64d (%lx, %c, %2.2f%%)", std::wstring(L"Ana"), 3, int64_t(1) << 40, 255u, L'x', 0.5),
        L"Ana has 03 of 1099511627776 (ff, x, 0.50%)");
    EXPECT_EQ(Format("%s-%s", "a", std::string("b")), "a-b");
    EXPECT_EQ(Format(L"%s", std::wstring(40000, L'a')).size(), 32767u);
    EXPECT_EQ(Format(L"%d and %d", 1), L"%d and %d") << "a missing argument leaves the format";
}

TEST(StringUtil, ConvertsBetweenCodePages) {
    // The last character has no place in the Korean code page and becomes a question mark. The
    // literal is split because the hex escape would otherwise swallow the a.
    EXPECT_EQ(ToNarrow(L"가a\u00FF"), "\xB0\xA1"
                                      "a?");
    EXPECT_EQ(ToWide("\xB0\xA1"
                     "a"),
        L"가a");
    EXPECT_EQ(ToUtf8(L"\u00E9\u20AC"), "\xC3\xA9\xE2\x82\xAC");
    EXPECT_EQ(ToUtf8(L"\xD83D\xDE00\xDE00"), "\xF0\x9F\x98\x80\xEF\xBF\xBD") << "a pair, then half of one";
    EXPECT_EQ(ToUtf8(L"\xFFFF"), "\xEF\xBF\xBF");

    // An overlong form or an encoded surrogate gives one replacement character for the whole
    // sequence, and a bad lead byte leaves the next character alone. A sequence cut off by the end
    // of the text vanishes. Characters beyond 16 bits become a surrogate pair.
    struct {
        const char* bytes;
        std::wstring text;
    } cases[] = {
        {"\xC3\xA9", L"\u00E9"},
        {"\xC3"
         "A",
            L"\uFFFD"
            "A"},
        {"\xE0\x80\x80", L"\uFFFD"},
        {"\xED\xA0\x80", L"\uFFFD"},
        {"a\xE2\x82", L"a"},
        {"\xFF"
         "b",
            L"\uFFFD"
            "b"},
        {"\xF0\x9F\x98\x80", {wchar_t(0xD83D), wchar_t(0xDE00)}},
    };
    for (const auto& [bytes, text] : cases) EXPECT_EQ(FromUtf8(bytes), text) << bytes;
}

TEST(StringUtil, ReplacesAndSplits) {
    EXPECT_EQ(Replace(L"aaaa", L"aa", L"b"), L"bb");
    // Inserted text isn't searched again, or this would never end.
    EXPECT_EQ(Replace(L"a", L"a", L"aa"), L"aa");
    EXPECT_EQ(Replace(L"a", L"", L"x"), L"a");
    EXPECT_EQ(Split(L"a,,b,", L','), (std::vector<std::wstring>{L"a", L"", L"b", L""}));
    EXPECT_EQ(Split(L"", L','), std::vector<std::wstring>{L""});

    // Tokenize skips runs of separators, where Split keeps the empty parts, and makes the position
    // negative after the last token.
    int position = 0;
    std::vector<std::wstring> tokens;
    while (position >= 0) tokens.push_back(Tokenize(L"a  b c", L" ", position));
    EXPECT_EQ(tokens, (std::vector<std::wstring>{L"a", L"b", L"c"}));

    const wchar_t* text = L"One Two";
    EXPECT_EQ(FindNoCase(text, L"tWO"), text + 4);
    EXPECT_EQ(FindNoCase(text, L""), nullptr);
}

TEST(StringUtil, ReadsVectors) {
    EXPECT_EQ(ToVector3(L"  ( 3 ,4,5)"), (Math::Vector3{3, 4, 5}));
    // Reading is all or nothing only without the bracket; here 100 is kept, but y stays 0 although
    // a 5 is there.
    EXPECT_EQ(ToVector3(L"(1e2, 5)"), (Math::Vector3{100, 0, 0}));
    EXPECT_EQ(ToVector2(L"(1 2)"), (Math::Vector2{1, 0}));
    EXPECT_EQ(ToVector2(L"1, 2"), Math::Vector2{});
    // Sixteen numbers fill the matrix row by row, and the seventeenth is ignored.
    EXPECT_EQ(ToMatrix4(L"(1,2,3,4,5,6,7,8,9,10,11,12,13,14,15,16,17)").m[3][3], 16);
}

TEST(StringUtil, Trims) {
    for (auto [given, trimmed] : {std::pair(L"\t a b \r\n", L"a b"), {L" \n", L""}, {L"", L""}}) {
        std::wstring text = given;
        Trim(text);
        EXPECT_EQ(text, trimmed);
    }
}

}
