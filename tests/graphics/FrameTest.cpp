/*
 * Replaces the global operator new by one that counts, and checks that a frame with unchanged
 * content allocates nothing. The content covers plain quads, quads with a parameter table, and
 * both kinds of text, a hundred times each. The count is set to zero just before the measured
 * frame, as the rest of the program allocates through the same operator.
 */
#ifndef __SANITIZE_ADDRESS__ // which has an operator new of its own
#include "tests/graphics/GraphicsTest.h"

#include <cstdlib>
#include <new>

static int allocations = 0;

// Kept out of line, as the compiler would else see "free" for what came from "new".
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace Kesk::Graphics {

using Vertex::MakeQuad;

TEST_F(GraphicsTest, AllocatesNothingForContentThatStandsStill) {
    com_ptr<ITexture> picture = graphics.GetTexture(L"ui2/Images/Mirvo.png");
    com_ptr<IText> title = graphics.CreateTextWriter({.FontName = L"Arial", .Size = 30})->CreateText(L"title");
    com_ptr<ITextWriter2> writer = graphics.CreateTextWriter2({.FontName = L"Arial", .Size = 14});
    com_ptr<IText2> line = writer->CreateSharedText(L"some line");
    // Made once out here, so that the drawing function needn't build a string for each layout.
    const std::wstring words = L"some line";
    MaterialParameters parameters;
    parameters.SetTexture(parameters.GetID(4, MaterialParameters::Type::Texture, "diffuse_tex"), picture);
    auto draw = [&] {
        for (int i = 0; i < 100; ++i) {
            float x = float(i * 10);
            render.Draw({.quads = MakeQuad({x, 0, x + 9, 9}), .material = sprite, .texture = picture});
            render.Draw({.quads = MakeQuad({x, 20, x + 9, 29}), .material = sprite, .parameters = &parameters});
            render.DrawObject(*title, {.material = sprite});
            render.DrawObject(line->LayoutInBox(words, {0, 0, 100, 20}, {0, 0, 90, 20}, AlignCenter, true, ~0u),
                {.material = sprite});
        }
    };
    // The first frames may allocate, as they fill whatever is built or grown on first use.
    DrawFrame(draw);
    DrawFrame(draw);
    // Made before the count starts. DrawFrame isn't used for the measured frame, because it wraps
    // the function in a new std::function; the fixture still has the content of the last call and
    // draws that.
    FrameDriver driver(graphics);
    allocations = 0;
    graphics.GetRasterizer().RenderFrame(true);
    EXPECT_EQ(allocations, 0);
}

}

#endif
