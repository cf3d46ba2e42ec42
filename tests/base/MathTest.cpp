/*
 * Checks that a matrix times its inverse is the identity, within rounding, and that a matrix
 * without an inverse gives the default Matrix4.
 */
#include "base/Math.h"

#include <gtest/gtest.h>

namespace Kesk::Math {

TEST(Matrix, AnInverseUndoesIt) {
    const Matrix4 matrix{{{0, 2, 0, 0}, {1, 0, 3, 0}, {0, 1, 4, 0}, {5, 6, 7, 1}}};
    const Matrix4 product = matrix * Inverse(matrix);
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) EXPECT_NEAR(product.m[row][column], row == column, 1e-5f);
    EXPECT_EQ(Inverse(Matrix4{{{0, 0, 0, 0}}}), Matrix4()) << "none";
}

}
