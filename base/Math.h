#pragma once

#include <cmath>

namespace Kesk::Math {

struct Vector2 {
    float x = 0, y = 0;

    bool operator==(const Vector2&) const = default;
    Vector2 operator+(Vector2 v) const { return {x + v.x, y + v.y}; }
    Vector2 operator-(Vector2 v) const { return {x - v.x, y - v.y}; }
    Vector2 operator*(float factor) const { return {x * factor, y * factor}; }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    bool operator==(const Vector3&) const = default;
    Vector3 operator+(Vector3 v) const { return {x + v.x, y + v.y, z + v.z}; }
    Vector3 operator-(Vector3 v) const { return {x - v.x, y - v.y, z - v.z}; }
    Vector3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    bool operator==(const Vector4&) const = default;
};

inline float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
inline float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
template <class V> float Length(V v) { return std::sqrt(Dot(v, v)); }

// A vector of length 1, or zero when there is no direction.
template <class V> V Normalize(V v) {
    float length = Length(v);
    return length > 0 ? v * (1 / length) : V{};
}

// Stored row by row, for row vectors: the translation is the fourth row.
struct Matrix4 {
    float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    bool operator==(const Matrix4&) const = default;

    void SetXAxis(Vector3 v) { m[0][0] = v.x, m[0][1] = v.y, m[0][2] = v.z; }
    void SetYAxis(Vector3 v) { m[1][0] = v.x, m[1][1] = v.y, m[1][2] = v.z; }
    void SetZAxis(Vector3 v) { m[2][0] = v.x, m[2][1] = v.y, m[2][2] = v.z; }

    Matrix4 operator*(const Matrix4& other) const {
        Matrix4 result;
        for (int row = 0; row < 4; ++row)
            for (int column = 0; column < 4; ++column) {
                float sum = 0;
                for (int i = 0; i < 4; ++i) sum += m[row][i] * other.m[i][column];
                result.m[row][column] = sum;
            }
        return result;
    }
};

inline Vector4 operator*(Vector4 v, const Matrix4& matrix) {
    auto column = [&](int i) {
        return v.x * matrix.m[0][i] + v.y * matrix.m[1][i] + v.z * matrix.m[2][i] + v.w * matrix.m[3][i];
    };
    return {column(0), column(1), column(2), column(3)};
}

inline Matrix4 Translation(Vector3 by) {
    Matrix4 result;
    result.m[3][0] = by.x, result.m[3][1] = by.y, result.m[3][2] = by.z;
    return result;
}

inline Matrix4 Scaling(Vector3 by) {
    Matrix4 result;
    result.m[0][0] = by.x, result.m[1][1] = by.y, result.m[2][2] = by.z;
    return result;
}

// Maps a box in front of the viewer to the screen.
inline Matrix4 OrthoOffCenterLH(float left, float right, float top, float bottom, float nearest, float farthest) {
    Matrix4 result = Scaling({2 / (right - left), 2 / (top - bottom), 1 / (farthest - nearest)});
    result.m[3][0] = (left + right) / (left - right);
    result.m[3][1] = (top + bottom) / (bottom - top);
    result.m[3][2] = nearest / (nearest - farthest);
    return result;
}

// The identity when there is none.
Matrix4 Inverse(const Matrix4& matrix);

// In pixels or as fractions of a picture.
struct Rect {
    float left = 0, top = 0, right = 0, bottom = 0;

    bool operator==(const Rect&) const = default;
    float Width() const { return right - left; }
    float Height() const { return bottom - top; }
};

}
