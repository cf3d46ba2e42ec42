/*
 * Holds the MD5 digest to published values and to its own results for split input, then takes a
 * text through Encrypt and Decrypt with the right and the wrong key.
 */
#include "base/Exception.h"
#include "base/cryption/Encrypt.h"
#include "base/cryption/MD5.h"

#include <gtest/gtest.h>

namespace Kesk::Cryption {

TEST(MD5, GivesThePublishedDigests) {
    EXPECT_EQ(StringUtil::GetMD5String(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(StringUtil::GetMD5String("abc"), "900150983cd24fb0d6963f7d28e17f72");
    // Wide characters are hashed as two bytes, low byte first, without the closing zero.
    EXPECT_EQ(MD5(L"a").ToHexString(), StringUtil::GetMD5String(std::string("a\0", 2)));
}

TEST(MD5, TakesPiecesUntilItEnds) {
    std::string message(193, 'x');
    MD5 digest;
    // The pieces end at bytes 1, 64, 128 and 193, so a 64-byte block is filled exactly, passed
    // whole and overrun by one.
    for (size_t begin = 0; size_t length : {1, 63, 64, 65}) digest.AddData(&message[begin], length), begin += length;
    EXPECT_EQ(digest.ToHexString(), StringUtil::GetMD5String(message));

    EXPECT_THROW(digest.AddData("x", 1), Exception);
    digest.EndData();
    EXPECT_EQ(digest.ToHexString(), StringUtil::GetMD5String(message));
}

TEST(Encrypt, OpensWithItsKeyOnly) {
    std::string text = "account=1&name=\xB0\xA1";
    std::wstring sealed = Encrypt(text, "Some Key");
    EXPECT_EQ(sealed.find_first_not_of(L"0123456789abcdef"), sealed.npos);
    EXPECT_NE(sealed, Encrypt(text, "Some Key"));
    EXPECT_EQ(Decrypt(sealed, "Some Key"), text);
    EXPECT_THROW(Decrypt(sealed, "Other Key"), Exception);

    // The flipped bit gives another digit or a character that is none; both must throw.
    sealed[40] ^= 1;
    EXPECT_THROW(Decrypt(sealed, "Some Key"), Exception);
    EXPECT_THROW(Decrypt(L"account=1", "Some Key"), Exception);
    EXPECT_EQ(Encrypt(text, ""), L"");
}

}
