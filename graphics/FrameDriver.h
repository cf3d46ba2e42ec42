#pragma once

#include "graphics/IGraphics.h"
#include "graphics/IRasterizer.h"

namespace Kesk::Graphics {

// Draws the frames while it lives: what the queue listeners queue, then the glow and debug texts above it.
class FrameDriver : IRasterizer::IFrameListener {
public:
    explicit FrameDriver(IGraphics& graphics) : graphics(graphics) { graphics.GetRasterizer().SetFrameListener(this); }
    ~FrameDriver() override { graphics.GetRasterizer().RemoveFrameListener(this); }
    FrameDriver(const FrameDriver&) = delete;

private:
    void OnRenderFrame() override;

    IGraphics& graphics;
};

}
