#pragma once

#include "graphics/IMaterial.h"
#include "graphics/ITextWriter.h"
#include "runtime/locale/Locale.h"

#include <chrono>
#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

struct TextStyle {
    uint32_t color = 0xFFFFFFFF;
    uint32_t flags = 0;    // Graphics::TextFlags: around its place, or in its box
    int width = -1;        // where lines are broken
    bool ellipsis = false; // cuts a long text short instead
};

// A text outside of the widgets: over heads, in balloons, on gauges. It lies as sprites do.
class Text {
public:
    static constexpr auto DefaultFont = L"ui2/KeskFont/Old/Fonts.xml|Default";

    explicit Text(const std::wstring& font = DefaultFont, const TextStyle& style = {});

    // Our own text is translated; the values stand for names in it and are shown as they are.
    void SetText(const std::wstring& text, Locale::Parameters::Values values = {});
    void SetPlainText(const std::wstring& text); // what a player wrote
    const std::wstring& GetText() const { return text; }
    void SetStyle(const TextStyle& to); // unused by the game
    const TextStyle& GetStyle() const { return style; }
    void SetAlpha(uint8_t alpha);

    // A box grows with its text.
    void SetPosition(Math::Vector2 to) { position = to; }
    void SetBox(Math::Vector2 size) { box = size; }

    Math::Vector2 GetSize() const;
    float GetLineHeight() const;
    int CountLines() const;
    void Draw() const;

private:
    void Layout();

    com_ptr<Graphics::ITextWriter2> writer;
    com_ptr<Graphics::IMaterial> material;
    com_ptr<Graphics::IText2> glyphs;
    Graphics::IText2::Geometry geometry;
    std::wstring text;
    TextStyle style;
    Math::Vector2 position, box;
};

// A name or a title, shown as it is: a picture for each line, which lies as the flags say.
class Label {
public:
    Label() = default;
    Label(const std::wstring& font, const std::wstring& text, uint32_t flags = Graphics::AlignCenter, int width = 0);

    Math::Vector2 GetSize() const;
    void SetColor(Math::Vector4 color);
    void SetAlpha(float alpha);
    void Draw(Math::Vector2 at) const;

private:
    struct Line {
        com_ptr<Graphics::IText> picture;
        float y; // in pixels
    };

    com_ptr<Graphics::IMaterial> material;
    std::vector<Line> lines;
};

// A line of chat that vanishes after a while. The game itself doesn't use it.
class FadingTextLabel : public Text {
public:
    using Text::Text;

    float GetHeight() const { return GetLineHeight() * float(CountLines()); }
    void StartFade(bool on, float delay);
    void Update(float seconds);
    float GetAlpha() const { return alpha; }

private:
    bool fading = false;
    float delay = 0, alpha = 1;
};

// A text as one picture, which has its colours, outline and shadow from its font. The game itself doesn't use it.
class TextBitmap {
public:
    void SetText(const Graphics::FontInfo& font, const std::wstring& text, uint8_t alpha = 255);

    // It lies in the box as the flags say (Graphics::TextFlags). Of a line that is too long only the end is seen,
    // unless the font wraps words.
    void SetTextInRect(const Graphics::FontInfo& font, const std::wstring& text, const Math::Rect& box,
        uint32_t flags = 0, uint8_t alpha = 255);

    void SetPosition(Math::Vector2 to) { position = to; }

    // It vanishes step by step, with each drawing, once this time is over.
    void StartFade(std::chrono::milliseconds delay) { fade = std::chrono::steady_clock::now() + delay; }
    void Draw();

private:
    com_ptr<Graphics::IMaterial> material;
    com_ptr<Graphics::IText> picture;
    Math::Vector2 position, anchor;
    int alpha = 255;
    std::optional<std::chrono::steady_clock::time_point> fade;
};

}
