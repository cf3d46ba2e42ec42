#pragma once

#include "base/Math.h"

#include <cstdint>
#include <optional>

namespace Kesk {

// A value that the device itself gives to a program, if this has a place for it.
template <class T> struct Uniform {
    int place = -1;
    std::optional<T> sent;

    bool Changes(const T& value) {
        if (place < 0 || sent == value) return false;
        sent = value;
        return true;
    }
};

// A linked pair of shaders.
struct ShaderProgram {
    uint32_t program = 0;
    Uniform<Math::Vector2> halfPixel;
    Uniform<Math::Vector2> alphaTest; // comparison and reference
    Uniform<Math::Matrix4> transform;
    Uniform<Math::Vector4> factor;
};

}
