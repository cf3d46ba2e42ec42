/*
 * Draws whole strings into textures, one picture for each text. CreateText breaks the string into
 * lines and makes a Text, which has the writer Render it at once: measure, draw shadow and letters
 * on the pool's canvas, then Take the result. The pool may later give the texture to another text,
 * and GetTexture then renders the same string again. Since all writers of a manager share one
 * canvas, a drawing must be taken before the next begins.
 */
#include "graphics/text/TextWriter.h"

#include "graphics/IBuffer.h"

#include <bit>

namespace Kesk::Graphics {

namespace {

// Only its coverage is kept, which the text's colours tint.
bool IsWhite(const FontInfo& font) { return font.Outline && !font.MultiColor; }

int Round(float value) { return int(value + 0.5f); }

// Keeps the string, the clip width and a reference to its writer, because these are what it needs
// to draw its picture again.
class Text : public IText {
public:
    Text(com_ptr<TextWriter> writer, std::wstring text, uint32_t flags, int clipWidth)
        : writer(std::move(writer)), pool(this->writer->manager.pool), text(std::move(text)), flags(flags),
          clipWidth(clipWidth) {
        // The width and height come from the picture, so it is drawn before anyone can ask for
        // them.
        GetTexture();
        const FontInfo& font = this->writer->GetFontInfo();
        // A white picture gets the font's colour as its tint. Others already hold their colours in
        // the pixels, and white leaves those unchanged.
        SetColor(IsWhite(font) ? font.Color : Math::Vector4{1, 1, 1, 1});
    }

    // The pool may still list the address of this picture, and Release takes it off.
    ~Text() override { pool.Release(picture); }

    const std::wstring& GetText() const override { return text; }
    float GetWidth() const override { return float(picture.width); }
    float GetHeight() const override { return float(picture.height); }

    // The rectangle lies around an anchor at 0, 0. A text of 100 by 20 with AlignRight and
    // AlignMiddle gives -100, -10, 0, 10. AlignRight goes before AlignCenter, and the bottom flags
    // before AlignMiddle.
    Math::Rect GetRect() const override {
        float width = GetWidth(), height = GetHeight();
        float left = flags & AlignRight ? -width : flags & AlignCenter ? -width / 2 : 0;
        float top = flags & (AlignBottom | AlignBaseline) ? -height : flags & AlignMiddle ? -height / 2 : 0;
        Math::Rect rect{left, top, left + width, top + height};
        if (flags & WholePixels)
            for (float* edge : {&rect.left, &rect.top, &rect.right, &rect.bottom}) *edge = float(Round(*edge));
        return rect;
    }

    // Only part of the texture holds the text: a width of 300 lies in a texture of 512, so the
    // right edge is at about 0.586.
    Math::Rect GetTextureCoordinates() const override {
        auto share = [](int size) { return float(size) / float(std::bit_ceil(uint32_t(size))); };
        return {0, 0, share(picture.width), share(picture.height)};
    }

    // Ask for the texture whenever the text is shown instead of keeping it: the call marks the
    // picture as used and draws it again after an eviction. An eviction leaves width and height as
    // they were.
    com_ptr<ITexture> GetTexture() override {
        if (!picture.texture) {
            picture = writer->Render(text, clipWidth);
            // Release struck the old picture off the list, so each new one has to be listed again.
            pool.AllowEviction(picture);
        }
        // A fresh picture starts with a last use of 0 and would look like the oldest of all
        // without this.
        picture.lastUse = pool.GetClock();
        return picture.texture;
    }

    const std::array<uint32_t, 4>& GetColors() const override { return colors; }
    void SetColors(const std::array<Math::Vector4, 4>& wanted) override {
        std::ranges::transform(wanted, colors.begin(), PackColor);
    }
    void SetAlpha(uint8_t alpha) override {
        for (uint32_t& color : colors) color = uint32_t(alpha) << 24 | (color & 0xFFFFFF);
    }

private:
    com_ptr<TextWriter> writer;
    TextPool& pool;
    std::wstring text;
    uint32_t flags;
    int clipWidth;
    TextPicture picture;
    std::array<uint32_t, 4> colors;
};

}

// A width of 0 or less leaves the lines as they are. The text stores the broken string, so its
// GetText includes the added line breaks.
com_ptr<IText> TextWriter::CreateText(const std::wstring& text, uint32_t flags, int width, int clipWidth) {
    std::wstring lines = width > 0 ? BreakLines(text, width, info.WordWrap) : text;
    return com_ptr<IText>(new Text(this, lines, flags, clipWidth));
}

com_ptr<ITextWriter> TextWriter::CloneWithSize(float size) {
    FontInfo other = info;
    other.Size = size;
    return MakeCounted<TextWriter>(manager, other);
}

// A count of npos measures everything. A count beyond the end is logged, and substr then stops at
// the end of the text.
Math::Vector2 TextWriter::GetTextSize(const std::wstring& text, size_t count) {
    if (count != text.npos && count > text.size())
        Log(Level::Data, L"GetTextSize wrong size, Text Size : %d, Check Size : %d", text.size(), count);
    return manager.pool.canvas.MeasureText(font, std::wstring_view(text).substr(0, count));
}

TextPicture TextWriter::Render(const std::wstring& text, int clipWidth) {
    // A blank at the end counts.
    std::wstring measured = text;
    if (measured.ends_with(L' ')) measured.back() = L'_';
    Math::Vector2 size = GetTextSize(measured, measured.size());
    int width = Round(size.x), height = Round(size.y);
    // With a width of 500 and a clip width of 200 the first 300 columns turn transparent, but the
    // picture stays as wide as before.
    int skipped = clipWidth > 0 ? std::max(0, width - clipWidth) : 0;

    TextPool& pool = manager.pool;
    pool.canvas.SetAntialias(!info.NoAntialias);
    // Half of the outline's width is kept free on each side: a width of 3 gives a rim of 2 and
    // makes the picture 4 pixels larger both ways.
    float rim = info.Outline ? std::ceil(info.OutlineWidth / 2) : 0;
    width += 2 * int(rim);
    height += 2 * int(rim);
    Math::Vector2 at{rim, rim};
    if (info.Shadow) {
        Math::Vector2 offset = info.ShadowOffset;
        width += Round(std::abs(offset.x));
        height += Round(std::abs(offset.y));
        // A shadow to the left or above needs room there, so the letters move instead. An offset
        // of -3, 2 shifts them 3 to the right, and the shadow begins at the rim.
        at = at + Math::Vector2{std::max(0.f, -offset.x), std::max(0.f, -offset.y)};
        // The shadow of a half transparent letter is half as strong too.
        auto darken = [&](float alpha) {
            Math::Vector4 color = info.ShadowColor;
            color.w *= alpha;
            return PackColor(color);
        };
        // The shadow is drawn first so that the letters cover it.
        DrawLetters(text, at + offset, darken(info.Color.w), darken(info.OutlineColor.w));
    }
    DrawLetters(text, at, PackColor(info.Color), PackColor(info.OutlineColor));
    return pool.Take(width, height, info, IsWhite(info), skipped);
}

// With an outline there are two layers, and RenderOutlineFirst decides which lies on top; without
// one only the fill is drawn. TwoWrites repeats the top layer, which makes its soft edges denser.
void TextWriter::DrawLetters(const std::wstring& text, Math::Vector2 at, uint32_t color, uint32_t outlineColor) {
    Platform::Canvas& canvas = manager.pool.canvas;
    auto draw = [&](bool isOutline) {
        if (isOutline) canvas.OutlineText(font, text, at, outlineColor, info.OutlineWidth);
        else canvas.DrawText(font, text, at, color);
    };
    if (info.Outline) draw(info.RenderOutlineFirst);
    bool last = info.Outline && !info.RenderOutlineFirst;
    draw(last);
    if (info.TwoWrites) draw(last);
}

std::wstring TextWriter::BreakLines(const std::wstring& text, int width, bool byWord) {
    return byWord ? BreakBetweenWords(text, width) : BreakAnywhere(text, width);
}

// Takes one word at a time together with the delimiter behind it. At a width of 100, words of 60
// and 50 add up to 110, so the second begins a new line and used becomes 50.
std::wstring TextWriter::BreakBetweenWords(const std::wstring& text, int width) {
    std::wstring result;
    int used = 0;
    for (size_t begin = 0, end; begin < text.size(); begin = end) {
        size_t delimiter = std::min(text.find_first_of(L"\t\n\r ", begin), text.size());
        end = std::min(delimiter + 1, text.size());
        int word = int(Measure(std::wstring_view(text).substr(begin, delimiter - begin)));
        used += word;
        if (used > width) {
            // When nothing stands before the word on its line, a break would only leave an empty
            // line.
            if (used > word) result += L'\n';
            used = word;
        }
        std::wstring whole = text.substr(begin, end - begin);
        // The full width of a split word stays in used, so the next word starts on a new line
        // unless the word ended with a line break.
        result += word > width ? BreakAnywhere(whole, width) : whole;
        if (result.back() == L'\n') used = 0;
    }
    return result;
}

// Puts a break before the character that would make the line too wide. With characters of 10 and a
// width of 25, abcde becomes ab, cd and e. Each line keeps at least one character, however narrow
// the width.
std::wstring TextWriter::BreakAnywhere(const std::wstring& text, int width) {
    std::wstring result;
    size_t start = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == L'\n') start = i + 1;
        else if (i > start && Measure(std::wstring_view(text).substr(start, i + 1 - start)) > float(width)) {
            result += L'\n';
            start = i;
        }
        result += text[i];
    }
    return result;
}

// Remembers the last place where the line still fitted and goes back there once it grows too wide;
// what follows that place is measured again as part of the next line. Without onlyAtCandidates any
// character may end a line.
std::wstring TextWriter::BreakLinesAtCandidates(
    const std::wstring& text, int width, bool onlyAtCandidates, bool skipLeadingBlanks) {
    auto isCandidate = [&](size_t i) {
        if (i + 1 == text.size()) return true;
        wchar_t next = text[i + 1];
        auto isPunctuation = [](wchar_t c) { return std::wstring_view(L",.:;").find(c) != std::wstring_view::npos; };
        // A break may come before a blank or a line break, or after punctuation. A row of full
        // stops stays together, as only its last one counts.
        return next == L' ' || next == L'\n' || (isPunctuation(text[i]) && !isPunctuation(next));
    };
    std::wstring result;
    size_t start = 0, candidate = 0;
    auto addLine = [&](size_t end) {
        std::wstring line = text.substr(start, end - start);
        // In a line of nothing but blanks the search gives npos, and erase then removes
        // everything. Below, npos + 1 is 0, which leaves an empty line as well.
        if (skipLeadingBlanks) line.erase(0, line.find_first_not_of(L' '));
        line.resize(line.find_last_not_of(L' ') + 1);
        result += line;
    };
    for (size_t i = 0; i < text.size(); ++i) {
        size_t end = i;
        if (text[i] != L'\n') {
            if (onlyAtCandidates && !isCandidate(i)) continue;
            if (Measure(std::wstring_view(text).substr(start, i + 1 - start)) < float(width)) {
                candidate = i + 1;
                continue;
            }
            // If no candidate fitted, the line runs up to this character and is wider than asked.
            end = candidate > start ? candidate : i + 1;
            // The rest is added after the loop, without a line break behind it.
            if (end == text.size()) break;
        }
        addLine(end);
        result += L'\n';
        // A line break right at the cut is swallowed, as one was just written.
        start = candidate = text[end] == L'\n' ? end + 1 : end;
        i = text[i] == L'\n' ? i : start;
    }
    addLine(text.size());
    return result;
}

}
