/*
 * Draws each distinct character once into a texture and then builds texts from it as textured
 * quads. Render measures the characters, sets them in rows on the shared canvas and takes the
 * picture; the glyph map records where each one stands. Layout and LayoutInBox break a string into
 * lines and let Place turn it into quads, so one Text2 can show any string made of its characters.
 * These pictures are not put up for eviction and keep their texture until a refill or the end of
 * the text.
 */
#include "graphics/text/TextWriter2.h"

#include "base/Find.h"
#include "graphics/IBuffer.h"

#include <cmath>

namespace Kesk::Graphics {

namespace {

// The order of first appearance is kept, so hello gives helo. Line breaks have no picture and are
// left out.
std::wstring GetDistinctCharacters(const std::wstring& text) {
    std::wstring result;
    for (wchar_t c : text)
        if (c != L'\n' && result.find(c) == result.npos) result += c;
    return result;
}

}

TextWriter2::TextWriter2(TextManager& manager, const FontInfo& info)
    : manager(manager), info(info), font(manager.MakeFont(info)) {
    // Outlines and shadows of neighbours lie upon each other.
    float outline = info.Outline ? std::ceil(info.OutlineWidth) : 0, shadow = info.Shadow ? info.ShadowOffset.y : 0;
    ascent = font.GetAscent() + outline;
    // With an ascent of 14, a descent of 4, an outline of 2 and a shadow of 1 the height is 14 + 2
    // + 4 + 2 + 1 = 23.
    lineHeight = std::ceil(ascent + font.GetDescent() + outline + shadow);
    // Taken from the rounded height, so that ascent and descent add up to it exactly.
    descent = lineHeight - ascent;
    lineAdvance = std::ceil(font.GetLineSpacing()) + info.LineSpace;

    // Each character is measured with margins on both sides, together as wide as a blank. Steps of whole pixels keep
    // the gaps even.
    step =
        std::round(info.CharacterSpace) - GetFrame().x - std::floor(manager.pool.canvas.MeasureText(font, L" ").x + 1);
    Log(Level::Trace, L"Character Space X : %f,Y :%f", step, lineHeight);
}

// The outline counts on both sides, the shadow once. This must agree with the shifts in
// DrawCharacter, or characters would run into their neighbours' cells.
Math::Vector2 TextWriter2::GetFrame() const {
    Math::Vector2 frame;
    if (info.Shadow) frame = {std::ceil(info.ShadowOffset.x), std::ceil(info.ShadowOffset.y)};
    if (info.Outline) frame = frame + Math::Vector2{2, 2} * std::ceil(info.OutlineWidth);
    return frame;
}

com_ptr<IText2> TextWriter2::CreateText(const std::wstring& text) { return com_ptr<IText2>(new Text2(this, text)); }

// Texts share a picture when the same characters appear for the first time in the same order: abba
// and ab share one, ba gets its own. GetText of a shared object gives the string that came first.
com_ptr<IText2> TextWriter2::CreateSharedText(const std::wstring& text) {
    com_ptr<IText2>& shared = sharedTexts[GetDistinctCharacters(text)];
    if (!shared) shared = CreateText(text);
    return shared;
}

// A shared text and its writer hold each other, so neither goes away until the entry is erased. A
// count of 1 means that only the map still holds the text.
void TextWriter2::PurgeSharedTexts() {
    com_ptr<TextWriter2> alive(this); // the texts may be the last to hold it
    std::erase_if(sharedTexts, [](auto& entry) { return entry.second->GetRefCount() == 1; });
}

// The object must be a Text2, for the cast is unchecked. It draws with the writer that made it.
void TextWriter2::RefillText(const std::wstring& text, IText2& object) { static_cast<Text2&>(object).Refill(text); }

com_ptr<ITextWriter2> TextWriter2::CloneWithSize(float size) {
    FontInfo other = info;
    other.Size = size;
    return MakeCounted<TextWriter2>(manager, other);
}

TextWriter2::Glyphs TextWriter2::MeasureCharacters(const std::wstring& text) {
    Math::Vector2 frame = GetFrame();
    Glyphs glyphs;
    auto measure = [&](const std::wstring& characters) { return manager.pool.canvas.MeasureText(font, characters); };
    for (wchar_t c : GetDistinctCharacters(text)) {
        Math::Vector2 size = measure({c});
        // Blanks only count between other characters.
        if (c == L' ' || c == L'\u3000') size.x += measure({L'_', c, L'_'}).x - measure(L"__").x;
        // The cells all start at 0, so right and bottom are plain sizes until Render places them.
        // A measured 7.0 and a 7.4 both become 8.
        glyphs[c] = {0, 0, std::floor(size.x + 1) + frame.x, std::floor(size.y + 1) + frame.y};
    }
    return glyphs;
}

// Replaces the glyphs with those of the new picture. The rows follow the order of the map, by
// character code, not that of the text.
TextPicture TextWriter2::Render(const std::wstring& text, Glyphs& glyphs) {
    // Texts that are cut short end with full stops.
    glyphs = MeasureCharacters(text + L'.');
    Platform::Canvas& canvas = manager.pool.canvas;
    canvas.SetAntialias(!info.NoAntialias);
    Math::Vector2 at;
    float width = 0, rowHeight = 0;
    for (auto& [character, cell] : glyphs) {
        // A character that would cross the canvas's right edge starts a new row below the tallest
        // cell of this one.
        if (at.x + cell.right > float(canvas.GetWidth())) at = {0, at.y + std::exchange(rowHeight, 0)};
        DrawCharacter(character, at);
        // Turns a size into a place: a cell of 12 by 20 at 30, 0 becomes 30, 0, 42, 20, and the
        // next character starts at 42.
        cell = {at.x, at.y, at.x + cell.right, at.y + cell.bottom};
        at.x = cell.right;
        width = std::max(width, at.x);
        rowHeight = std::max(rowHeight, cell.Height());
    }
    return manager.pool.Take(int(width), int(at.y + rowHeight), info);
}

// Draws from back to front: shadow, outline, letter.
void TextWriter2::DrawCharacter(wchar_t character, Math::Vector2 at) {
    Platform::Canvas& canvas = manager.pool.canvas;
    std::wstring_view text(&character, 1);
    if (info.Shadow) canvas.DrawText(font, text, at + info.ShadowOffset, PackColor(info.ShadowColor));
    if (info.Outline) {
        at = at + Math::Vector2{1, 1} * std::ceil(info.OutlineWidth);
        // The stroke is twice as wide as the outline because the letter, drawn afterwards, covers
        // the inner half.
        canvas.OutlineText(font, text, at, PackColor(info.OutlineColor), 2 * info.OutlineWidth);
    }
    canvas.DrawText(font, text, at, PackColor(info.Color));
}

// A character without a cell counts as having no width, and Place later skips it.
TextLines TextWriter2::BreakLines(const std::wstring& text, const Glyphs& glyphs, int width) const {
    auto getWidth = [&](wchar_t c) {
        const Math::Rect* cell = Find(glyphs, c);
        return cell ? cell->Width() : 0;
    };
    TextMetrics metrics{getWidth, step, lineAdvance, lineAdvance - lineHeight};
    return info.WordWrap ? BreakByWords(text, metrics, width) : BreakByCharacters(text, metrics, width);
}

// Only measures; nothing is drawn and no texture is taken.
Math::Vector2 TextWriter2::MeasureText(const std::wstring& text, int width) {
    TextLines lines = BreakLines(text, MeasureCharacters(text), width);
    return {lines.width, lines.height};
}

int TextWriter2::CountTextLines(const std::wstring& text, int width) {
    return int(BreakLines(text, MeasureCharacters(text), width).lines.size());
}

// Returns the index of the first character that no longer fits. With cells of 10, a step of -2 and
// a width of 25 the sums are 8, 16, 24 and 32, so the answer is 3. Characters without a cell take
// no room.
size_t TextWriter2::CountFittingCharacters(const std::wstring& text, int width) {
    Glyphs glyphs = MeasureCharacters(text);
    int used = 0;
    for (size_t i = 0; i < text.size(); ++i)
        if (const Math::Rect* cell = Find(glyphs, text[i])) {
            used = int(float(used) + cell->Width() + step);
            if (used > width) return i;
        }
    return text.size();
}

Text2::Text2(com_ptr<TextWriter2> writer, const std::wstring& text)
    : writer(std::move(writer)), text(text), picture(this->writer->Render(text, glyphs)) {
    // The manager keeps bare pointers, which the destructor has to remove.
    this->writer->manager.texts.insert(this);
    // Adds up all texts ever created and does not fall when one goes.
    static uint32_t total = 0;
    const ITexture& texture = *picture.texture;
    Log(Level::Trace, L"Create Text Texture Size : Width %d, Height %d, Memory %d, Total  %d", texture.GetInfo().width,
        texture.GetInfo().height, texture.GetSize(), total += texture.GetSize());
}

Text2::~Text2() {
    writer->manager.texts.erase(this);
    writer->manager.pool.Release(picture);
}

void Text2::Refill(const std::wstring& other) {
    // Given back before drawing, so that the new picture can take the same texture if the size
    // fits.
    writer->manager.pool.Release(picture);
    picture = writer->Render(other, glyphs);
    // The stored quads point at places in the old picture. References that LayoutInBox returned
    // end here.
    layouts.clear();
}

Math::Vector2 Text2::Measure(const std::wstring& other, int width) {
    TextLines lines = writer->BreakLines(other, glyphs, width);
    return {lines.width, lines.height};
}

int Text2::CountLines(const std::wstring& other, int width) {
    return int(writer->BreakLines(other, glyphs, width).lines.size());
}

// The result is overwritten by the next call. There is no box, so the flags align the text around
// the origin.
const IText2::Geometry& Text2::Layout(const std::wstring& other, uint32_t flags, uint32_t color, int width) {
    Place(other, {}, nullptr, flags, width, color, geometry);
    return geometry;
}

// Looks for a layout with the same string and the same settings and builds one only if there is
// none. A new entry may move the others of that string, so a returned reference should not be kept
// across calls.
const IText2::Geometry& Text2::LayoutInBox(
    const std::wstring& other, Math::Rect box, Math::Rect clip, uint32_t flags, bool wrap, uint32_t color) {
    std::vector<Entry>& entries = layouts[other];
    auto found = std::ranges::find_if(entries, [&](const Entry& entry) {
        return entry.box == box && entry.clip == clip && entry.flags == flags && entry.wrap == wrap &&
               entry.color == color;
    });
    if (found == entries.end()) {
        found = entries.insert(found, {box, clip, flags, wrap, color, 0, {}});
        Place(other, box, &clip, flags, wrap ? int(box.Width()) : 0, color, found->geometry);
    }
    found->purges = 0;
    return found->geometry;
}

void Text2::PurgeLayouts() {
    // A layout that was just asked for passes the first purge with a count of 1 and goes at the
    // second.
    for (auto& [key, entries] : layouts) std::erase_if(entries, [](Entry& entry) { return ++entry.purges > 1; });
    std::erase_if(layouts, [](auto& entry) { return entry.second.empty(); });
}

// Walks through the lines and adds a quad for each character that is at least partly visible.
void Text2::Place(const std::wstring& other, const Math::Rect& box, const Math::Rect* clip, uint32_t flags, int width,
    uint32_t color, Geometry& result) {
    TextLines lines = writer->BreakLines(other, glyphs, width);
    result = {picture.texture, {}, lines.width, lines.height};
    const ITexture::Info& size = picture.texture->GetInfo();
    auto align = [](float begin, float room, uint32_t isCentered, uint32_t isAtEnd) {
        // Half of the room is cut to whole pixels: 15 gives 7. A text larger than its box has
        // negative room and sticks out on both sides.
        return begin + (isCentered ? std::trunc(room / 2) : isAtEnd ? room : 0);
    };
    float y = align(box.top, box.Height() - lines.height, flags & AlignMiddle, flags & AlignBottom);
    for (const TextLine& line : lines.lines) {
        float x = align(box.left, box.Width() - float(line.width), flags & AlignCenter, flags & AlignRight);
        for (wchar_t c : line.text) {
            const Math::Rect* cell = Find(glyphs, c);
            if (!cell) continue;
            // Between pixels a letter would be blurred.
            float left = std::round(x), top = std::round(y);
            Math::Rect at{left, top, left + cell->Width(), top + cell->Height()}, seen = at;
            if (clip)
                seen = {std::max(at.left, clip->left), std::max(at.top, clip->top), std::min(at.right, clip->right),
                    std::min(at.bottom, clip->bottom)};
            // A character wholly outside the clip gives no quad but still moves x on.
            if (seen.left < seen.right && seen.top < seen.bottom) {
                // The way from the screen to the texture. For a cell at 42 drawn at 100, u is -58;
                // if the clip begins at 105, the quad starts at 47 in the texture, so the letter
                // is cut and not squeezed.
                float u = cell->left - at.left, v = cell->top - at.top, w = float(size.width), h = float(size.height);
                result.quads.push_back(
                    {{(seen.left + u) / w, (seen.top + v) / h, (seen.right + u) / w, (seen.bottom + v) / h}, seen,
                        color});
            }
            x += cell->Width() + writer->GetStep();
        }
        y += writer->GetLineAdvance();
    }
}

}
