/*
 * Checks that two ciphers with the same key undo each other however the stream is cut, here into
 * 1001 and 1999 bytes against pieces of 100.
 */
#include "net/protocol/StreamCipher.h"

#include <gtest/gtest.h>

namespace Kesk::Net {

TEST(StreamCipherTest, TheOtherEndReadsEveryByteWhateverThePieces) {
    std::vector<std::byte> plain(3000), data;
    for (size_t i = 0; i < plain.size(); ++i) plain[i] = std::byte(i / 7);
    data = plain;
    uint32_t key = 0xFFFFFF00; // runs over the end of the counter
    StreamCipher encrypt(true, key), decrypt(false, key);
    encrypt.Transform(std::span(data).first(1001));
    encrypt.Transform(std::span(data).subspan(1001));
    size_t same = 0;
    for (size_t i = 0; i < data.size(); ++i) same += data[i] == plain[i];
    // By chance about one byte in 256 stays the same, some 12 of 3000.
    EXPECT_LT(same, 100);
    for (size_t i = 0; i < data.size(); i += 100) decrypt.Transform(std::span(data).subspan(i, 100));
    EXPECT_EQ(data, plain);
}

}
