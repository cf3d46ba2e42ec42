/*
 * Declares a writer that keeps a font's measures and a text object that keeps a picture of single
 * characters. The writer measures, draws and breaks lines; the text holds the results, namely
 * glyphs, picture and layouts, and asks its writer for each new one. Text2 keeps its writer alive
 * by a reference.
 */
#pragma once

#include "graphics/text/TextLayout.h"
#include "graphics/text/TextManager.h"

namespace Kesk::Graphics {

class TextWriter2 : public ITextWriter2 {
public:
    // Where characters stand in a texture, and how large they are.
    using Glyphs = std::map<wchar_t, Math::Rect>;

    TextWriter2(TextManager& manager, const FontInfo& info);

    const FontInfo& GetFontInfo() const override { return info; }
    com_ptr<IText2> CreateText(const std::wstring& text) override;
    com_ptr<IText2> CreateSharedText(const std::wstring& text) override;
    void PurgeSharedTexts() override;
    void RefillText(const std::wstring& text, IText2& object) override;
    com_ptr<ITextWriter2> CloneWithSize(float size) override;

    size_t CountFittingCharacters(const std::wstring& text, int width) override;
    Math::Vector2 MeasureText(const std::wstring& text, int width) override;
    int CountTextLines(const std::wstring& text, int width) override;
    float GetLineAdvance() const override { return lineAdvance; }
    float GetAscent() const override { return ascent; }
    float GetDescent() const override { return descent; }

    // Added to a cell's width to reach the next character.
    float GetStep() const { return step; }

    // Draws each character of the text once.
    TextPicture Render(const std::wstring& text, Glyphs& glyphs);
    // Needs the glyphs of the picture that will show the text, so that the lines match what is
    // drawn.
    TextLines BreakLines(const std::wstring& text, const Glyphs& glyphs, int width) const;

    TextManager& manager;

private:
    // How much larger outline and shadow make a character.
    Math::Vector2 GetFrame() const;
    // Gives sizes only, with each cell at 0, 0; Render fills in the places.
    Glyphs MeasureCharacters(const std::wstring& text);
    void DrawCharacter(wchar_t character, Math::Vector2 at);

    FontInfo info;
    Platform::Font font;
    // The step is usually negative, as it takes back the margins in each cell. With no character
    // space, a frame of 2 and a blank of 4.4 it is 0 - 2 - 5 = -7.
    float step, lineAdvance, lineHeight, ascent, descent;
    // By distinct characters. The entries hold this writer through their texts, so
    // PurgeSharedTexts must run for it to be freed.
    std::map<std::wstring, com_ptr<IText2>> sharedTexts;
};

class Text2 : public IText2 {
public:
    Text2(com_ptr<TextWriter2> writer, const std::wstring& text);
    ~Text2() override;

    const std::wstring& GetText() const override { return text; }
    com_ptr<ITexture> GetTexture() override { return picture.texture; }
    const std::map<wchar_t, Math::Rect>& GetGlyphs() const override { return glyphs; }
    const Geometry& Layout(const std::wstring& text, uint32_t flags, uint32_t color, int width) override;
    const Geometry& LayoutInBox(
        const std::wstring& text, Math::Rect box, Math::Rect clip, uint32_t flags, bool wrap, uint32_t color) override;
    Math::Vector2 Measure(const std::wstring& text, int width) override;
    int CountLines(const std::wstring& text, int width) override;

    TextWriter2& GetWriter() const { return *writer; }

    // Draws the characters of another text in place of its own.
    void Refill(const std::wstring& text);

    // Forgets the layouts that nobody asked for since the purge before the last one.
    void PurgeLayouts();

private:
    // One stored layout; all fields from box to color have to match for it to be used again.
    struct Entry {
        Math::Rect box, clip;
        uint32_t flags;
        bool wrap;
        uint32_t color;
        int purges; // since it was asked for
        Geometry geometry;
    };

    // Without a clip all quads are kept whole; a width of 0 is what LayoutInBox passes for no
    // wrapping.
    void Place(const std::wstring& text, const Math::Rect& box, const Math::Rect* clip, uint32_t flags, int width,
        uint32_t color, Geometry& result);

    com_ptr<TextWriter2> writer;
    std::wstring text;
    // Must stay before the picture: the constructor lets Render fill the glyphs while it
    // initialises the picture.
    TextWriter2::Glyphs glyphs;
    TextPicture picture;
    // The last result of Layout, used again by each call.
    Geometry geometry;
    std::map<std::wstring, std::vector<Entry>> layouts;
};

}
