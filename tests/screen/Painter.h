#pragma once

#include "graphics/IRasterizer.h"
#include "tests/screen/GameScreen.h"

#include <functional>

namespace Kesk::Tests {

// Draws over the scene in each frame.
class Painter : Graphics::IRasterizer::IQueueListener {
public:
    Painter(GameScreen& screen, std::function<void()> paint) : screen(screen), paint(std::move(paint)) {
        screen.graphics->GetRasterizer().AddQueueListener(this);
    }
    ~Painter() override { screen.graphics->GetRasterizer().RemoveQueueListener(this); }

private:
    void OnRenderQueue() override { paint(); }

    GameScreen& screen;
    std::function<void()> paint;
};

}
