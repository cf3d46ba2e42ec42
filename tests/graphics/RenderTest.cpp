/*
 * Checks the path from a queued draw to the pixels: sorting by layer and depth, targets, matrices,
 * buffers, the merging of draws and the recovery from errors. Most tests queue their content
 * inside DrawFrame and look at pixels after it returns, where the colour says which draw came last
 * or where it landed. Two tests leave DrawFrame out and take the steps by hand: begin a queue,
 * fill it, sort, flush and end the frame.
 */
#include "graphics/implementation/direct3d9/Device.h"
#include "tests/graphics/GraphicsTest.h"

namespace Kesk::Graphics {

using Vertex::MakeQuad;

constexpr uint32_t Red = 0xFFFF0000, Green = 0xFF00FF00, Blue = 0xFF0000FF;

class RenderTest : public GraphicsTest {
protected:
    // Sets quads and material itself, so the call passed in carries just the rest, such as layer,
    // depth or matrices.
    void Fill(uint32_t color, DrawCall call = {}, Math::Rect at = {0, 0, 100, 100}) {
        auto quad = MakeQuad(at, color);
        call.quads = quad;
        call.material = solid;
        render.Draw(call);
    }

    // Looks at what the device has counted when the frame is nearly drawn.
    IDirect3DDevice9::Statistics Count(const std::function<void()>& content) {
        IDirect3DDevice9::Statistics result;
        DrawFrame([&] {
            content();
            // Runs while the frame is drawn, after the content of the lower layers, and has
            // written result by the time DrawFrame returns.
            render.QueueDrawing(
                {.layer = Layer::Last}, [&](IDirect3DDevice9& device) { result = device.GetStatistics(); });
        });
        return result;
    }

    com_ptr<IMaterial> solid = graphics.GetMaterial(L"Shaders/GUI/Materials.xml|Solid");
};

TEST_F(RenderTest, DrawsInOrder) {
    // Green has to end on top in every case. Where layers or depths differ, it is queued first or
    // in the middle, so that plain call order would fail: layer 130 is drawn after 120, and depth
    // 0.5 after 0.25.
    struct {
        const char* name;
        std::function<void()> draw;
    } cases[] = {
        {"as called", [&] { Fill(Red), Fill(Green); }},
        {"by layer", [&] { Fill(Green, {.layer = 130}), Fill(Red, {.layer = 120}); }},
        {"by depth", [&] { Fill(Green, {.depth = 0.5f}), Fill(Red, {.depth = 0.25f}); }},
        {"a clear in its place",
            [&] {
                Fill(Red, {.layer = 120});
                Fill(Green, {.layer = 140});
                // Queued last but drawn between the two fills: it wipes out the red of layer 120
                // and is itself covered by the green of 140.
                render.QueueClear({.layer = 130}, {.color = Math::Vector4{0, 0, 1, 1}});
            }},
        {"somebody's own drawing",
            [&] {
                Fill(Red);
                render.QueueDrawing(
                    {.layer = 200}, [](IDirect3DDevice9& device) { device.Clear(D3DCLEAR_TARGET, Green, 0, 0); });
            }},
    };
    for (const auto& [name, draw] : cases) {
        DrawFrame(draw);
        EXPECT_EQ(GetPixel(50, 50), Green) << name;
    }
    EXPECT_EQ(GetPixel(99, 99), Green);
}

TEST_F(RenderTest, CoversExactlyItsPixels) {
    // The right and lower edges don't belong to the quad, which leaves columns 10 and 11 and rows
    // 20 to 22. The four points checked below lie one pixel outside each side.
    DrawFrame([&] { Fill(Red, {}, {10, 20, 12, 23}); });
    EXPECT_EQ(GetPixel(10, 20), Red);
    EXPECT_EQ(GetPixel(11, 22), Red);
    for (auto [x, y] : {std::pair(9, 20), {12, 20}, {10, 19}, {10, 23}})
        EXPECT_EQ(GetPixel(x, y), 0xFF000000u) << x << ' ' << y;
}

TEST_F(RenderTest, DrawsIntoTexturesInBetween) {
    com_ptr<ITexture> target = graphics.CreateTexture({64, 64, 1, ITexture::Usage::RenderTarget});
    DrawFrame([&] {
        Fill(Red);
        render.BeginSubQueue(target, {.layer = Layer::Textures});
        // The size follows the queue that is open, and goes back to that of the window once the
        // sub-queue ends.
        EXPECT_EQ(render.GetTargetSize(), (Math::Vector2{64, 64}));
        render.QueueClear({}, {.color = Math::Vector4{0, 0, 1, 1}});
        Fill(Green, {}, {0, 0, 32, 64});
        render.EndSubQueue();
        EXPECT_EQ(render.GetTargetSize(), (Math::Vector2{1024, 768}));
        render.Draw({.quads = MakeQuad({200, 0, 264, 64}), .material = sprite, .texture = target});
    });
    EXPECT_EQ(GetPixel(50, 50), Red);
    // The target is shown from x = 200 on, so this is its column 10, in the green half. The next
    // point is column 50, where just the blue clear has been.
    EXPECT_EQ(GetPixel(210, 10), Green);
    EXPECT_EQ(GetPixel(250, 10), Blue);
}

TEST_F(RenderTest, GivesATextureToOneDrawOnly) {
    uint32_t green = Green;
    com_ptr<ITexture> texture =
        graphics.CreateTexture({.width = 1, .height = 1, .mipLevels = 1, .pixels = {&green, 1, 1, 4}});
    DrawFrame([&] {
        render.Draw({.quads = MakeQuad({0, 0, 9, 9}), .material = sprite, .texture = texture});
        // Names no texture. If the one before stayed bound, its green would show instead of the
        // plain red of the vertices.
        render.Draw({.quads = MakeQuad({10, 0, 19, 9}, Red), .material = sprite});
    });
    EXPECT_EQ(GetPixel(5, 5), Green);
    EXPECT_EQ(GetPixel(15, 5), Red);
}

TEST_F(RenderTest, DrawsAQueueOnAnotherTarget) {
    com_ptr<ITexture> target = graphics.CreateTexture({32, 32, 1, ITexture::Usage::RenderTargetWithDepth});
    target->Recreate({64, 64, 1, ITexture::Usage::RenderTarget}); // without the depths of the former size
    // Opened without a target; where it is drawn is decided by SetTarget before the flush.
    render.BeginQueue();
    Fill(Green, {}, {0, 0, 1024, 768});
    render.SortQueues();
    render.SetTarget(target);
    render.Flush(0, Layer::Last);
    render.EndFrame();
    // The last pixel is the lower right corner, so the drawing has reached the whole of the new 64
    // x 64 size.
    EXPECT_EQ(target->GetD3DTexture().ReadPixels().back(), Green);
}

TEST_F(RenderTest, DrawsAQueueIntoAPartOfItsTarget) {
    com_ptr<ITexture> target = graphics.CreateTexture({64, 64, 1, ITexture::Usage::RenderTarget});
    render.BeginQueue(target, D3DVIEWPORT9{0, 0, 16, 64}, 1);
    Fill(Green, {}, {0, 0, 1024, 768});
    render.SortQueues();
    render.Flush(0, Layer::Last);
    // The same queue is flushed a second time, into the right strip, without being filled or
    // sorted again.
    render.SetTarget(target, true, {48, 0, 16, 64});
    render.Flush(0, Layer::Last);
    render.EndFrame();
    std::vector<uint32_t> pixels = target->GetD3DTexture().ReadPixels();
    // All four are in the top row: the strips cover columns 0 to 15 and 48 to 63, and what lies
    // between keeps its zeros.
    EXPECT_EQ((std::vector{pixels[15], pixels[16], pixels[47], pixels[48]}), (std::vector{Green, 0u, 0u, Green}));
}

TEST_F(RenderTest, CountsTheCommandsOfALayer) {
    render.SetLayerValue(130, 7);
    // The second frame has fewer commands than the first, so a count that isn't started anew would
    // give 3 instead of 1.
    for (int count : {2, 1})
        DrawFrame([&] {
            for (int i = 0; i < count; ++i) Fill(Red, {.layer = 130});
            render.CountLayerItems();
            EXPECT_EQ(render.GetLayerEntry(130).count, count);
        });
    EXPECT_EQ(render.GetLayerEntry(130).value, 7) << "counting keeps it";
    EXPECT_EQ(render.GetLayerEntry(131).count, 0);
}

TEST_F(RenderTest, MovesThingsByTheirMatrices) {
    Math::Matrix4 right = Math::Translation({200, 0, 0});
    DrawFrame([&] {
        Fill(Red, {.world = &right});
        render.PushMatrix(4 * 3, Math::Translation({400, 0, 0}));
        Fill(Green);
        render.PopMatrix(4 * 3);
        // With these transforms the corners are fractions of the screen: 0.9 is about x = 922 and
        // y = 691, so the quad covers the point (1000, 750).
        Fill(Blue, {.transforms = 2}, {0.9f, 0.9f, 1, 1});
        render.PopMatrix(4 * 3); // the last one stays
        EXPECT_EQ(render.TopMatrix(4 * 3), Math::Matrix4());
    });
    // The fill covers 0 to 100, so its middle at 50 moves to 250 by the call's own matrix, and to
    // 450 by the pushed one.
    EXPECT_EQ(GetPixel(250, 50), Red);
    EXPECT_EQ(GetPixel(450, 50), Green);
    EXPECT_EQ(GetPixel(1000, 750), Blue);
    EXPECT_EQ(GetPixel(50, 50), 0xFF000000u);
}

TEST_F(RenderTest, DrawsBuffersOfAllKinds) {
    using V = Vertex::PositionColor;
    com_ptr<IBuffer> fixed = graphics.CreateStaticVertexBuffer(4, sizeof(V), V::FVF, PrimitiveType::TriangleStrip);
    com_ptr<IBuffer> indices = graphics.CreateIndexBuffer(6, PrimitiveType::TriangleList);
    auto write = [](const com_ptr<IBuffer>& buffer, float x, uint32_t color) {
        BufferLock<V> lock(buffer);
        // Writes the corners row by row: upper left, upper right, lower left, lower right. That
        // order makes a quad as a strip; as a list it takes the six indices below.
        for (int i = 0; i < 4; ++i) lock[i] = {x + float(i % 2) * 50, float(i / 2) * 50, 0, color};
    };
    write(fixed, 0, Red);
    std::ranges::copy(std::array{0, 1, 2, 2, 1, 3}, BufferLock<uint16_t>(indices).begin());
    EXPECT_THROW(fixed->Lock(10, 11), Exception);
    EXPECT_THROW(BufferLock<V>(fixed, 0), Exception);
    DrawFrame([&] {
        render.Draw({.buffer = fixed, .material = solid});
        // The queue keeps what nobody else holds.
        com_ptr<IBuffer> dynamic = graphics.CreateVertexBuffer<V>(4, PrimitiveType::TriangleList);
        com_ptr<IBuffer> other = graphics.CreateVertexBuffer<V>(4, PrimitiveType::TriangleList);
        {
            // Both locks end with this block, so the buffers are closed before the draw.
            BufferLock<V> larger(other, 40); // than it was made, and open while another is written
            write(dynamic, 100, Green);
        }
        render.Draw({.buffer = dynamic, .indices = indices, .material = solid});
    });
    // Both points lie near the lower right corner, in the second of the two triangles, and so fail
    // if just the first is drawn.
    EXPECT_EQ(GetPixel(45, 45), Red);
    EXPECT_EQ(GetPixel(145, 45), Green);
}

TEST_F(RenderTest, SendsNothingTwice) {
    // What a frame costs without content, to be subtracted from the counts below.
    auto empty = Count([] {});
    com_ptr<ITexture> picture = graphics.GetTexture(L"ui2/Images/Mirvo.png");
    auto draw = [&](int count) {
        for (int i = 0; i < count; ++i)
            render.Draw({.quads = MakeQuad({0, 0, 9, 9}), .material = sprite, .texture = picture});
    };
    Count([&] { draw(1); }); // a frame begins with the states of the one before
    auto one = Count([&] { draw(1); }), many = Count([&] { draw(500); });
    EXPECT_EQ(one.draws, empty.draws + 1);
    EXPECT_EQ(many.draws, one.draws) << "neighbours are one draw";
    EXPECT_EQ(many.states, one.states);
}

TEST_F(RenderTest, GoesOnAfterAnErrorInAFrame) {
    FrameDriver driver(graphics);
    // The error comes while the queue is being filled. The rest of the test shows that the queue
    // doesn't stay open and that the next frame is drawn as usual.
    EXPECT_THROW(DrawFrame([&] {
        Fill(Red);
        throw Exception(L"an error of a listener");
    }),
        Exception);
    EXPECT_THROW(Fill(Red), Exception) << "no queue is open";
    DrawFrame([&] { Fill(Green); });
    EXPECT_EQ(GetPixel(50, 50), Green);

    EXPECT_THROW(DrawFrame([&] {
        // This error comes later, while the device is drawing, and leaves colour writing switched
        // off. Unless the state is set again, the blue fill of the next frame changes no pixel.
        render.QueueDrawing({.layer = Layer::Widgets}, [](IDirect3DDevice9& device) {
            device.SetRenderState(D3DRS_COLORWRITEENABLE, 0);
            throw Exception(L"an error between changed states");
        });
    }),
        Exception);
    DrawFrame([&] { Fill(Blue); });
    EXPECT_EQ(GetPixel(50, 50), Blue);
}

// The plane through the world's origin becomes the near one.
TEST(Transforms, ClipBehindAPlane) {
    // By itself this projection ignores y in the depth: at z = 2 it gives 2 * 1.1 - 0.11 = 2.09
    // for every height. A depth that changes with y can therefore come just from the clip plane.
    Math::Matrix4 view, projection = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1.1f, 1}, {0, 0, -0.11f, 0}}};
    DrawItem item{nullptr, nullptr, &view, &view, &projection};
    Transforms result = Combine(item, {.clipNormal = Math::Vector3{0, 1, 0}});
    // Direct3D cuts off what has a negative z here, so the side the normal points to stays visible
    // and the other one goes.
    auto getDepth = [&](float y) { return (Math::Vector4{0.1f, y, 2, 1} * result.projection).z; };
    EXPECT_NEAR(getDepth(0), 0, 1e-6);
    EXPECT_GT(getDepth(0.5f), 0);
    EXPECT_LT(getDepth(-0.5f), 0);
}

}
