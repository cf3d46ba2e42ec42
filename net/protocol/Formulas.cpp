/*
 * Computes mission ranks and the vectors and matrices for facing and turning, with y as the
 * vertical axis. Both public turns convert degrees to radians and end in one shared rotation. No
 * function keeps state.
 */
#include "net/protocol/Formulas.h"

namespace Kesk::Vorxen {

using namespace Math;

static constexpr double RadiansPerDegree = 0.017453293f;

// Counts the thresholds above the score: 50 kills, life 2 and combo 10 give 26000, which is below
// three of them, so the rank is 3.
int GetMissionRank(int killedMonsters, int life, int combo) {
    int score = (killedMonsters + 100 * life + combo) * 100;
    constexpr int lowestOfRank[] = {35000, 33001, 31001, 25000, 23001, 21001, 15000, 13001};
    return int(std::ranges::count_if(lowestOfRank, [&](int lowest) { return score < lowest; }));
}

Vector3 GetDirection(int digit) {
    if (digit < 1 || digit > 9) return {};
    return Normalize(Vector3{float((digit - 1) % 3 - 1), 0, float((digit - 1) / 3 - 1)});
}

// Positive angles turn x towards z: (1, 0, 0) by 90 degrees becomes (0, 0, 1).
static Vector3 Rotate(Vector3 v, double radians) {
    auto cosine = float(std::cos(radians)), sine = float(std::sin(radians));
    return {cosine * v.x - sine * v.z, v.y, sine * v.x + cosine * v.z};
}

Vector3 RotateY(Vector3 vector, int degrees) { return Rotate(vector, degrees * RadiansPerDegree); }

Vector3 RotateTowards(Vector3 direction, Vector3 target, uint16_t rate, float seconds) {
    const float left = direction.x * target.z, right = direction.z * target.x;
    bool isLeft = left > right;
    // Opposite vectors have no nearer side, so the direction decides: from +z or -x the angle is
    // negative, otherwise positive.
    if (left == right && direction.x * target.x + direction.z * target.z < 0) // right behind
        isLeft = !(direction.x == 0 && direction.z > 0) && !(direction.z == 0 && direction.x < 0);
    double angle = 10 * rate * seconds * RadiansPerDegree;
    return Rotate({direction.x, 0, direction.z}, isLeft ? angle : -angle);
}

Matrix4 MakeWorldMatrixWithUp(Vector3 position, Vector3 direction, Vector3 up) {
    Vector3 z = Normalize(direction), x = Normalize(Cross(up, z));
    Matrix4 world = Translation(position);
    world.SetXAxis(x);
    // Derived from the other two axes, so up need not be perpendicular to the direction, but it
    // must not be parallel to it.
    world.SetYAxis(Cross(z, x));
    world.SetZAxis(z);
    return world;
}

Matrix4 MakeWorldMatrix(Vector3 position, Vector3 direction) {
    return MakeWorldMatrixWithUp(position, direction, {0, 1, 0});
}

}
