/*
 * Draws the same 2000 sprites through the engine, one call each, and through bare OpenGL, one call
 * for all. Both sides work out the places and vertices anew in each frame, so that this work
 * counts for both.
 */
#include "bench/Bench.h"
#include "bench/Engine.h"

namespace Kesk::Bench {

using namespace Kesk::Graphics;

namespace {

constexpr int SpriteCount = 2000;

// Spread out, but the same in each frame and within the window: sprite 30 gets x = 1110 % 976 =
// 134 and y = 2730 % 720 = 570.
Math::Rect GetPlace(int sprite) {
    float x = float(sprite * 37 % (Width - 48)), y = float(sprite * 91 % (Height - 48));
    return {x, y, x + 48, y + 48};
}

// Through the whole engine, each with a call of its own.
class Sprites : IRasterizer::IQueueListener {
public:
    // The temporary texels live until CreateTexture has returned. A row has 32 * 4 = 128 bytes.
    explicit Sprites(IGraphics& graphics)
        : graphics(graphics),
          texture(graphics.CreateTexture(
              {.width = 32, .height = 32, .mipLevels = 1, .pixels = {MakeTexels().data(), 32, 32, 128}})),
          material(graphics.GetMaterial(L"Shaders/GUI/Materials.xml|Sprite")) {
        graphics.GetRasterizer().AddQueueListener(this);
    }

private:
    void OnRenderQueue() override {
        for (int i = 0; i < SpriteCount; ++i)
            graphics.GetRender().Draw(
                {.quads = Vertex::MakeQuad(GetPlace(i)), .material = material, .texture = texture});
    }

    IGraphics& graphics;
    com_ptr<ITexture> texture;
    com_ptr<IMaterial> material;
};

}

void CompareSprites() {
    Engine engine;
    Sprites sprites(*engine.graphics);
    BareWindow bare;
    std::vector<Vertex::PositionColorTexture2> quads;
    auto drawBare = [&] {
        quads.clear();
        for (int i = 0; i < SpriteCount; ++i)
            for (const auto& vertex : Vertex::MakeQuad(GetPlace(i))) quads.push_back(vertex);
        bare.Draw(quads);
    };
    Print("2000 sprites: the engine to bare OpenGL", CompareMedians([&] { engine.Draw(); }, drawBare), "at most 1.3");
}

}
