/*
 * Draws frames with the glow that bright things in the scene get. The first test measures it: a
 * bright quad must light its surroundings on all four sides, without reaching far and without
 * touching the label layer. The second puts sprites, blended sprites, outlined texts and debug
 * text into one picture and saves it; it checks that the saving works, not what the picture shows.
 */
#include "tests/graphics/GraphicsTest.h"

namespace Kesk::Graphics {

using Vertex::MakeQuad;

TEST_F(GraphicsTest, SpreadsWhatIsBrightBothWaysAndCoversNothing) {
    com_ptr<IMaterial> solid = graphics.GetMaterial(L"Shaders/GUI/Materials.xml|Solid");
    DrawFrame([&] {
        render.Draw({.quads = MakeQuad({0, 0, 1024, 768}, 0xFF202020), .material = solid, .layer = Layer::Scene});
        render.Draw({.quads = MakeQuad({400, 300, 600, 500}), .material = solid, .layer = Layer::Scene + 1});
        render.Draw({.quads = MakeQuad({700, 100, 900, 200}), .material = solid, .layer = Layer::Labels});
    });
    // The points lie five or six pixels outside the bright quad, left, right, above and below.
    // Their blue part starts at 0x20 from the backdrop and must rise above 0x30.
    for (auto [x, y] : {std::pair(394, 400), {606, 400}, {500, 295}, {500, 505}})
        EXPECT_GT(GetPixel(x, y) & 255, 0x30u) << x << ", " << y;
    // A hundred pixels from the quad, the backdrop must be exactly as it was painted.
    EXPECT_EQ(GetPixel(300, 400), 0xFF202020);
    // Six pixels beside the quad in the Labels layer, which is just as bright but must not glow.
    EXPECT_EQ(GetPixel(694, 150), 0xFF202020) << "texts stay readable";
}

// Leaves a picture for people to look at.
TEST_F(GraphicsTest, DrawsASceneWithSpritesTextsBlendingAndGlow) {
    com_ptr<ITexture> backdrop = graphics.GetTexture(L"ui2/Images/HallBackdrop.png");
    com_ptr<ITexture> portraits = graphics.GetTexture(L"ui2/Images/Mirvo.png");
    com_ptr<IMaterial> add = graphics.GetMaterial(L"Shaders/GUI/Materials.xml|SpriteAdd");
    com_ptr<IMaterial> solid = graphics.GetMaterial(L"Shaders/GUI/Materials.xml|Solid");

    FontInfo title{
        .FontName = L"NanumGothic", .Size = 40, .Color = {1, 0.9f, 0.5f, 1}, .OutlineColor = {0.2f, 0.1f, 0, 1}};
    title.OutlineWidth = 4;
    title.Bold = title.Outline = title.Shadow = title.MultiColor = title.RenderOutlineFirst = true;
    title.ShadowOffset = {3, 3};
    com_ptr<IText> heading = graphics.CreateTextWriter(title)->CreateText(L"한글 시험 Mirvo", AlignCenter);

    FontInfo plain{.FontName = L"NanumGothic", .Size = 16};
    plain.OutlineColor = {0, 0, 0, 1};
    plain.Outline = true;
    com_ptr<ITextWriter2> writer = graphics.CreateTextWriter2(plain);
    std::wstring story = L"The quick brown fox jumps over the lazy dog.\n다람쥐 헌 쳇바퀴에 타고파. 0123456789";
    com_ptr<IText2> glyphs = writer->CreateSharedText(story);

    DrawFrame([&] {
        render.Draw({.quads = MakeQuad({0, 0, 1024, 768}), .material = sprite, .texture = backdrop});
        for (int i = 0; i < 8; ++i) {
            // The cells in the picture are 96 pixels wide and start 98 apart, from pixel 1: the
            // second one begins at 99. On the screen the eighth sprite ends at 60 + 7 * 116 + 96 =
            // 968, still inside the window.
            float x = float(60 + i * 116), u = float(1 + i * 98) / 1024;
            // Takes 28 from the alpha for each sprite and leaves the colour alone: 255, 227, and
            // so on down to 59 for the eighth.
            uint32_t fading = 0xFFFFFFFF - (0x1C000000u * i);
            Math::Rect source{u, 1.f / 512, u + 96.f / 1024, 97.f / 512};
            render.Draw(
                {.quads = MakeQuad({x, 300, x + 96, 396}, fading, source), .material = sprite, .texture = portraits});
            render.Draw(
                {.quads = MakeQuad({x, 420, x + 96, 516}, fading, source), .material = add, .texture = portraits});
        }
        render.Draw({.quads = MakeQuad({100, 600, 924, 700}, 0xA0000040), .material = solid});
        Math::Matrix4 place = Math::Translation({512, 60, 0});
        render.DrawObject(*heading, {.material = sprite, .world = &place});
        place = Math::Translation({120, 612, 0});
        render.DrawObject(glyphs->Layout(story, 0, 0xFFFFFFFF, 780), {.material = sprite, .world = &place});
        render.DebugText(10, 10, L"debug text");
    });
    auto picture = Tests::PictureFolder() / "graphics-scene.png";
    EXPECT_EQ(D3D_OK, D3DXSaveTextureToFile(picture.wstring(), *graphics.GetDevice()->GetRenderTarget()));
}

}
