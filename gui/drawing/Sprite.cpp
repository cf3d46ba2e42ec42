/*
 * Turns pieces of a picture sheet into coloured quads and hands them to the renderer in one call
 * per group. Tables or single pictures fill the list of quads; setters then change position, size,
 * colour or visibility in place, and drawing reads that list anew each time. A frame derives the
 * places of its pieces from one content rectangle, so its setters for position, size, visibility
 * and tail end by placing the pieces again.
 */
#include "gui/drawing/Sprite.h"

#include "graphics/IGraphics.h"
#include "graphics/IRender.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <cmath>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Math::Vector2;

Vector2 GetAnchorPoint(int anchor, Vector2 size) {
    constexpr Vector2 shares[] = {
        {0.5f, 0.5f}, {0, 0}, {0.5f, 0}, {1, 0}, {1, 0.5f}, {1, 1}, {0.5f, 1}, {0, 1}, {0, 0.5f}};
    // A negative anchor becomes huge as size_t, so it too falls back to the default point instead
    // of reading outside the table.
    Vector2 share = size_t(anchor) < std::size(shares) ? shares[anchor] : Vector2();
    return {std::trunc(size.x * share.x), std::trunc(size.y * share.y)};
}

SpriteGroup::SpriteGroup(const UiTableEntry& table) {
    SetMaterial(table.MaterialInfo.MaterialName);
    // Pieces are looked up by the names "0", "1" and so on. A missing number adds no quad, so the
    // pieces after it move down one index.
    for (size_t i = 0; i < table.SpriteInfos.size(); ++i)
        if (const SpriteRegion* region = Find(table.SpriteInfos, std::to_wstring(i))) AddQuad(*region);
}

SpriteGroup::SpriteGroup(const SpriteInfo& info) {
    SetMaterial(info.Material);
    AddQuad(info).visible = true;
}

// Without it nothing is drawn.
void SpriteGroup::SetMaterial(const std::wstring& name) {
    // Reset first, so a failed load leaves no material and DrawWith returns early rather than
    // showing the former sheet.
    material.Reset();
    try {
        material = MirvoCEGUI::MirvoCEGUIInstance().GetSystem().graphics->GetMaterial(name);
    } catch (const Exception& error) { Log(Level::Fallback, L"%s isn't drawn: %s", name, error.What()); }
}

void SpriteGroup::SetRealTexture(const std::wstring& name) {
    realTexture.Reset();
    if (name.empty()) return;
    try {
        realTexture = MirvoCEGUI::MirvoCEGUIInstance().GetSystem().graphics->GetTexture(name);
    } catch (const Exception& error) { Log(Level::Fallback, L"SetGuildInfo : %s", error.What()); }
}

SpriteRect& SpriteGroup::AddQuad(const SpriteRegion& region) {
    // The reference points into the vector, so a later AddQuad may leave it dangling.
    return quads.emplace_back(SpriteRect{.source = region, .size = region.Size});
}

void SpriteGroup::SetVisible(bool visible) {
    for (SpriteRect& quad : quads) quad.visible = visible;
}

void SpriteGroup::SetAlpha(uint8_t alpha) {
    for (SpriteRect& quad : quads) quad.color = uint32_t(alpha) << 24 | (quad.color & 0xFFFFFF);
}

void SpriteGroup::DrawWith(const Math::Matrix4* world) const {
    if (!material) return;
    Vector2 sheet{1, 1};
    if (const Graphics::ITexture* texture = material->GetTexture("diffuse_tex"))
        sheet = {float(texture->GetInfo().width), float(texture->GetInfo().height)};

    static std::vector<Graphics::Vertex::PositionColorTexture2> vertices; // keeps its memory
    vertices.clear();
    for (const SpriteRect& quad : quads) {
        if (!quad.visible) continue;
        Vector2 to = quad.position + quad.size, from = quad.source.Position, end = from + quad.source.Size;
        // Division by the sheet's size below turns this into 0 to 1, whatever size the real
        // texture has.
        if (realTexture) from = {}, end = sheet; // all of it
        for (const auto& vertex : Graphics::Vertex::MakeQuad({quad.position.x, quad.position.y, to.x, to.y}, quad.color,
                 {from.x / sheet.x, from.y / sheet.y, end.x / sheet.x, end.y / sheet.y}))
            vertices.push_back(vertex);
    }
    float scale = MirvoCEGUI::MirvoCEGUIInstance().GetDrawingScale();
    // The world matrix applies first, then the scale, so a pivot stays in unscaled units.
    Math::Matrix4 scaled = (world ? *world : Math::Matrix4()) * Math::Scaling({scale, scale, 1});
    MirvoCEGUI::MirvoCEGUIInstance().GetSystem().render->Draw({.quads = vertices,
        .material = material,
        .texture = realTexture,
        .world = scale == 1 ? world : &scaled,
        .layer = Graphics::Layer::Labels});
}

void SpriteGroup::DrawRotated(float angle, int anchor) const {
    if (quads.empty()) return;
    Vector2 pivot = quads[0].position + GetAnchorPoint(anchor, quads[0].size);
    Math::Matrix4 turn;
    turn.SetXAxis({std::cos(angle), std::sin(angle), 0});
    turn.SetYAxis({-std::sin(angle), std::cos(angle), 0});
    turn = Math::Translation({-pivot.x, -pivot.y, 0}) * turn * Math::Translation({pivot.x, pivot.y, 0});
    DrawWith(&turn);
}

FrameSprite::FrameSprite(const UiTableEntry& table) : SpriteGroup(table) { SetVisible(true); }

void FrameSprite::SetVisible(bool visible) {
    SpriteGroup::SetVisible(visible);
    // The base shows the tail pieces too; Place hides them again unless the chosen side has a
    // tail.
    Place();
}

void FrameSprite::SetPosition(Vector2 to) {
    position = {std::trunc(to.x), std::trunc(to.y)};
    Place();
}

void FrameSprite::SetSize(Vector2 to) {
    size = {std::trunc(to.x), std::trunc(to.y)};
    Place();
}

void FrameSprite::SetTail(Side side, int offset) {
    tailSide = side;
    tailOffset = offset;
    Place();
}

void FrameSprite::Place() {
    // Each piece lies before the content, behind it or on it, in both directions. What lies on it is stretched.
    auto put = [&](int piece, int column, int row) {
        SpriteRect& quad = GetQuad(piece);
        Vector2 own = quad.source.Size;
        auto getOffset = [](int where, float ownLength, float length) {
            if (where < 0) return -ownLength;
            return where > 0 ? length : 0;
        };
        quad.size = {column ? own.x : size.x, row ? own.y : size.y};
        // With content of 100 by 50 at (10, 10), a left top corner of 8 by 8 lands at (2, 2) and
        // the right lower one at (110, 60).
        quad.position = position + Vector2{getOffset(column, own.x, size.x), getOffset(row, own.y, size.y)};
    };
    constexpr struct {
        int column, row;
    } places[] = {{0, 0}, {-1, -1}, {1, -1}, {1, 1}, {-1, 1}, {-1, 0}, {0, -1}, {1, 0}, {0, 1}};
    for (int piece = 0; piece < 9; ++piece) put(piece, places[piece].column, places[piece].row);

    // The edge in two parts with the tail between them.
    constexpr struct {
        int first, second, tail;
        float Vector2::*along;
    } sides[] = {{5, 12, 15, &Vector2::y}, {6, 13, 16, &Vector2::x}, {7, 14, 17, &Vector2::y}, {8, 9, 10, &Vector2::x}};
    for (size_t piece = 9; piece < quads.size(); ++piece) quads[piece].visible = false;
    auto [first, second, tail, along] = sides[tailSide];
    // The tail has the highest index of the three, so this check covers the second part as well. A
    // hidden edge means a hidden frame, which gets no tail.
    if (size_t(tail) >= quads.size() || !quads[first].visible) return;

    for (int piece : {second, tail}) put(piece, places[first].column, places[first].row);
    float length = quads[tail].source.Size.*along, whole = size.*along;
    // For a side of 100 and a tail of 20, offset -1 leaves 40 before the tail; offset 15 leaves 5,
    // so the tail covers 5 to 25 and the second part the remaining 75.
    float before = tailOffset < 0 ? std::trunc((whole - length) / 2) : float(tailOffset) - std::trunc(length / 2);
    before = std::clamp(before, 0.f, std::max(0.f, whole - length));
    quads[first].size.*along = before;
    quads[tail].position.*along += before;
    quads[tail].size.*along = length;
    quads[second].position.*along += before + length;
    quads[second].size.*along = whole - before - length;
    quads[second].visible = quads[tail].visible = true;
}

}
