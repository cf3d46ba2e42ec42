#pragma once

#include "base/Math.h"
#include "platform/device/GlContext.h"

// What the files of the device share.
namespace Kesk::DeviceChanges {

// Parts of the state that are sent together.
enum Change : uint32_t {
    Target = 1,
    Viewport = 2,
    Depth = 4,
    Blending = 8,
    Stencil = 16,
    Culling = 32,
    Filling = 64,
    ColorMask = 128,
    Scissor = 256,
    DepthBias = 512,
    VertexFormat = 1024,
    Everything = 2047,
};

// A number that the list lacks means the first entry.
template <size_t N, class T> T FindRow(const T (&list)[N], uint32_t number) { return list[number < N ? number : 0]; }

inline Math::Vector4 ToVector(uint32_t color) {
    auto channel = [&](int shift) { return float(color >> shift & 255) / 255; };
    return {channel(16), channel(8), channel(0), channel(24)};
}

inline void Enable(GLenum capability, bool on) { on ? glEnable(capability) : glDisable(capability); }

}
