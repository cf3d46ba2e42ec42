#pragma once

#include "base/Math.h"

namespace Kesk::Vorxen::Display {

// A plane that pictures are laid into: x to the right, y down.
struct Plane {
    Math::Vector3 origin, right, down;

    Math::Vector3 At(float x, float y) const { return origin + right * x + down * y; }
    Plane Scaled(float x, float y) const { return {origin, right * x, down * y}; }
    Plane Turned(Math::Vector2 towards) const {
        return {origin, right * towards.x + down * towards.y, down * towards.x - right * towards.y};
    }

    static Plane Flat(Math::Vector3 at) { return {{at.x, 0, at.z}, {1, 0, 0}, {0, 0, -1}}; }
};

// Looks from its position at its target. The farther it is, the more is seen.
class ICamera {
public:
    // Of the height that is seen at the target.
    static constexpr float EyeDistance = 1.608f;

    ICamera() { Place({0, 160, -160}, {}); }

    void Place(Math::Vector3 eye, Math::Vector3 target);
    Math::Vector3 GetPosition() const { return eye; }
    Math::Vector3 GetTarget() const { return target; }
    void SetAspectRatio(float widthByHeight) { aspect = widthByHeight; }

    // Without perspective all things are as large as at the target.
    void SetProjectionMode(bool orthographic) { perspective = !orthographic; }

    // Where the target is seen, from -1 at the bottom to 1 at the top.
    void SetTargetHeight(float inPicture) { targetHeight = inPicture; }
    float GetTargetHeight() const { return targetHeight; }

    Math::Matrix4 GetMatrix() const;
    float GetDepth(Math::Vector3 point) const { return Math::Dot(point - eye, forward); }

    // How many units the picture is wide and high where the point is.
    Math::Vector2 GetSeenSize(Math::Vector3 point) const;

    // As fractions of the picture, from its upper left; z is the depth.
    Math::Vector3 Project(Math::Vector3 point) const;

    // Whether anything within this reach of the point is in the picture.
    bool Sees(Math::Vector3 point, float reach) const;

    // Parallel to the screen, in units.
    Plane Facing(Math::Vector3 at) const { return {at, right, up * -1}; }

    // The same with x along a direction on the ground; what points left is mirrored, not upside down.
    Plane Aiming(Math::Vector3 at, Math::Vector3 direction) const;

private:
    Math::Vector3 eye, target, right, up, forward;
    float aspect = 1, targetHeight = -0.6f;
    bool perspective = true;
};

}
