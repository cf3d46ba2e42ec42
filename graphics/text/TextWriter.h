/*
 * Declares the writer that turns a font description into pictures of whole strings. CreateText and
 * the line breakers serve callers, while Render is there for the texts, which call it again when
 * their picture was evicted.
 */
#pragma once

#include "graphics/text/TextManager.h"

namespace Kesk::Graphics {

class TextWriter : public ITextWriter {
public:
    TextWriter(TextManager& manager, const FontInfo& info)
        : manager(manager), info(info), font(manager.MakeFont(info)) {}

    const FontInfo& GetFontInfo() const override { return info; }
    com_ptr<IText> CreateText(const std::wstring& text, uint32_t flags, int width, int clipWidth) override;
    // The clone is held by nobody else, but the text keeps a reference to it, so it lives as long
    // as the text does.
    com_ptr<IText> CreateTextWithSize(const std::wstring& text, float size, uint32_t flags, int width) override {
        return CloneWithSize(size)->CreateText(text, flags, width);
    }
    com_ptr<ITextWriter> CloneWithSize(float size) override;
    std::wstring BreakLines(const std::wstring& text, int width, bool byWord) override;
    std::wstring BreakLinesAtCandidates(
        const std::wstring& text, int width, bool onlyAtCandidates, bool skipLeadingBlanks) override;
    Math::Vector2 GetTextSize(const std::wstring& text, size_t count) override;

    // Draws lines as they are. Of a text wider than the clip width only the end is seen; 0 shows all.
    TextPicture Render(const std::wstring& text, int clipWidth);

    // Not owned: the manager has to outlive its writers and their texts, which reach the pool
    // through it.
    TextManager& manager;

private:
    std::wstring BreakBetweenWords(const std::wstring& text, int width);
    std::wstring BreakAnywhere(const std::wstring& text, int width);
    float Measure(std::wstring_view text) { return manager.pool.canvas.MeasureText(font, text).x; }
    void DrawLetters(const std::wstring& text, Math::Vector2 at, uint32_t color, uint32_t outlineColor);

    FontInfo info;
    Platform::Font font;
};

}
