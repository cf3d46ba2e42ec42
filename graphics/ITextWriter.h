#pragma once

#include "base/Math.h"
#include "graphics/ITexture.h"

#include <array>
#include <map>
#include <vector>

namespace Kesk::Graphics {

// A font set-up, as font files name it: "ui2/KeskFont/fonts.xml|Default".
struct FontInfo {
    static constexpr auto TypeName = L"Font";
    std::wstring FontName, Name, Material;
    float Size = 10; // of the em square, in pixels
    float AlphaFactor = 1;
    Math::Vector4 Color = {1, 1, 1, 1}, OutlineColor = {1, 1, 1, 1}, ShadowColor = {0, 0, 0, 1};
    float OutlineWidth = 1;
    Math::Vector2 ShadowOffset;
    float CharacterSpace = 0, LineSpace = 0; // of ITextWriter2 only
    bool Bold = false, Italic = false, Underline = false, StrikeOut = false;
    bool Outline = false, Shadow = false, Vertical = false, Horizontal = false;
    bool MultiColor = false;         // an outlined text keeps its colours
    bool RenderOutlineFirst = false; // the fill comes above the outline
    bool NoAntialias = false;
    bool TwoWrites = false; // draws the second step twice
    bool WordWrap = false;

    FontInfo Scaled(float by) const {
        FontInfo scaled = *this;
        for (float* pixels : {&scaled.Size, &scaled.OutlineWidth, &scaled.ShadowOffset.x, &scaled.ShadowOffset.y,
                 &scaled.CharacterSpace, &scaled.LineSpace})
            *pixels *= by;
        return scaled;
    }

    void Fields(auto& f) {
        f(L"FontName", FontName);
        f(L"Name", Name);
        f.Optional(L"Material", Material);
        f.Optional(L"Size", Size);
        f.Optional(L"AlphaFactor", AlphaFactor);
        f.Optional(L"Color", Color);
        f.Optional(L"OutlineColor", OutlineColor);
        f.Optional(L"OutlineWidth", OutlineWidth);
        f.Optional(L"ShadowColor", ShadowColor);
        f.Optional(L"ShadowOffset", ShadowOffset);
        f.Optional(L"CharacterSpace", CharacterSpace);
        f.Optional(L"LineSpace", LineSpace);
        f.Optional(L"Bold", Bold);
        f.Optional(L"Italic", Italic);
        f.Optional(L"Underline", Underline);
        f.Optional(L"StrikeOut", StrikeOut);
        f.Optional(L"Outline", Outline);
        f.Optional(L"Shadow", Shadow);
        f.Optional(L"Vertical", Vertical);
        f.Optional(L"Horizontal", Horizontal);
        f.Optional(L"MultiColor", MultiColor);
        f.Optional(L"RenderOutlineFirst", RenderOutlineFirst);
        f.Optional(L"NoAntialias", NoAntialias);
        f.Optional(L"TwoWrites", TwoWrites);
        f.Optional(L"WordWrap", WordWrap);
    }
};

// How a text lies around its anchor or in its box.
enum TextFlags : uint32_t {
    AlignRight = 0x2,
    AlignCenter = 0x4,
    AlignBottom = 0x20,
    AlignBaseline = 0x40,
    AlignMiddle = 0x80,
    WholePixels = 0x200,
};

// A text as one picture.
class IText : public ReferenceCounted {
public:
    virtual const std::wstring& GetText() const = 0;
    virtual float GetWidth() const = 0;
    virtual float GetHeight() const = 0;

    // Around the anchor at 0, 0.
    virtual Math::Rect GetRect() const = 0;
    virtual Math::Rect GetTextureCoordinates() const = 0;
    virtual com_ptr<ITexture> GetTexture() = 0;

    // Of the corners: left top, right top, right bottom, left bottom.
    virtual const std::array<uint32_t, 4>& GetColors() const = 0;
    virtual void SetColors(const std::array<Math::Vector4, 4>& colors) = 0;
    virtual void SetAlpha(uint8_t alpha) = 0;
    void SetColor(Math::Vector4 color) { SetColors({color, color, color, color}); }
};

// Draws each text as one picture, with outlines and shadows of any form: titles, labels, numbers.
class ITextWriter : public Resource::CachedResource {
public:
    virtual const FontInfo& GetFontInfo() const = 0;

    // A width above 0 breaks lines; of a line wider than the clip width only the end is seen.
    virtual com_ptr<IText> CreateText(
        const std::wstring& text, uint32_t flags = 0, int width = 0, int clipWidth = 0) = 0;
    virtual com_ptr<IText> CreateTextWithSize(
        const std::wstring& text, float size, uint32_t flags = 0, int width = 0) = 0;
    virtual com_ptr<ITextWriter> CloneWithSize(float size) = 0;

    // The text with a line feed wherever it reaches the width.
    virtual std::wstring BreakLines(const std::wstring& text, int width, bool byWord) = 0;

    // Breaks only behind blanks and punctuation, or, when not asked to, anywhere if there is none. Unused by the game.
    virtual std::wstring BreakLinesAtCandidates(
        const std::wstring& text, int width, bool onlyAtCandidates, bool skipLeadingBlanks) = 0;
    virtual Math::Vector2 GetTextSize(const std::wstring& text, size_t count = std::wstring::npos) = 0;
};

// A picture of single characters, from which any text of these characters is laid out.
class IText2 : public ReferenceCounted {
public:
    struct Quad {
        Math::Rect texture, position;
        uint32_t color;
    };

    struct Geometry {
        com_ptr<ITexture> texture;
        std::vector<Quad> quads;
        float width = 0, height = 0;
    };

    virtual const std::wstring& GetText() const = 0;
    virtual com_ptr<ITexture> GetTexture() = 0;

    // Where each character stands in the texture, in pixels. Unused by the game.
    virtual const std::map<wchar_t, Math::Rect>& GetGlyphs() const = 0;

    // Around an anchor at 0, 0; a width above 0 breaks lines. The result stays until the next layout.
    virtual const Geometry& Layout(const std::wstring& text, uint32_t flags, uint32_t color, int width = 0) = 0;

    // Cut off at the clip rectangle. Unused by the game.
    virtual const Geometry& LayoutInBox(
        const std::wstring& text, Math::Rect box, Math::Rect clip, uint32_t flags, bool wrap, uint32_t color) = 0;
    virtual Math::Vector2 Measure(const std::wstring& text, int width = 0) = 0;
    virtual int CountLines(const std::wstring& text, int width = 0) = 0;
};

// Draws each character once and lays texts out from them: chats, lists, edit boxes.
class ITextWriter2 : public Resource::CachedResource {
public:
    virtual const FontInfo& GetFontInfo() const = 0;
    virtual com_ptr<IText2> CreateText(const std::wstring& text) = 0;

    // Texts of the same characters share one object.
    virtual com_ptr<IText2> CreateSharedText(const std::wstring& text) = 0;

    // Drops the shared texts that nobody else holds.
    virtual void PurgeSharedTexts() = 0;
    virtual void RefillText(const std::wstring& text, IText2& object) = 0; // unused by the game
    virtual com_ptr<ITextWriter2> CloneWithSize(float size) = 0;

    virtual size_t CountFittingCharacters(const std::wstring& text, int width) = 0; // unused by the game
    virtual Math::Vector2 MeasureText(const std::wstring& text, int width = 0) = 0;
    virtual int CountTextLines(const std::wstring& text, int width = 0) = 0; // unused by the game
    virtual float GetLineAdvance() const = 0;
    virtual float GetAscent() const = 0;
    virtual float GetDescent() const = 0;
};

}
