/*
 * Tests how texts are broken into lines, drawn into textures and laid out from single glyphs. The
 * line breaking runs on made-up metrics, so its results can be worked out by hand. The other tests
 * share a fixture in which one TextManager serves two writers of the same font: one makes texts
 * that have a texture of their own, the other texts that place quads from shared glyphs. Several
 * tests read pixels back or count references, because what they check can't be seen in the texts'
 * own interface.
 */
#include "graphics/text/TextLayout.h"
#include "graphics/text/TextWriter.h"
#include "graphics/text/TextWriter2.h"
#include "tests/graphics/GraphicsTest.h"

namespace Kesk::Graphics {

// Characters are 10 wide, capitals 20, and follow each other with 1 in between; lines are 15 high, 3 of it a gap.
static const TextMetrics metrics{
    [](wchar_t c) { return c >= L'A' && c <= L'Z' ? 20.f
                           : c > L'\r'            ? 10.f
                                                  : 0.f; }, 1, 15, 3};

static std::vector<std::wstring> GetTexts(const TextLines& lines) {
    std::vector<std::wstring> texts;
    for (const TextLine& line : lines.lines) texts.push_back(line.text);
    return texts;
}

TEST(TextLayout, BreaksLines) {
    using Lines = std::vector<std::wstring>;
    // A limit of 0 means no limit. L"abc" is 3 * 10 + 2 * 1 = 32 wide. A line takes at least one
    // character, so L"AB" at a limit of 15 still gives two lines, each 20 wide.
    struct {
        TextLines (*breakLines)(std::wstring_view, const TextMetrics&, int);
        std::wstring text;
        int limit;
        Lines lines;
        // BreakByCharacters reports the limit once it has to break at it: 25 for L"abcd", though
        // L"ab" takes 21. BreakByWords reports its widest line: 54 for L"cd ef". A space that ends
        // a line may pass the limit and still counts, so L"abc " makes 43 at a limit of 35.
        float width;
    } cases[] = {
        {BreakByCharacters, L"abc", 0, {L"abc"}, 32},
        {BreakByCharacters, L"ab\ncd", 0, {L"ab", L"cd"}, 21},
        {BreakByCharacters, L"ab\n", 0, {L"ab"}, 21},
        {BreakByCharacters, L"\nab", 0, {L"", L"ab"}, 21},
        {BreakByCharacters, L"abcd", 25, {L"ab", L"cd"}, 25},
        {BreakByCharacters, L"ab  cd", 35, {L"ab ", L"cd"}, 35},
        {BreakByCharacters, L"AB", 15, {L"A", L"B"}, 20},
        {BreakByWords, L"a\r\nb", 0, {L"a", L"", L"b"}, 10},
        {BreakByWords, L"ab cd ef", 60, {L"ab ", L"cd ef"}, 54},
        {BreakByWords, L"abcdefg h", 35, {L"abc", L"def", L"g h"}, 32},
        {BreakByWords, L"a bcde", 35, {L"a ", L"bcd", L"e"}, 32},
        {BreakByWords, L"abc d", 35, {L"abc ", L"d"}, 43},
        {BreakByWords, L"AB", 15, {L"A", L"B"}, 20},
        {BreakByWords, L"", 50, {L""}, 0},
    };
    for (const auto& [breakLines, text, limit, lines, width] : cases) {
        TextLines result = breakLines(text, metrics, limit);
        EXPECT_EQ(GetTexts(result), lines) << StringUtil::ToUtf8(text);
        EXPECT_EQ(result.width, width) << StringUtil::ToUtf8(text);
        // The gap below the last line is left out: two lines make 2 * 15 - 3 = 27.
        EXPECT_EQ(result.height, float(lines.size()) * 15 - 3);
    }
}

// The writers are built from the manager and the font, so both must be declared before them.
// Members go in reverse order, which releases the writers before the manager.
class TextTest : public GraphicsTest {
protected:
    TextManager manager{graphics};
    TextPool& pool = manager.pool;
    const FontInfo font{.FontName = L"Arial", .Size = 14};
    com_ptr<ITextWriter> writer{new TextWriter(manager, font)};
    com_ptr<ITextWriter2> writer2{new TextWriter2(manager, font)};
};

TEST_F(TextTest, DrawsNothingAgainForTextsThatStandStill) {
    std::vector<com_ptr<IText>> texts;
    for (int i = 0; i < 75; ++i) texts.push_back(writer->CreateText(std::to_wstring(i)));
    std::vector<com_ptr<IText2>> texts2;
    for (int i = 0; i < 75; ++i) texts2.push_back(writer2->CreateSharedText(std::to_wstring(i)));
    // Counted after all texts have been made, so that drawing them for the first time is not held
    // against the frames that follow.
    int calls = pool.canvas.GetCallCount();
    for (int frame = 0; frame < 100; ++frame) {
        for (const auto& text : texts) text->GetTexture();
        // The same text, box and flags in every frame must not make the canvas draw, even though
        // lines are broken here.
        for (const auto& text : texts2) text->LayoutInBox(text->GetText(), {0, 0, 90, 20}, {0, 0, 90, 20}, 0, true, 0);
        manager.Update();
    }
    EXPECT_EQ(pool.canvas.GetCallCount(), calls);
}

TEST_F(TextTest, LendsTheTextureOfATextThatWasNotSeenForLong) {
    auto getPixels = [](IText& text) { return text.GetTexture()->GetD3DTexture().ReadPixels(); };
    // The same words, but one text is limited to a width of 20. Their pixels have to differ, or
    // the comparisons below would prove nothing.
    com_ptr<IText> clipped = writer->CreateText(L"clipped", 0, 0, 20), seen = writer->CreateText(L"clipped");
    auto before = getPixels(*clipped);
    EXPECT_FALSE(before == getPixels(*seen));
    // Holding the texture here doesn't stop the pool from lending it to another text, as the
    // comparison with next shows.
    com_ptr<ITexture> texture = clipped->GetTexture();

    for (int i = 0; i < 1200; ++i) {
        pool.Tick();
        // Asking for the texture in each tick keeps this text in use, so clipped is the one that
        // grows old.
        seen->GetTexture();
    }
    com_ptr<IText> next = writer->CreateText(L"dipped!");
    EXPECT_EQ(next->GetTexture(), texture);
    // Its texture now belongs to next, so the text has to be drawn anew into another one, with the
    // same pixels.
    EXPECT_TRUE(before == getPixels(*clipped)) << "comes back as it was";
    EXPECT_FALSE(clipped->GetTexture() == texture);

    texture = next->GetTexture();
    // Dropping the text frees its texture. The new text must get that one, without any waiting.
    next.Reset();
    EXPECT_EQ(writer->CreateText(L"clipper")->GetTexture(), texture) << "a free texture is taken first";
}

TEST_F(TextTest, DrawsALineAcrossTheLargestScreen) {
    com_ptr<IText> line = writer->CreateText(std::wstring(280, L'W'));
    // A row of the texture is taken to be the next power of two that holds the width: a text 3100
    // wide would have rows of 4096 pixels.
    const int width = int(line->GetWidth()), rowLength = int(std::bit_ceil(uint32_t(width)));
    ASSERT_GT(width, 3000);
    auto pixels = line->GetTexture()->GetD3DTexture().ReadPixels();
    int drawn = 0;
    for (int y = 0; y < int(line->GetHeight()); ++y)
        for (int x = width - 20; x < width; ++x) drawn += pixels[size_t(y * rowLength + x)] >> 24 > 0;
    EXPECT_GT(drawn, 50);
}

TEST_F(TextTest, PlacesATextAroundItsAnchor) {
    com_ptr<IText> text = writer->CreateText(L"anchor", AlignRight | AlignMiddle);
    // The rectangle is relative to the anchor at 0: a text aligned to the right ends there, and
    // one aligned to the middle begins half its height above.
    EXPECT_EQ(text->GetRect().right, 0);
    EXPECT_EQ(text->GetRect().top, -text->GetHeight() / 2);
    com_ptr<IText> other = writer->CreateText(L"anchor", AlignCenter | AlignBottom);
    EXPECT_EQ(other->GetRect().left, -text->GetWidth() / 2);
    EXPECT_EQ(other->GetRect().bottom, 0);
    text->SetColor({1, 0, 0, 1});
    text->SetAlpha(0x80);
    // SetAlpha replaces the alpha that came with the colour: opaque red becomes 0x80 in the top
    // byte, above FF0000.
    EXPECT_EQ(text->GetColors()[3], 0x80FF0000u);

    std::wstring lines = writer->BreakLines(L"one two three four", 60, true);
    EXPECT_GT(std::ranges::count(lines, L'\n'), 0);
    lines = writer->BreakLines(L"onetwothreefour", 60, true);
    EXPECT_TRUE(lines.starts_with(L"one"));
    EXPECT_LE(writer->GetTextSize(lines).x, 60);
    // Room for five letters and one more: enough for L"one " and a part of L"two", but not for
    // both words.
    const int room = int(writer->GetTextSize(L"onetw").x) + 1;
    EXPECT_EQ(writer->BreakLines(L"one two", room, true), L"one \ntwo");
    // L"one " has four characters, so a line break behind position 4 lies inside the second word.
    EXPECT_GT(writer->BreakLines(L"one two", room, false).find(L'\n'), 4) << "within a word";
    // The second argument limits how many characters are measured.
    EXPECT_EQ(writer->GetTextSize(L"anchor", 3), writer->GetTextSize(L"anc"));
    for (bool only : {true, false}) {
        std::wstring parts = writer->BreakLinesAtCandidates(L"one two, three four", 60, only, true);
        for (size_t begin = 0, end; begin < parts.size(); begin = end + 1) {
            // The last part has no line break behind it. find then returns npos, which the minimum
            // turns into the end of the string, so this part is measured too and ends the loop.
            end = std::min(parts.find(L'\n', begin), parts.size());
            EXPECT_LE(writer->GetTextSize(parts.substr(begin, end - begin)).x, 60);
        }
    }
}

TEST_F(TextTest, LaysOutTextsFromSingleCharacters) {
    com_ptr<IText2> text = writer2->CreateSharedText(L"ab");
    // Texts are shared by their characters: a repeated one makes no difference, but another order
    // does.
    EXPECT_EQ(writer2->CreateSharedText(L"aab"), text);
    EXPECT_FALSE(writer2->CreateSharedText(L"ba") == text);
    EXPECT_TRUE(text->GetGlyphs().contains(L'.')) << "for texts that are cut short";

    // The question mark is not among this text's glyphs and gets no quad, which leaves four of
    // five characters.
    EXPECT_EQ(text->Layout(L"abba?", 0, ~0u).quads.size(), 4u);
    const IText2::Geometry& right = text->Layout(L"ab", AlignRight, ~0u);
    EXPECT_NEAR(right.quads.back().position.right, 0, 1.5);

    // The second rectangle cuts the quads off. It begins at 3, so the first quad loses its left 3
    // units, and its texture coordinates move along with it; otherwise the glyph would be
    // squeezed.
    const IText2::Geometry& boxed = text->LayoutInBox(L"ab", {0, 0, 50, 20}, {3, 0, 50, 20}, 0, false, ~0u);
    EXPECT_EQ(boxed.quads.front().position.left, 3);
    EXPECT_GT(boxed.quads.front().texture.left, 0);
    // The same arguments return the very same geometry, not an equal copy.
    EXPECT_EQ(&text->LayoutInBox(L"ab", {0, 0, 50, 20}, {3, 0, 50, 20}, 0, false, ~0u), &boxed);
    EXPECT_TRUE(text->LayoutInBox(L"ab", {0, 0, 50, 20}, {60, 0, 90, 20}, 0, false, ~0u).quads.empty());
    // part is the share of the free space that lies before the text. In the box of 100 by 100, a
    // text 20 wide would begin at 10, 50 or 90.
    for (auto [flags, part] : {std::pair(0, 0.f), {AlignCenter | AlignMiddle, 0.5f}, {AlignRight | AlignBottom, 1.f}}) {
        const IText2::Geometry& placed =
            text->LayoutInBox(L"ab", {10, 20, 110, 120}, {0, 0, 200, 200}, flags, false, ~0u);
        EXPECT_NEAR(placed.quads[0].position.left, 10 + part * (100 - placed.width), 1);
        EXPECT_NEAR(placed.quads[0].position.top, 20 + part * (100 - placed.height), 1);
    }
    const float line = text->LayoutInBox(L"ab", {0, 0, 9, 90}, {0, 0, 9, 90}, 0, false, ~0u).height;
    // In a box only 9 wide, the flag that allows line breaks makes the text taller than its single
    // line.
    EXPECT_GT(text->LayoutInBox(L"ab", {0, 0, 9, 90}, {0, 0, 9, 90}, 0, true, ~0u).height, line);

    EXPECT_EQ(writer2->CountFittingCharacters(L"ab", 1), 0u);
    EXPECT_EQ(writer2->CountFittingCharacters(L"ab", 100), 2u);
    EXPECT_EQ(writer2->CountTextLines(L"a\nb"), 2);
    EXPECT_EQ(writer2->MeasureText(L"ab", 0), text->Measure(L"ab"));

    // While text holds a reference, the purge could not empty the manager's list.
    text.Reset();
    writer2->PurgeSharedTexts();
    EXPECT_TRUE(manager.texts.empty());
}

TEST_F(TextTest, ForgetsSharedTextsThatNobodyShows) {
    writer2->CreateSharedText(L"said once");
    com_ptr<IText2> shown = writer2->CreateSharedText(L"shown");
    // The text that nobody holds is gone after 120 updates, while the one held here stays.
    for (int frame = 0; frame < 120; ++frame) manager.Update();
    EXPECT_EQ(manager.texts.size(), 1u);

    // A second manager, so that it can be destroyed within the test. The picture has to outlive
    // both the writer and the manager, and neither may leave a reference behind.
    auto other = std::make_unique<TextManager>(graphics);
    com_ptr<ITextWriter2> writer = MakeCounted<TextWriter2>(*other, font);
    com_ptr<ITexture> picture = writer->CreateSharedText(L"said at the end")->GetTexture();
    writer.Reset();
    other.reset();
    EXPECT_EQ(picture->GetRefCount(), 2) << "this one and the texture cache's";
}

TEST_F(TextTest, KeepsFewTexturesOfDroppedTexts) {
    // Declared outside the block, so the textures can still be looked at after their texts are
    // gone.
    std::vector<com_ptr<ITexture>> textures;
    {
        std::vector<com_ptr<IText>> texts(200);
        for (com_ptr<IText>& text : texts) {
            text = writer->CreateText(std::wstring(40, L'W') + L"\n\nW");
            textures.push_back(text->GetTexture());
        }
    }
    size_t kept = 0;
    for (const auto& texture : textures)
        if (texture->GetRefCount() > 2) kept += texture->GetSize(); // this list and the texture cache hold all
    // Some textures are kept for new texts, but no more than 4 << 20 = 4194304 bytes of them.
    EXPECT_GT(kept, 0u);
    EXPECT_LE(kept, 4u << 20);
}

TEST_F(TextTest, HasRoomForOutlinesAndEvenGaps) {
    FontInfo outlined{.FontName = L"NanumGothic", .Size = 19.7f, .OutlineWidth = 7.5f, .Outline = true};
    com_ptr<IText> text = MakeCounted<TextWriter>(manager, outlined)->CreateText(L"Quay", 0, 0, 0);
    std::vector<uint32_t> pixels = text->GetTexture()->GetD3DTexture().ReadPixels();
    int rowLength = text->GetTexture()->GetInfo().width;
    // Looks at the text's bottom row, from its first pixel over one row of the texture. A fully
    // opaque pixel there would mean that the thick outline is cut off instead of fading out.
    for (uint32_t pixel : std::span(pixels).subspan(size_t(rowLength * int(text->GetHeight() - 1)), size_t(rowLength)))
        ASSERT_LT(pixel >> 24, 255u);

    com_ptr<IText2> glyphs = MakeCounted<TextWriter2>(manager, outlined)->CreateText(L"i ");
    const auto& quads = glyphs->Layout(L"i i i i i i i i", 0, ~0u).quads;
    // Each step of two quads must be exactly as wide as the first one. Rounding every position by
    // itself would make the gaps uneven at a size such as 19.7.
    for (size_t i = 4; i < quads.size(); i += 2)
        EXPECT_EQ(quads[i].position.left - quads[i - 2].position.left, quads[2].position.left) << i;
}

TEST_F(TextTest, AnOutlineLiesBehindItsLettersOrOverThem) {
    FontInfo outlined{.FontName = L"Arial", .Size = 40, .Color = {1, 0, 0, 1}, .OutlineColor = {0, 0, 1, 1}};
    outlined.OutlineWidth = 4;
    outlined.Outline = true;
    // With one colour, the font's red comes from the text's colours. With MultiColor these are
    // white, because the texture itself holds the red and the blue.
    EXPECT_EQ(MakeCounted<TextWriter>(manager, outlined)->CreateText(L"W", 0, 0, 0)->GetColors()[0], 0xFFFF0000);
    outlined.MultiColor = true;
    std::pair<ptrdiff_t, ptrdiff_t> counts[2]; // of the letter's and the outline's pixels
    for (bool behind : {false, true}) {
        outlined.RenderOutlineFirst = behind;
        com_ptr<IText> text = MakeCounted<TextWriter>(manager, outlined)->CreateText(L"W", 0, 0, 0);
        EXPECT_EQ(text->GetColors()[0], 0xFFFFFFFF);
        const std::vector<uint32_t> pixels = text->GetTexture()->GetD3DTexture().ReadPixels();
        // behind serves as the index. Only opaque pixels of the pure colours are counted, so
        // blended edges fall out of both counts.
        counts[behind] = {std::ranges::count(pixels, 0xFFFF0000), std::ranges::count(pixels, 0xFF0000FF)};
    }
    // An outline behind the letter hides none of it, so there is more red and less blue than with
    // the outline on top. Some blue must still show around the letter.
    EXPECT_GT(counts[true].first, counts[false].first);
    EXPECT_LT(counts[true].second, counts[false].second);
    EXPECT_GT(counts[true].second, 0);
}

TEST_F(TextTest, AShadowHasRoomBesideItsLetter) {
    FontInfo shadowed = font;
    shadowed.Shadow = true;
    shadowed.ShadowOffset = {6, 4};
    auto measure = [&](const FontInfo& info) {
        com_ptr<IText> text = MakeCounted<TextWriter>(manager, info)->CreateText(L"W", 0, 0, 0);
        com_ptr<IText2> glyphs = MakeCounted<TextWriter2>(manager, info)->CreateText(L"W");
        Math::Rect letter = glyphs->Layout(L"W", 0, ~0u).quads.at(0).position;
        Math::Vector2 line = glyphs->Measure(L"W");
        return std::vector{text->GetWidth(), text->GetHeight(), letter.Width(), letter.Height(), line.x, line.y};
    };
    std::vector<float> room = measure(shadowed), plain = measure(font);
    // The values alternate between widths and heights, so the even ones grow by the shadow's 6 and
    // the odd ones by its 4. This holds for the whole text, a single quad and the measured line.
    for (size_t i = 0; i < room.size(); ++i) EXPECT_EQ(room[i] - plain[i], i % 2 ? 4 : 6) << i;
}

TEST_F(TextTest, FindsWritersInFontFiles) {
    Tests::TemporaryFolder folder;
    // The first kind of writer is looked up under Font, the second under FontInfo. The name joins
    // the file and the item with a bar.
    Tests::WriteFile(folder.path / "fonts.xml", R"(<kesk>
        <Font type="array">
            <item Name="Small" FontName="Arial"/>
            <item Name="Large" FontName="No such font" Size="40" Color='(1, 0, 0, 1)' Outline="1"/>
        </Font>
        <FontInfo type="array"><item Name="Chat" FontName="Arial" Outline="1"/></FontInfo>
    </kesk>)");
    // The file gives no size for this item, so the default of 10 applies. The second argument
    // below scales sizes: 40 becomes 80, and 10 becomes 20.
    EXPECT_EQ(manager.GetTextWriter(L"fonts.xml|Small")->GetFontInfo().Size, 10);
    com_ptr<ITextWriter> large = manager.GetTextWriter(L"fonts.xml|Large");
    EXPECT_EQ(large->GetFontInfo().Color, (Math::Vector4{1, 0, 0, 1}));
    EXPECT_EQ(large->GetFontInfo().OutlineColor, (Math::Vector4{1, 1, 1, 1}));
    // A font that doesn't exist still gives a writer that can measure, at the size that was asked
    // for.
    EXPECT_GT(large->GetTextSize(L"a").y, 40);
    EXPECT_EQ(manager.GetTextWriter(L"fonts.xml|Large", 2)->GetFontInfo().Size, 80);
    EXPECT_EQ(manager.GetTextWriter2(L"fonts.xml|Chat", 2)->GetFontInfo().Size, 20);
    // An unknown item, or a name without one, throws here, while GetTextWriter2 returns null for
    // an unknown item.
    EXPECT_THROW(manager.GetTextWriter(L"fonts.xml|None"), Exception);
    EXPECT_THROW(manager.GetTextWriter(L"fonts.xml"), Exception);
    // An outline colour that the file leaves out is black for this kind of writer and white for
    // the other.
    EXPECT_EQ(manager.GetTextWriter2(L"fonts.xml|Chat")->GetFontInfo().OutlineColor, (Math::Vector4{0, 0, 0, 1}));
    EXPECT_FALSE(manager.GetTextWriter2(L"fonts.xml|None"));
    EXPECT_NO_THROW(large->CreateText(std::wstring(2000, L'W'))) << "wider than any texture";

    Tests::WriteFile(folder.path / "first.xml", "<kesk><Font><item Name='Only' FontName='Arial'/></Font></kesk>");
    EXPECT_FALSE(manager.GetTextWriter2(L"first.xml|Only"));
}

}
