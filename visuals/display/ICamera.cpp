/*
 * Turns the camera's position and target into three axes, and places points in the picture with
 * them. Place sets the axes that all the rest reads. GetMatrix and Project describe the same view,
 * one for drawing and one for calculating, so a change to one needs its match in the other.
 */
#include "visuals/display/ICamera.h"

#include <algorithm>

namespace Kesk::Vorxen::Display {

using Math::Vector2, Math::Vector3;

void ICamera::Place(Vector3 from, Vector3 at) {
    // Looking straight up or down leaves no level direction for the right axis, so the former view
    // stays.
    if (from.x == at.x && from.z == at.z) return;
    eye = from;
    target = at;
    forward = Math::Normalize(at - from);
    right = Math::Normalize(Vector3{forward.z, 0, -forward.x});
    up = Math::Cross(forward, right);
}

Math::Matrix4 ICamera::GetMatrix() const {
    float y = 2 * EyeDistance / (perspective ? 1 : GetDepth(target));
    Math::Matrix4 matrix;
    auto column = [&](int index, Vector3 axis, float constant) {
        matrix.m[0][index] = axis.x;
        matrix.m[1][index] = axis.y;
        matrix.m[2][index] = axis.z;
        matrix.m[3][index] = constant - Math::Dot(eye, axis);
    };
    column(0, right * (y / aspect), 0);
    column(1, up * y, 0);
    column(2, {}, 0.5f);
    column(3, perspective ? forward : Vector3(), perspective ? 0 : 1);
    // Scaled by w, the shift is the same at every depth after the division.
    for (auto& row : matrix.m) row[1] += targetHeight * row[3];
    return matrix;
}

Vector2 ICamera::GetSeenSize(Vector3 point) const {
    // A depth of 160.8 shows 100 units of height. The lower limit of 1 keeps points beside or
    // behind the eye from giving zero or negative sizes.
    float height = std::max(1.0f, GetDepth(perspective ? point : target)) / EyeDistance;
    return {height * aspect, height};
}

Vector3 ICamera::Project(Vector3 point) const {
    Vector2 seen = GetSeenSize(point);
    // At a target height of -0.6 the target lies at 0.5 + 0.3 = 0.8 from the top.
    return {0.5f + Math::Dot(point - eye, right) / seen.x,
        0.5f - targetHeight / 2 - Math::Dot(point - eye, up) / seen.y, GetDepth(point)};
}

bool ICamera::Sees(Vector3 point, float reach) const {
    Vector3 place = Project(point);
    Vector2 seen = GetSeenSize(point);
    return place.z > 1 && std::abs(place.x - 0.5f) < 0.5f + reach / seen.x &&
           std::abs(place.y - 0.5f) < 0.5f + reach / seen.y;
}

Plane ICamera::Aiming(Vector3 at, Vector3 direction) const {
    Vector2 towards = Math::Normalize(Vector2{Math::Dot(direction, right), -Math::Dot(direction, up)});
    // Turning x to the left also turns y upwards; the factor -1 sets it down again.
    return towards == Vector2() ? Facing(at) : Facing(at).Turned(towards).Scaled(1, towards.x < 0 ? -1 : 1);
}

}
