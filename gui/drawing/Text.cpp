/*
 * Lays out and draws text at the current scale: glyphs are made in screen pixels, sizes are given
 * back in interface units, and drawing starts on whole pixels. Text keeps its glyphs and builds
 * the geometry anew when its words or style change, while Label breaks its lines once and keeps a
 * picture for each. The fading kinds lower their alpha step by step, in Update or in Draw.
 */
#include "gui/drawing/Text.h"

#include "base/Log.h"
#include "graphics/IGraphics.h"
#include "graphics/IRender.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <algorithm>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

static com_ptr<Graphics::IMaterial> GetMaterial() {
    return MirvoCEGUI::MirvoCEGUIInstance().GetSystem().graphics->GetMaterial(L"Shaders/GUI/Materials.xml|Sprite");
}

// The point of a room that a text with these flags lies around.
static Math::Vector2 GetAlignedPoint(uint32_t flags, Math::Vector2 room) {
    using namespace Graphics;
    return {flags & AlignCenter  ? room.x / 2
            : flags & AlignRight ? room.x
                                 : 0,
        flags & AlignMiddle   ? room.y / 2
        : flags & AlignBottom ? room.y
                              : 0};
}

// Letters are drawn with as many pixels as the screen has for them.
static float GetScale() { return MirvoCEGUI::MirvoCEGUIInstance().GetScale(); }
// Rounded up, so 101 units at scale 1.5 get 152 pixels; a negative width counts as 0.
static int ToPixels(int units) { return int(std::ceil(float(std::max(units, 0)) * GetScale())); }

static void DrawOnWholePixels(auto& glyphs, const com_ptr<Graphics::IMaterial>& material, Math::Vector2 at) {
    // The glyphs already have GetScale in them, so size divides it out: at text scale 1.5 and
    // drawing scale 1 they shrink to two thirds.
    float scale = MirvoCEGUI::MirvoCEGUIInstance().GetDrawingScale(), size = scale / GetScale();
    Math::Matrix4 world =
        Math::Scaling({size, size, 1}) * Math::Translation({std::floor(at.x * scale), std::floor(at.y * scale), 0});
    MirvoCEGUI::MirvoCEGUIInstance().GetSystem().render->DrawObject(
        glyphs, {.material = material, .world = &world, .layer = Graphics::Layer::Labels});
}

Text::Text(const std::wstring& font, const TextStyle& style)
    : writer(MirvoCEGUI::MirvoCEGUIInstance().GetSystem().graphics->GetTextWriter2(font, GetScale())),
      material(GetMaterial()), style(style) {
    if (!writer) Log(Level::Data, L"can not found text writer %s", font);
}

Math::Vector2 Text::GetSize() const { return Math::Vector2{geometry.width, geometry.height} * (1 / GetScale()); }
float Text::GetLineHeight() const { return writer ? writer->GetLineAdvance() / GetScale() : 0; }

void Text::SetText(const std::wstring& shown, Locale::Parameters::Values values) {
    SetPlainText(Locale::LocalizeText(shown, std::move(values)));
}

void Text::SetPlainText(const std::wstring& shown) {
    if (shown == text) return;
    text = shown;
    glyphs = writer && !text.empty() ? writer->CreateSharedText(text) : nullptr;
    Layout();
}

void Text::SetStyle(const TextStyle& to) {
    style = to;
    Layout();
}

void Text::SetAlpha(uint8_t alpha) {
    style.color = uint32_t(alpha) << 24 | (style.color & 0xFFFFFF);
    // Recolours the finished quads without a new layout; the style has the same colour, so the
    // next Layout keeps it.
    for (auto& quad : geometry.quads) quad.color = style.color;
}

void Text::Layout() {
    geometry = {};
    if (!glyphs) return;
    std::wstring seen = text;
    bool isCut = style.ellipsis && style.width > 0;
    // Drops one more letter of the original text each round: "Hello" becomes "Hell...", then
    // "Hel...". If nothing fits, "..." alone remains.
    for (size_t length = text.size(); isCut && length && glyphs->Measure(seen).x > float(ToPixels(style.width));)
        seen = text.substr(0, --length) + L"...";
    geometry = glyphs->Layout(seen, style.flags, style.color, isCut ? 0 : ToPixels(style.width));
}

int Text::CountLines() const { return glyphs ? glyphs->CountLines(text, ToPixels(style.width)) : 0; }

void Text::Draw() const {
    Math::Vector2 room{std::max(box.x, 0.f), std::max(box.y, 0.f)};
    // A text larger than the box widens the room, so 120 centred in 100 is laid around 60 and
    // starts at the box's edge instead of 10 before it.
    if (box.x > 0 && box.y > 0) room = {std::max(box.x, GetSize().x), std::max(box.y, GetSize().y)};
    DrawOnWholePixels(geometry, material, position + GetAlignedPoint(style.flags, room));
}

Label::Label(const std::wstring& font, const std::wstring& text, uint32_t flags, int width) : material(GetMaterial()) {
    auto writer = MirvoCEGUI::MirvoCEGUIInstance().GetSystem().graphics->GetTextWriter(font, GetScale());
    if (!writer) Log(Level::Data, L"Create TextWriter Failed %s", font);
    if (!writer || text.empty()) return;
    std::wstring broken = width > 0 ? writer->BreakLines(text, ToPixels(width), writer->GetFontInfo().WordWrap) : text;
    for (std::wstring& line : StringUtil::Split(broken, L'\n')) {
        // Spaces at the end would push centred or right-aligned lines aside. A line of spaces
        // becomes empty, as npos + 1 is 0.
        line.resize(line.find_last_not_of(L' ') + 1);
        lines.push_back({writer->CreateText(line, flags | Graphics::WholePixels), 0});
    }
    const float step = writer->GetTextSize(L"\n").y / 2, last = float(lines.size() - 1) * step;
    // The negative room lifts the first line: three lines with a step of 20 start at -20 for the
    // middle, at -40 for the bottom and at 0 for the top.
    const float first = GetAlignedPoint(flags, {0, -last}).y;
    for (size_t i = 0; i < lines.size(); ++i) lines[i].y = std::round(first + float(i) * step);
}

Math::Vector2 Label::GetSize() const {
    Math::Vector2 size;
    for (const auto& [picture, y] : lines)
        size = {std::max(size.x, picture->GetWidth()), y - lines.front().y + picture->GetHeight()};
    return size * (1 / GetScale());
}

void Label::SetColor(Math::Vector4 color) {
    for (Line& line : lines) line.picture->SetColor(color);
}

void Label::SetAlpha(float alpha) {
    for (Line& line : lines) line.picture->SetAlpha(uint8_t(std::clamp(alpha, 0.f, 1.f) * 255));
}

void Label::Draw(Math::Vector2 at) const {
    // The line's y is in pixels but the place is in units, hence the division.
    for (const auto& [picture, y] : lines) DrawOnWholePixels(*picture, material, at + Math::Vector2{0, y / GetScale()});
}

void FadingTextLabel::StartFade(bool on, float seconds) {
    fading = on;
    delay = seconds;
    alpha = 1;
    SetAlpha(255);
}

void FadingTextLabel::Update(float seconds) {
    if (!fading) return;
    delay -= seconds;
    // A full fade takes a third of a second after the delay; steps of 0.1 seconds give 0.7, 0.4,
    // 0.1 and 0.
    if (delay < 0) alpha = std::max(0.f, alpha - 3 * seconds);
    SetAlpha(uint8_t(alpha * 255));
}

void TextBitmap::SetText(const Graphics::FontInfo& font, const std::wstring& text, uint8_t alpha) {
    SetTextInRect(font, text, {}, 0, alpha);
}

void TextBitmap::SetTextInRect(
    const Graphics::FontInfo& font, const std::wstring& text, const Math::Rect& box, uint32_t flags, uint8_t alpha) {
    using namespace Graphics;
    IGraphics& graphics = *MirvoCEGUI::MirvoCEGUIInstance().GetSystem().graphics;
    if (!material) material = GetMaterial();
    int width = ToPixels(int(box.Width()));
    picture = graphics.CreateTextWriter(font.Scaled(GetScale()))
                  ->CreateText(text, flags | WholePixels, font.WordWrap ? width : 0, font.WordWrap ? 0 : width);
    anchor = Math::Vector2{box.left, box.top} + GetAlignedPoint(flags, {box.Width(), box.Height()});
    this->alpha = alpha;
}

void TextBitmap::Draw() {
    // Falls by 2 with each Draw once the time has come, so 255 takes 128 calls and the pace
    // follows the number of draws.
    if (fade && std::chrono::steady_clock::now() > *fade) alpha = std::max(0, alpha - 2);
    // A finished fade is forgotten, so the next text isn't faded by it.
    if (!alpha) fade.reset();
    if (!picture || !alpha) return;
    picture->SetAlpha(uint8_t(alpha));
    DrawOnWholePixels(*picture, material, position + anchor);
}

}
