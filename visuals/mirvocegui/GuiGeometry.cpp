/*
 * Collects a widget's triangles in whole pixels and draws them within a given area. Appending
 * fills the vertices and groups them into batches by texture and clipping; Draw uploads them if
 * they have changed and issues one call for each batch. Whatever alters the look takes a new
 * version through Change, while setting an equal translation or clipping region doesn't.
 */
#include "visuals/mirvocegui/GuiGeometry.h"

#include "visuals/mirvocegui/GuiRenderer.h"

#include <CEGUI/Vertex.h>

#include <cstring>

namespace Kesk::Vorxen::MirvoCEGUI {

// Rectangles that don't meet give one with its sides reversed, which GetArea counts as 0.
Math::Rect Intersect(const Math::Rect& a, const Math::Rect& b) {
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

static Math::Rect Span(const Math::Rect& a, const Math::Rect& b) {
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}

Math::Rect Unite(const Math::Rect& a, const Math::Rect& b) { return !GetArea(a) ? b : !GetArea(b) ? a : Span(a, b); }

// Halves go the same way on both sides of a letter, whatever their last digits say.
float GuiGeometry::ToPixels(float units) const { return std::floor(units * renderer.scale + 0.51f); }

void GuiGeometry::setTranslation(const CEGUI::Vector3f& to) {
    const Math::Matrix4 moved = Math::Translation({ToPixels(to.d_x), ToPixels(to.d_y), 0});
    if (!(std::exchange(matrix, moved) == moved)) Change();
}

void GuiGeometry::setClippingRegion(const CEGUI::Rectf& region) {
    // Place and size are rounded apart, so that the quads may reach a pixel further than the region.
    float slack = renderer.scale == 1 ? 0 : 1;
    Math::Rect wanted{
        ToPixels(region.left()), ToPixels(region.top()), ToPixels(region.right()), ToPixels(region.bottom())};
    if (GetArea(wanted)) wanted.right += slack, wanted.bottom += slack;
    if (std::exchange(clip, wanted) != wanted) Change();
}

void GuiGeometry::appendGeometry(const CEGUI::Vertex* added, CEGUI::uint count) {
    bool isLive = texture && texture->isLive;
    if (batches.empty() || batches.back().texture != texture || batches.back().clipped != clipping)
        batches.push_back({texture, 0, clipping, isLive});
    for (const CEGUI::Vertex& vertex : std::span(added, count)) {
        CEGUI::Colour colour = vertex.colour_val;
        // Draw blends live textures with a source factor of one, so the alpha has to be multiplied
        // in here: white at 0.5 becomes 0.5 in each colour.
        if (float alpha = colour.getAlpha(); isLive)
            colour.setRGB(colour.getRed() * alpha, colour.getGreen() * alpha, colour.getBlue() * alpha);
        float x = ToPixels(vertex.position.d_x), y = ToPixels(vertex.position.d_y);
        // The first vertex starts the extent anew, which is why reset can leave the old one
        // standing.
        extent = vertices.empty() ? Math::Rect{x, y, x, y} : Span(extent, {x, y, x, y});
        vertices.push_back({x, y, 0, colour.getARGB(), vertex.tex_coords.d_x, vertex.tex_coords.d_y});
    }
    batches.back().count += int(count);
    isUploaded = false;
    Change();
}

// Translation and clipping region stay as they are.
void GuiGeometry::reset() {
    vertices.clear();
    batches.clear();
    texture = nullptr;
    clipping = true;
    Change();
}

bool GuiGeometry::IsLive() const { return std::ranges::any_of(batches, &Batch::isLive); }

Math::Rect GuiGeometry::GetBounds() const {
    if (vertices.empty()) return {};
    // Reversed and far outside, so that the first corner replaces all four sides.
    Math::Rect bounds{1e9f, 1e9f, -1e9f, -1e9f};
    for (float x : {extent.left, extent.right})
        for (float y : {extent.top, extent.bottom}) {
            Math::Vector4 at = Math::Vector4{x, y, 0, 1} * matrix;
            bounds = Span(bounds, {std::floor(at.x), std::floor(at.y), std::ceil(at.x), std::ceil(at.y)});
        }
    // A single batch without clipping may reach beyond the region, so then the whole extent
    // counts.
    return std::ranges::all_of(batches, &Batch::clipped) ? Intersect(bounds, clip) : bounds;
}

void GuiGeometry::draw() const { renderer.Draw(*this); }

void GuiGeometry::Draw(const Math::Rect& area) const {
    if (!GetArea(Intersect(area, GetBounds()))) return;
    IDirect3DDevice9& device = renderer.GetDevice();
    if (!std::exchange(isUploaded, true)) {
        int bytes = int(vertices.size() * sizeof(Vertex));
        // The buffer only grows; a smaller geometry uses the front of the old one.
        if (!buffer || buffer->GetSize() < bytes) buffer = device.CreateBuffer(bytes);
        std::memcpy(buffer->Lock(0, bytes, D3DLOCK_DISCARD), vertices.data(), size_t(bytes));
        buffer->Unlock();
    }
    device.SetStreamSource(buffer, 0, sizeof(Vertex));
    device.SetTransform(D3DTS_WORLD, matrix);
    int first = 0;
    for (const Batch& batch : batches) {
        device.SetRenderState(D3DRS_SRCBLEND, batch.isLive ? D3DBLEND_ONE : D3DBLEND_SRCALPHA);
        // The area limits every batch, the region only the clipped ones. Both need the scissor
        // test that GuiRenderer::SetStates turns on.
        device.SetScissorRect(batch.clipped ? Intersect(area, clip) : area);
        device.SetTexture(0, batch.texture ? batch.texture->GetPicture() : nullptr);
        device.DrawPrimitive(D3DPT_TRIANGLELIST, first, batch.count / 3);
        // The batches lie one behind the other in the buffer, and `first` counts vertices, not
        // triangles.
        first += batch.count;
    }
}

}
