#include "graphics/FrameDriver.h"

#include "graphics/IRender.h"

namespace Kesk::Graphics {

void FrameDriver::OnRenderFrame() {
    IRender& render = graphics.GetRender();
    IRasterizer& rasterizer = graphics.GetRasterizer();

    // Also after an error, so that the next frame starts afresh.
    struct Frame {
        IRender& render;
        ~Frame() { render.EndFrame(); }
    } frame{render};

    render.BeginQueue();
    render.SetTarget({}, false); // all is drawn from back to front, and a depth buffer costs as much as the picture
    render.Clear({.color = Math::Vector4{0, 0, 0, 1}});
    rasterizer.RunQueueListeners();
    render.SortQueues();
    render.Flush(0, Layer::Labels - 1);
    rasterizer.ApplyGlow(); // on the scene only, so that texts stay readable
    render.Flush(Layer::Labels, Layer::Last);
    render.DrawDebugTexts();
}

}
