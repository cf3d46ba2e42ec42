/*
 * Sets whole frames of the engine against the least that OpenGL needs for something like them: a
 * clear and swap, or one quad over the full window. The first two engines end with their blocks,
 * before the next one starts.
 */
#include "bench/Bench.h"
#include "bench/Engine.h"
#include "bench/Hud.h"

namespace Kesk::Bench {

static double CompareWithQuad(const std::function<void()>& frame) {
    BareWindow bare;
    return CompareMedians(frame, [&] { bare.Draw(MakeQuad({0, 0, Width, Height})); });
}

void CompareFrames() {
    {
        Engine engine;
        BareWindow bare;
        Print("empty frame / bare clear and swap", CompareMedians([&] { engine.Draw(); }, [&] { bare.Draw({}); }),
            "at most 1.5");
    }
    {
        Engine engine(true);
        Print("empty frame with glow / bare full quad", CompareWithQuad([&] { engine.Draw(); }), "at most 1.7");
    }
    Engine engine;
    auto widgets = MirvoCEGUI::CreateMirvoCEGUI(engine.system);
    // Comes after the widget system, to whose screen it adds.
    Hud hud;
    auto frame = [&] {
        hud.Change();
        widgets->Update(1 / 60.0f);
        engine.Draw();
    };
    Print("busy HUD / bare full quad", CompareWithQuad(frame), "at most 0.85");
}

}
