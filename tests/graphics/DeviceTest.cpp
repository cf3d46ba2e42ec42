/*
 * Takes the device through a loss and checks that the same drawing function then gives the same
 * pixels. The textures and the text are made once, before the loss, and used again after it
 * without being fetched anew. In between, RenderFrame meets a device that is lost, one that may be
 * reset, and a reset that fails, before a last try succeeds.
 */
#include "tests/graphics/GraphicsTest.h"

namespace Kesk::Graphics {

using Vertex::MakeQuad;

TEST_F(GraphicsTest, DrawsTheSamePictureAfterTheDeviceWasLost) {
    struct Listener : IGraphics::IDeviceListener {
        void OnDeviceReset(bool sizeChanged) override { ++(sizeChanged ? resized : kept); }
        int resized = 0, kept = 0;
    } listener;
    graphics.AddDeviceListener(&listener);

    com_ptr<ITexture> backdrop = graphics.GetTexture(L"ui2/Images/HallBackdrop.png");
    com_ptr<ITexture> target = graphics.CreateTexture({128, 128, 1, ITexture::Usage::RenderTargetWithDepth});
    com_ptr<IText> text = graphics.CreateTextWriter({.FontName = L"Arial", .Size = 30})->CreateText(L"lost");
    auto draw = [&] {
        render.BeginSubQueue(target, {.layer = Layer::Textures});
        render.QueueClear({}, {.color = Math::Vector4{0, 1, 0, 1}});
        render.EndSubQueue();
        render.Draw({.quads = MakeQuad({0, 0, 1024, 768}), .material = sprite, .texture = backdrop});
        render.Draw({.quads = MakeQuad({0, 0, 128, 128}), .material = sprite, .texture = target});
        render.DrawObject(*text, {.material = sprite});
    };
    auto getPicture = [&] { return graphics.GetDevice()->GetRenderTarget()->ReadPixels(); };
    DrawFrame(draw);
    auto before = getPicture();
    // Lies inside the 128 x 128 quad that shows the target, so green proves that the sub-queue was
    // drawn as well.
    EXPECT_EQ(GetPixel(100, 100), 0xFF00FF00);

    graphics.GetDevice()->SimulateLoss(D3DERR_DEVICELOST);
    EXPECT_FALSE(graphics.GetRasterizer().RenderFrame(true));
    graphics.GetDevice()->SimulateLoss(D3DERR_DEVICENOTRESET);
    EXPECT_FALSE(graphics.GetRasterizer().RenderFrame(false)) << "only when asked to";
    // No screen mode has the index -1, which makes the reset fail with an exception.
    graphics.GetAdapter().SetActiveScreenMode(-1);
    EXPECT_ANY_THROW(graphics.GetRasterizer().RenderFrame(true));
    graphics.GetAdapter().SetActiveScreenMode(0); // the next try goes well
    DrawFrame(draw);
    EXPECT_TRUE(before == getPicture());
    // The failed try told the listener nothing; the one call comes from the reset that went well,
    // with the size unchanged.
    EXPECT_EQ(listener.kept, 1);
    EXPECT_EQ(listener.resized, 0);
    graphics.RemoveDeviceListener(&listener);
}

}
