/*
 * Draws text and ellipses on a canvas, reads the pixels back and compares them with what was
 * measured or asked for. FindInk gives the box of all pixels that are not zero, so the canvas has
 * to be cleared between drawings that are judged by it.
 */
#include "platform/canvas/Canvas.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <set>

namespace Kesk::Tests {

using namespace Platform;

// The box around everything that was drawn.
static Math::Rect FindInk(const Canvas& canvas) {
    std::vector<uint32_t> pixels(canvas.GetWidth() * canvas.GetHeight());
    canvas.Read(canvas.GetWidth(), canvas.GetHeight(), pixels.data(), canvas.GetWidth());
    // Starts inside out so that the first pixel sets all sides. Right and bottom lie one past the
    // last pixel: a single one at (4, 8) gives {4, 8, 5, 9}.
    Math::Rect ink{1e9f, 1e9f, 0, 0};
    for (int i = 0; i < int(pixels.size()); ++i) {
        if (!pixels[i]) continue;
        float x = float(i % canvas.GetWidth()), y = float(i / canvas.GetWidth());
        ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1), std::max(ink.bottom, y + 1)};
    }
    return ink;
}

TEST(CanvasTest, TextFillsWhatWasMeasured) {
    Canvas canvas;
    for (const wchar_t* text : {L"H", L"Level 17", L"한글 시험", L"First\nand second"})
        for (const wchar_t* family : {L"Arial", L"DejaVu Sans"})
            for (float size : {12.f, 13.f, 36.f}) {
                Font font(family, size);
                Math::Vector2 box = canvas.MeasureText(font, text);
                canvas.Clear(1024, 512);
                canvas.DrawText(font, text, {10, 20}, 0xFFFFFFFF);
                Math::Rect ink = FindInk(canvas);
                // The measured width includes a margin on both sides. At size 12 it is 2, so ink
                // should begin near 10 + 2, and letters may stray by 1 + 1.5 from there.
                float margin = size / 6, bearing = 1 + size / 8;
                EXPECT_NEAR(10 + margin, ink.left, bearing);
                EXPECT_NEAR(10 + box.x - margin, ink.right, bearing);
                EXPECT_GE(ink.top, 20);
                EXPECT_LE(ink.bottom, 20 + box.y);
            }
}

TEST(CanvasTest, PartsAddUpToTheWholeText) {
    Canvas canvas;
    Font font(L"Arial", 12);
    // A lone space measures as the two margins alone, because spaces at the end do not count. Each
    // letter is therefore taken without margins and they are added once, which also fits the text
    // ending in two spaces.
    float margins = canvas.MeasureText(font, L" ").x, sum = 0;
    EXPECT_FLOAT_EQ(4, margins);
    for (wchar_t letter : {L'W', L'a', L'l', L'l', L'한'}) sum += canvas.MeasureText(font, {&letter, 1}).x - margins;
    EXPECT_FLOAT_EQ(sum + margins, canvas.MeasureText(font, L"Wall한  ").x);
    // Two line breaks make three lines, even if all are empty.
    EXPECT_FLOAT_EQ(3 * font.GetLineSpacing(), canvas.MeasureText(font, L"\n\n").y);
}

TEST(CanvasTest, ColorsStayWholeWhereCoverageIsPartial) {
    Canvas canvas(64, 32);
    std::vector<uint32_t> pixels(64 * 32);
    canvas.DrawText(Font(L"Arial", 20), L"Sag", {}, 0xFF40C0FF);
    canvas.Read(64, 32, pixels.data(), 64);
    std::set<uint32_t> alphas;
    for (uint32_t pixel : pixels) {
        alphas.insert(pixel >> 24);
        // Pixels outside the letters are 0 and have no color to compare, so faint ones are
        // skipped.
        if (pixel >> 24 < 64) continue;
        for (int shift : {0, 8, 16}) EXPECT_NEAR(0x40C0FF >> shift & 255, pixel >> shift & 255, 4);
    }
    // Many alpha values prove that edges are smoothed; without antialiasing just the background
    // and the full color may remain.
    EXPECT_GT(alphas.size(), 10u);

    canvas.Clear(64, 32);
    canvas.SetAntialias(false);
    canvas.DrawText(Font(L"Arial", 20), L"Sag", {}, 0xFF40C0FF);
    canvas.Read(64, 32, pixels.data(), 64);
    EXPECT_EQ((std::set<uint32_t>{0, 0xFF40C0FF}), std::set(pixels.begin(), pixels.end()));
}

TEST(CanvasTest, StylesAndOutlinesAddInk) {
    Canvas canvas(128, 64);
    auto count = [&](uint32_t style, float pen = 0) {
        canvas.Clear(128, 64);
        Font font(L"DejaVu Sans", 24, style);
        canvas.DrawText(font, L"Test", {10, 10}, 0xFFFFFFFF);
        if (pen > 0) canvas.OutlineText(font, L"Test", {10, 10}, 0xFFFFFFFF, pen);
        std::vector<uint32_t> pixels(128 * 64);
        canvas.Read(128, 64, pixels.data(), 128);
        // Counts pixels that are at least half covered, so faint edges do not blur the comparison.
        return std::ranges::count_if(pixels, [](uint32_t pixel) { return pixel >> 24 > 127; });
    };
    auto plain = count(0);
    EXPECT_GT(count(Bold), plain);
    EXPECT_GT(count(Underline), plain);
    EXPECT_GT(count(StrikeOut), plain);
    // Slanting moves ink around, so the count may go either way.
    EXPECT_NE(count(Italic), plain);
    EXPECT_GT(count(0, 3), count(0, 1));
}

TEST(CanvasTest, FontsComeFromFilesToo) {
    EXPECT_TRUE(FontExists(L"Arial"));
    EXPECT_TRUE(FontExists(L"Nanum Gothic"));
    EXPECT_FALSE(FontExists(L"Gulim"));
    // A missing file gives an empty list of families instead of an exception. The next check needs
    // the Nanum fonts installed at that path.
    EXPECT_TRUE(AddFontFile(L"missing.awf").empty());
    EXPECT_EQ(L"NanumMyeongjo", AddFontFile(L"/usr/share/fonts/truetype/nanum/NanumMyeongjo.ttf").at(0));
}

TEST(CanvasTest, EllipsesFillTheirBox) {
    Canvas canvas(32, 32);
    canvas.SetAntialias(false);
    canvas.DrawEllipse({4, 8, 28, 24}, 0xFFFFFFFF);
    EXPECT_EQ((Math::Rect{4, 8, 28, 24}), FindInk(canvas));
    // The pen straddles the edge: a width of 4 adds 2 on each side, and 4, 8, 28, 24 become 2, 6,
    // 30, 26. The first ellipse lies within and need not be cleared.
    canvas.DrawEllipse({4, 8, 28, 24}, 0xFFFFFFFF, 0xFFFFFFFF, 4);
    EXPECT_EQ((Math::Rect{2, 6, 30, 26}), FindInk(canvas));
    uint32_t corner;
    canvas.Read(1, 1, &corner, 1);
    EXPECT_EQ(0u, corner);
}

}
