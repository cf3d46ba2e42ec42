#pragma once

#include "base/Math.h"
#include "base/com_ptr.h"

namespace Kesk::Vorxen::Display {

class ICharacter;

// A flat veil of colour on the ground, as long as it is held.
class IShape : public ReferenceCounted {
public:
    enum Kind { Circle, Rectangle, Fan };

    // The radii of a circle, half the width and half the length of a rectangle, the radians and the radius of a fan.
    void SetSize(float first, float second) { size = {first, second}; }

    // From the figure that it follows, else in the world.
    void SetPosition(Math::Vector3 to) { position = to; }
    void SetDirection(Math::Vector3 to) { direction = to; }
    void SetColor(Math::Vector3 to) { color = to; }

private:
    friend class IStage;

    IShape(Kind kind, const ICharacter* host) : kind(kind), host(host) {}

    Kind kind;
    const ICharacter* host;
    Math::Vector2 size;
    Math::Vector3 position, direction{0, 0, 1}, color{1, 1, 1};
};

}
