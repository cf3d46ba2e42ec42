/*
 * Sets up the engine's graphics in a window of the same size as the bare one, and draws whole
 * frames that end when the drawing is done.
 */
#pragma once

#include "bench/BareWindow.h"
#include "graphics/Adapter.h"
#include "graphics/FrameDriver.h"
#include "graphics/IRender.h"
#include "platform/window/Window.h"
#include "runtime/System.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Bench {

// Our graphics in a window.
struct Engine {
    explicit Engine(bool hasGlow = false) : graphics(Start(hasGlow)) {}

    void Draw() {
        graphics->GetRasterizer().RenderFrame(false);
        FinishDrawing();
    }

    // The order of the members matters: Start needs the window, and the driver and the system need
    // the graphics.
    Platform::Window window{L"bench", Width, Height};
    com_ptr<Graphics::IGraphics> graphics;
    Graphics::FrameDriver driver{*graphics};
    Vorxen::Framework::System system{.render = &graphics->GetRender(), .graphics = graphics.Get()};

private:
    com_ptr<Graphics::IGraphics> Start(bool hasGlow) {
        Resource::ResourceInstance().AddSearchPath(L"data");
        Graphics::Adapter& adapter = Graphics::Config2::Instance().GetAdapter(0);
        adapter.ApplyProfile(3); // without multisampling, like the bare side
        // Set after the profile, so that these values have the last word.
        for (const wchar_t* name : {L"FullScreen", L"LockToRefreshRate"}) adapter.SetProperty(name, 0);
        adapter.SetProperty(L"Glow", hasGlow);
        return CreateGraphics(adapter, window);
    }
};

}
