/*
 * Checks the random numbers' known first value and range, and the sum of weights after a round
 * trip.
 */
#include "base/Random.h"
#include "base/RandomByPortion.h"
#include "base/serializer/BinaryStream.h"

#include <gtest/gtest.h>

namespace Kesk {

TEST(Random, StaysBelowTheMaximum) {
    // 5489 is the default seed of the standard mt19937, and this is its first output.
    EXPECT_EQ(Random(5489).Next(), 3499211612u);
    Random random;
    std::set<uint32_t> seen;
    for (int i = 0; i < 1000; ++i) seen.insert(random.Next(10, 13));
    EXPECT_EQ(seen, (std::set<uint32_t>{10, 11, 12}));
    EXPECT_EQ(Random::GlobalNext(0, 0), 0u);
}

TEST(RandomByPortion, AddsUpItsWeights) {
    Serializer::BinaryStreamWriter writer;
    writer.Write(L"", RandomByPortion{{1, 2, 3.5f}});
    EXPECT_EQ(Serializer::BinaryStreamReader(writer.Bytes()).Read<RandomByPortion>(L"").total, 6.5f);
}

}
