/*
 * Draws text and simple shapes into an image in memory and hands its pixels out. Pango lays out
 * the letters and Cairo paints them. Measuring, drawing and outlining text go through one loop
 * over the lines, so they agree on where letters stand, and both shapes share one step that fills
 * and strokes. Cairo's path and colour and the layout's text and font are shared state, so each
 * drawing call sets what it needs and leaves no path behind.
 */
#include "platform/canvas/Canvas.h"

#include "base/StringUtil.h"
#include "platform/canvas/FontMap.h"

#include <algorithm>
#include <numbers>
#include <pango/pangocairo.h>

namespace Kesk::Platform {

Canvas::Canvas(int width, int height) : width(width), height(height) {
    surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo = cairo_create(surface);
    cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
    PangoContext* context = pango_font_map_create_context(GetFontMap());
    layout = pango_layout_new(context);
    // The layout holds its own reference to the context.
    g_object_unref(context);
    // ForEachLine splits the text itself, so the layout must not break it into paragraphs again.
    pango_layout_set_single_paragraph_mode(layout, true);
    // Comes last because it changes both the Cairo context and the layout.
    SetAntialias(true);
}

Canvas::~Canvas() {
    g_object_unref(layout);
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
}

// Shapes take the mode from the Cairo context, letters from the font options in the layout's
// context, so both are set.
void Canvas::SetAntialias(bool on) {
    cairo_antialias_t mode = on ? CAIRO_ANTIALIAS_GRAY : CAIRO_ANTIALIAS_NONE;
    cairo_set_antialias(cairo, mode);
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, mode);
    cairo_font_options_set_hint_style(options, on ? CAIRO_HINT_STYLE_SLIGHT : CAIRO_HINT_STYLE_FULL);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_ON);
    pango_cairo_context_set_font_options(pango_layout_get_context(layout), options);
    cairo_font_options_destroy(options);
    // The layout may have kept results from the old options; this makes it compute them again.
    pango_layout_context_changed(layout);
}

static void SetColor(cairo_t* cairo, uint32_t color) {
    // For 0x80FF0000 this gives red 255 / 255 = 1 and alpha 128 / 255, about 0.5.
    auto channel = [&](int shift) { return (color >> shift & 255) / 255.; };
    cairo_set_source_rgba(cairo, channel(16), channel(8), channel(0), channel(24));
}

// With size 12, ascent 11.1 and line spacing 13.8, text at 0, 0 starts at x = 2, with baselines at
// y = 11 and, from 24.9, y = 25.
template <class Action>
int Canvas::ForEachLine(const Font& font, std::wstring_view text, Math::Vector2 at, Action action) {
    // Counts once for a whole text, however many lines it has.
    ++callCount;
    pango_layout_set_font_description(layout, font.description.get());
    PangoAttrList* attributes = pango_attr_list_new();
    auto add = [&](PangoAttribute* attribute) { pango_attr_list_insert(attributes, attribute); };
    // Letters measured one by one have to add up to the text.
    add(pango_attr_font_features_new("kern=0, liga=0"));
    if (font.style & Underline) add(pango_attr_underline_new(PANGO_UNDERLINE_SINGLE));
    if (font.style & StrikeOut) add(pango_attr_strikethrough_new(true));
    // The attributes have no range, so they cover each line's text that is set below.
    pango_layout_set_attributes(layout, attributes);
    pango_attr_list_unref(attributes);

    int count = 0;
    // The <= lets an empty text count as one line, and "a\n" as two, the second one empty.
    for (size_t begin = 0; begin <= text.size(); ++count) {
        size_t end = std::min(text.find(L'\n', begin), text.size());
        std::string line = StringUtil::ToUtf8(text.substr(begin, end - begin));
        // For a line of blanks alone nothing is found, and npos + 1 is 0, which empties it.
        line.resize(line.find_last_not_of(" \r") + 1);
        pango_layout_set_text(layout, line.data(), int(line.size()));
        // Whole pixels keep letters alike wherever they stand.
        float x = std::round(at.x + font.size / 6),
              y = std::round(at.y + font.ascent + float(count) * font.lineSpacing);
        // The line belongs to the layout and holds only until the next text is set, so the action
        // must use it at once.
        action(pango_layout_get_line_readonly(layout, 0), x, y);
        begin = end + 1;
    }
    return count;
}

Math::Vector2 Canvas::MeasureText(const Font& font, std::wstring_view text) {
    int widest = 0;
    int lines = ForEachLine(font, text, {}, [&](PangoLayoutLine* line, float, float) {
        PangoRectangle box;
        pango_layout_line_get_extents(line, nullptr, &box);
        widest = std::max(widest, box.width);
    });
    // Pango counts in 1 / PANGO_SCALE pixels. A widest line of 30 pixels at size 12 gives 30 + 4 =
    // 34, a sixth of the size on each side.
    return {float(widest) / PANGO_SCALE + font.size / 3, float(lines) * font.lineSpacing};
}

void Canvas::DrawText(const Font& font, std::wstring_view text, Math::Vector2 at, uint32_t color) {
    SetColor(cairo, color);
    ForEachLine(font, text, at, [&](PangoLayoutLine* line, float x, float y) {
        cairo_move_to(cairo, x, y);
        pango_cairo_show_layout_line(cairo, line);
    });
    // A point left over from the text would be joined to the next ellipse by a line.
    cairo_new_path(cairo);
}

void Canvas::OutlineText(const Font& font, std::wstring_view text, Math::Vector2 at, uint32_t color, float penWidth) {
    SetColor(cairo, color);
    cairo_set_line_width(cairo, penWidth);
    ForEachLine(font, text, at, [&](PangoLayoutLine* line, float x, float y) {
        cairo_move_to(cairo, x, y);
        pango_cairo_layout_line_path(cairo, line);
        // Stroking also empties the path, so the next line starts afresh.
        cairo_stroke(cairo);
    });
}

// Works on the path that the caller has built. The pen comes after the fill and is centred on the
// edge, so a width of 4 covers 2 pixels of the fill and reaches 2 beyond it.
void Canvas::DrawShape(uint32_t color, uint32_t penColor, float penWidth) {
    ++callCount;
    SetColor(cairo, color);
    cairo_fill_preserve(cairo);
    if (penWidth > 0) {
        SetColor(cairo, penColor);
        cairo_set_line_width(cairo, penWidth);
        cairo_stroke_preserve(cairo);
    }
    cairo_new_path(cairo);
}

void Canvas::DrawEllipse(const Math::Rect& box, uint32_t color, uint32_t penColor, float penWidth) {
    // Scaling by 0 would put the Cairo context into an error state, which lasts and stops all
    // later drawing.
    if (box.Width() <= 0 || box.Height() <= 0) return;
    cairo_save(cairo);
    cairo_translate(cairo, (box.left + box.right) / 2, (box.top + box.bottom) / 2);
    cairo_scale(cairo, box.Width() / 2, box.Height() / 2);
    cairo_arc(cairo, 0, 0, 1, 0, 2 * std::numbers::pi);
    // The path keeps its stretched form, but the pen is no longer scaled. In a box of 100 by 20 it
    // would otherwise be 50 times as wide across and 10 times as high.
    cairo_restore(cairo);
    DrawShape(color, penColor, penWidth);
}

void Canvas::DrawRectangle(const Math::Rect& box, uint32_t color, uint32_t penColor, float penWidth) {
    cairo_rectangle(cairo, box.left, box.top, box.Width(), box.Height());
    DrawShape(color, penColor, penWidth);
}

void Canvas::Clear(int clearedWidth, int clearedHeight) {
    cairo_save(cairo);
    // This operator erases to 0 whatever the colour; restoring brings back normal painting.
    cairo_set_operator(cairo, CAIRO_OPERATOR_CLEAR);
    cairo_rectangle(cairo, 0, 0, clearedWidth, clearedHeight);
    cairo_fill(cairo);
    cairo_restore(cairo);
}

// Cairo keeps colours darkened by their alpha.
static uint32_t Brighten(uint32_t pixel) {
    uint32_t alpha = pixel >> 24;
    // Without alpha there is nothing to divide by, and full alpha has darkened nothing.
    if (alpha == 0 || alpha == 255) return pixel;
    // Half of alpha is added to round: a channel of 64 at alpha 128 becomes (16320 + 64) / 128 =
    // 128. A darkened channel is at most alpha, so the result stays within 255 and can't spill
    // into its neighbour.
    auto channel = [&](int shift) { return ((pixel >> shift & 255) * 255 + alpha / 2) / alpha << shift; };
    return alpha << 24 | channel(16) | channel(8) | channel(0);
}

void Canvas::Read(int readWidth, int readHeight, uint32_t* pixels, int rowLength) const {
    // Drawing that is still pending has to reach the memory before it is read.
    cairo_surface_flush(surface);
    auto source = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(surface));
    readWidth = std::min(readWidth, width);
    // A row of the surface is exactly width pixels long, as 4-byte pixels need no padding.
    // rowLength counts pixels too, and what lies outside the canvas is left untouched in the
    // target.
    for (int y = 0; y < std::min(readHeight, height); ++y)
        std::transform(source + y * width, source + y * width + readWidth, pixels + y * rowLength, Brighten);
}

}
