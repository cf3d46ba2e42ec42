/*
 * Gives the graphics tests one engine and a way to draw a frame from a function. The fixture
 * registers itself as a queue listener; DrawFrame stores the function and renders, and the
 * rasterizer calls back into OnRenderQueue, which runs it. The engine outlives the single test, so
 * the destructor has to take the listener out again.
 */
#pragma once

#include "graphics/Adapter.h"
#include "graphics/FrameDriver.h"
#include "graphics/IRender.h"
#include "platform/device/D3DX.h"
#include "platform/window/Window.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Screen.h"
#include "tests/support/Support.h"

#include <functional>
#include <gtest/gtest.h>

namespace Kesk::Graphics {

// The engine in a window of 1024 x 768; each test draws its frames with a function.
class GraphicsTest : public testing::Test, IRasterizer::IQueueListener {
protected:
    GraphicsTest() { graphics.GetRasterizer().AddQueueListener(this); }
    ~GraphicsTest() override { graphics.GetRasterizer().RemoveQueueListener(this); }

    static IGraphics& GetGraphics() {
        static Platform::Window window(L"graphics", 1024, 768);
        // Built by the first test that asks. The window is declared before it and is therefore
        // destroyed after it.
        static com_ptr<IGraphics> graphics = [] {
            Resource::ResourceInstance().AddSearchPath((Tests::SourceFolder() / "data").wstring());
            Adapter& adapter = Config2::Instance().GetAdapter(0);
            adapter.ApplyProfile(4);
            adapter.SetProperty(L"FullScreen", 0);
            adapter.SetProperty(L"FSAALevel", 0);
            adapter.SetProperty(L"LockToRefreshRate", 0);
            return CreateGraphics(adapter, window);
        }();
        return *graphics;
    }

    void DrawFrame(std::function<void()> newContent) {
        // Stays set after the frame, so a later RenderFrame draws it again, and what it refers to
        // must still exist then.
        content = std::move(newContent);
        FrameDriver driver(graphics);
        // A failure here leaves DrawFrame but not the test that called it.
        ASSERT_TRUE(graphics.GetRasterizer().RenderFrame(true));
    }

    // Of the last frame, as 0xAARRGGBB.
    uint32_t GetPixel(int x, int y) {
        return graphics.GetDevice()->GetRenderTarget()->ReadPixels()[y * graphics.GetBackBufferInfo().width + x];
    }

    // Must stay ahead of render and sprite, which are initialised from it.
    IGraphics& graphics = GetGraphics();
    IRender& render = graphics.GetRender();
    com_ptr<IMaterial> sprite = graphics.GetMaterial(L"Shaders/GUI/Materials.xml|Sprite");

private:
    void OnRenderQueue() override {
        if (content) content();
    }

    std::function<void()> content;
};

}
