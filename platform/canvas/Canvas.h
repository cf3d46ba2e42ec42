#pragma once

#include "base/Math.h"
#include "platform/canvas/Font.h"

#include <span>

struct _cairo;
struct _cairo_surface;
struct _PangoLayout;

namespace Kesk::Platform {

// A picture for texts and shapes. Colours are 0xAARRGGBB; what was not drawn is 0.
class Canvas {
public:
    explicit Canvas(int width = 1024, int height = 512);
    ~Canvas();
    Canvas(const Canvas&) = delete;

    int GetWidth() const { return width; }
    int GetHeight() const { return height; }

    // On by default.
    void SetAntialias(bool on);

    // The box that DrawText fills when it draws at 0, 0: lines end at line feeds, blanks at a line's end don't count,
    // and on both sides stands a sixth of the font's size.
    Math::Vector2 MeasureText(const Font& font, std::wstring_view text);

    void DrawText(const Font& font, std::wstring_view text, Math::Vector2 at, uint32_t color);

    // Draws only the letters' edges, half of the pen inside them.
    void OutlineText(const Font& font, std::wstring_view text, Math::Vector2 at, uint32_t color, float penWidth);

    // Fills them up to their edges, on which the pen draws; a pen of width 0 draws nothing.
    void DrawEllipse(const Math::Rect& box, uint32_t color, uint32_t penColor = 0, float penWidth = 0);
    void DrawRectangle(const Math::Rect& box, uint32_t color, uint32_t penColor = 0, float penWidth = 0);

    // Empties the upper left part.
    void Clear(int width, int height);

    // How often something was measured or drawn.
    int GetCallCount() const { return callCount; }

    // Copies the upper left part, top row first, with whole colours and the coverage in the alpha byte.
    void Read(int width, int height, uint32_t* pixels, int rowLength) const;

private:
    // Calls with each line, which is ready in the layout, and the place of its baseline; gives the number of lines.
    template <class Action> int ForEachLine(const Font& font, std::wstring_view text, Math::Vector2 at, Action action);

    void DrawShape(uint32_t color, uint32_t penColor, float penWidth);

    int width, height, callCount = 0;
    _cairo_surface* surface;
    _cairo* cairo;
    _PangoLayout* layout;
};

}
