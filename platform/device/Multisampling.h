#pragma once

#include <cstdint>

namespace Kesk {

// Anti-aliasing: what is drawn into one framebuffer goes to a stand-in with several samples for each pixel, and comes
// back when it is read. The stand-in ends with its context.
class Multisampling {
public:
    // Without samples the former one just ends.
    void StandInFor(uint32_t framebuffer, int width, int height, int samples);
    bool IsOn() const { return standIn; }

    // False, and nothing is bound, for any other framebuffer.
    bool BindForDrawing(uint32_t framebuffer, bool withDepth);

    // Brings the framebuffer up to date, if it is the one. The bindings stay.
    void Resolve(uint32_t framebuffer) const;

private:
    enum { Color, Depth };

    uint32_t original = 0, standIn = 0, buffers[2] = {};
    int width = 0, height = 0;
};

}
