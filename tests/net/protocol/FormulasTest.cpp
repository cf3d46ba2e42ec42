/*
 * Pins the results of game formulas at the edges where they change: mission ranks, stat factors,
 * turning on the ground plane and world matrices. Vectors are compared by the length of their
 * difference, which leaves room for rounding.
 */
#include "net/protocol/Formulas.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen {

using Math::Vector3;

TEST(Formulas, RanksMissions) {
    struct {
        // Rows are ordered by the sum 100 * life + killedMonsters + combo, which is also printed
        // on failure. A sum of 350 gives rank 0 and 349 rank 1; 250 still gives 3 and 249 gives 4;
        // 131 gives 7 and 130 gives 8.
        int killedMonsters, life, combo, rank;
    } cases[] = {{50, 3, 0, 0}, {49, 3, 0, 1}, {0, 3, 30, 2}, {10, 3, 0, 3}, {250, 0, 0, 3}, {249, 0, 0, 4},
        {30, 2, 0, 5}, {10, 2, 0, 6}, {0, 1, 50, 6}, {31, 1, 0, 7}, {30, 1, 0, 8}, {0, 0, 0, 8}};
    for (auto& [killedMonsters, life, combo, rank] : cases)
        EXPECT_EQ(GetMissionRank(killedMonsters, life, combo), rank) << killedMonsters + 100 * life + combo;
}

TEST(Formulas, ScaleWithSteps) {
    EXPECT_EQ(GetLevelStatFactor(19), 5);
    EXPECT_EQ(GetLevelStatFactor(20), 6);
    EXPECT_EQ(GetLevelStatFactor(60), 7);
    EXPECT_FLOAT_EQ(GetStatMultiplier(1), 1);
    EXPECT_FLOAT_EQ(GetStatMultiplier(7), 1.6f);
    // Steps outside the range get the highest multiplier, 0 as well as 9.
    EXPECT_FLOAT_EQ(GetStatMultiplier(0), 1.7f);
    EXPECT_FLOAT_EQ(GetStatMultiplier(9), 1.7f);
    EXPECT_FLOAT_EQ(float(GetTwelfthFraction(6)), 0.5f);
    EXPECT_FLOAT_EQ(float(GetTwelfthFraction(13)), 1);
    EXPECT_FLOAT_EQ(GetDecreasingRate(1), 0.16f);
}

static void ExpectNear(Vector3 actual, Vector3 expected) { EXPECT_LT(Length(actual - expected), 1e-5f); }

TEST(Formulas, TurnTowardsTheNearerSide) {
    // Each row turns by 10 degrees, given here in radians. Height is dropped: the direction {1, 7,
    // 0} comes out with y = 0. In the last four rows the target lies exactly behind, and the tie
    // goes towards positive z or positive x.
    const float c = std::cos(10 * 0.017453293f), s = std::sin(10 * 0.017453293f);
    struct {
        Vector3 direction, target, result;
    } cases[] = {
        {{1, 0, 0}, {1, 0, 5}, {c, 0, s}},
        {{1, 0, 0}, {1, 0, -5}, {c, 0, -s}},
        {{1, 7, 0}, {-5, 3, 1}, {c, 0, s}},
        {{-1, 0, 0}, {-5, 0, -1}, {-c, 0, -s}},
        {{0, 0, 1}, {-1, 0, -9}, {-s, 0, c}},
        {{0, 0, 1}, {1, 0, 9}, {s, 0, c}},
        {{1, 0, 0}, {-3, 0, 0}, {c, 0, s}},
        {{-1, 0, 0}, {3, 0, 0}, {-c, 0, s}},
        {{0, 0, 1}, {0, 0, -3}, {s, 0, c}},
        {{0, 0, -1}, {0, 0, 3}, {s, 0, -c}},
    };
    for (auto& [direction, target, result] : cases) ExpectNear(RotateTowards(direction, target, 2, 0.5f), result);
    ExpectNear(RotateY({0, 2, 3}, 90), {-3, 2, 0});
}

TEST(Formulas, PlaceObjects) {
    // The second argument is a direction whose length does not scale the object: with {5, 0, 0} a
    // local z of 1 moves the point by just 1 along x.
    auto world = MakeWorldMatrix({10, 20, 30}, {5, 0, 0});
    auto at = [&](float x, float y, float z) {
        auto v = Math::Vector4{x, y, z, 1} * world;
        return Vector3{v.x, v.y, v.z};
    };
    ExpectNear(at(0, 0, 1), {11, 20, 30});
    ExpectNear(at(0, 1, 0), {10, 21, 30});
    ExpectNear(at(1, 0, 0), {10, 20, 29});
}

}
