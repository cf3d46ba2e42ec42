#include "base/Math.h"

#include <utility>

namespace Kesk::Math {

Matrix4 Inverse(const Matrix4& matrix) {
    Matrix4 left = matrix, result;
    for (int column = 0; column < 4; ++column) {
        int pivot = column;
        for (int row = column + 1; row < 4; ++row)
            if (std::abs(left.m[row][column]) > std::abs(left.m[pivot][column])) pivot = row;
        if (left.m[pivot][column] == 0) return {};
        std::swap(left.m[pivot], left.m[column]);
        std::swap(result.m[pivot], result.m[column]);

        float scale = 1 / left.m[column][column];
        for (int i = 0; i < 4; ++i) left.m[column][i] *= scale, result.m[column][i] *= scale;
        for (int row = 0; row < 4; ++row) {
            if (row == column) continue;
            float factor = left.m[row][column];
            for (int i = 0; i < 4; ++i) {
                left.m[row][i] -= factor * left.m[column][i];
                result.m[row][i] -= factor * result.m[column][i];
            }
        }
    }
    return result;
}

}
