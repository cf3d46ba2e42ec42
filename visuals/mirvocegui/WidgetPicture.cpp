/*
 * Keeps the widgets drawn in a texture of the target's size and brings it up to date where they
 * differ from the last call. Draw has FindChanges compare the widgets with the list in shown,
 * which yields the changed areas and, where bounds differ, new quads for the covered parts. Then
 * Redraw renews those areas of the texture and LayOn copies the covered parts to the target. If
 * more than half has changed, the widgets go straight to the target and the texture is marked
 * stale. FindChanges must run before Redraw, which relies on shown having an entry for each widget
 * at the same index.
 */
#include "visuals/mirvocegui/WidgetPicture.h"

#include <cstring>

namespace Kesk::Vorxen::MirvoCEGUI {

// Areas that touch become one.
static void AddArea(std::vector<Math::Rect>& areas, Math::Rect added) {
    if (!GetArea(added)) return;
    auto overlaps = [&](const Math::Rect& area) { return GetArea(Intersect(area, added)) > 0; };
    // The search starts anew after each union, because the grown area may reach others: 5 to 25
    // joins 0 to 10, becomes 0 to 25 and then meets 20 to 30 as well. So the areas in the list
    // never overlap, and Draw can add up their sizes without counting a pixel twice.
    for (auto other = areas.begin(); (other = std::ranges::find_if(areas, overlaps)) != areas.end(); areas.erase(other))
        added = Unite(added, *other);
    areas.push_back(added);
}

// Only right before a draw: the software renderer finishes all its work at each change, even one that is undone.
static void SetFilter(IDirect3DDevice9& device, D3DTEXTUREFILTERTYPE filter) {
    for (auto state : {D3DSAMP_MINFILTER, D3DSAMP_MAGFILTER}) device.SetSamplerState(0, state, filter);
}

// Where something has come, gone, or taken another place in the order.
std::vector<Math::Rect> WidgetPicture::FindChanges(std::span<const GuiGeometry* const> widgets) {
    std::vector<Math::Rect> areas;
    // A live widget counts as changed at each call, even when its version is the same.
    for (const GuiGeometry* widget : widgets)
        if (widget->IsLive()) AddArea(areas, Intersect(widget->GetBounds(), whole));
    if (std::ranges::equal(widgets, shown, {}, &GuiGeometry::GetVersion, &Shown::version)) return areas;

    std::vector<Shown> former = std::exchange(shown, {});
    shown.reserve(widgets.size());
    for (const GuiGeometry* widget : widgets)
        shown.push_back({widget->GetVersion(), Intersect(widget->GetBounds(), whole)});
    // Returns the entries that both lists have, in the order of the first, and marks the bounds of
    // the others. A widget with a new version is missing from both sides, so both its old and its
    // new place are marked.
    auto keepCommon = [&](const std::vector<Shown>& list, const std::vector<Shown>& other) {
        std::vector<uint64_t> versions(other.size());
        std::ranges::transform(other, versions.begin(), &Shown::version);
        std::ranges::sort(versions);
        std::vector<Shown> common;
        common.reserve(list.size());
        for (const Shown& entry : list)
            if (std::ranges::binary_search(versions, entry.version)) common.push_back(entry);
            else AddArea(areas, entry.bounds);
        return common;
    };
    std::vector<Shown> before = keepCommon(former, shown), after = keepCommon(shown, former);
    // What is left differs only in order. If 1 2 3 has become 2 1 3, the first two places differ
    // and are drawn again, while 3 stays as it is.
    for (size_t i = 0; i < std::min(before.size(), after.size()); ++i)
        if (before[i].version != after[i].version) AddArea(areas, after[i].bounds);
    if (!std::ranges::equal(former, shown, {}, &Shown::bounds, &Shown::bounds)) FindCoveredParts();
    return areas;
}

void WidgetPicture::Draw(std::span<const GuiGeometry* const> widgets) {
    D3DSURFACE_DESC target = device.GetRenderTarget()->GetLevelDesc(0);
    if (Math::Rect area{0, 0, float(target.Width), float(target.Height)}; std::exchange(whole, area) != area) {
        picture =
            device.CreateTexture(target.Width, target.Height, 1, D3DUSAGE_RENDERTARGET, target.Format, target.Pool);
        // An empty list makes each widget count as new, so the quads are made again for the new
        // size.
        shown.clear();
        // Without widgets FindChanges returns early and makes no quads, so the old count has to go
        // here.
        coveredTriangles = 0;
        isStale = true;
    }
    std::vector<Math::Rect> changes = FindChanges(widgets);
    float changed = 0;
    for (const Math::Rect& area : changes) changed += GetArea(area);

    // For a movie or a fade the picture would only be in the way.
    if (changed > GetArea(whole) / 2) {
        // The texture misses what is drawn now, so the next call that uses it must draw it whole.
        isStale = true;
        SetFilter(device, D3DTEXF_LINEAR);
        for (const GuiGeometry* widget : widgets) widget->Draw(whole);
        return;
    }
    if (std::exchange(isStale, false)) changes = {whole};
    if (!changes.empty()) Redraw(widgets, changes);
    LayOn();
}

void WidgetPicture::Redraw(std::span<const GuiGeometry* const> widgets, std::span<const Math::Rect> areas) {
    // Both are put back at the end, since the caller goes on drawing to them.
    com_ptr<IDirect3DTexture9> screen = device.GetRenderTarget();
    com_ptr<IDirect3DSurface9> depth = device.GetDepthStencilSurface();
    device.SetRenderTarget(picture);
    device.SetDepthStencilSurface({});
    for (const Math::Rect& area : areas) {
        // Clear stays inside the viewport, so the rest of the texture keeps its picture.
        device.SetViewport({int(area.left), int(area.top), int(area.Width()), int(area.Height())});
        device.Clear(D3DCLEAR_TARGET, 0, 1, 0);
    }
    // Setting a target makes the viewport cover all of it again, which undoes the small ones from
    // the loop above.
    device.SetRenderTarget(picture);
    SetFilter(device, D3DTEXF_LINEAR);
    // Widgets are the outer loop, so that in each area they still lie on one another from back to
    // front.
    for (size_t i = 0; i < widgets.size(); ++i)
        for (const Math::Rect& area : areas)
            if (GetArea(Intersect(area, shown[i].bounds))) widgets[i]->Draw(area);
    device.SetRenderTarget(screen);
    device.SetDepthStencilSurface(depth);
}

// A quad for each run of tiles on which a widget lies.
void WidgetPicture::FindCoveredParts() {
    constexpr int Tile = 32;
    // Rounds up to whole tiles: 32 pixels need one, 33 need two.
    auto tiles = [](float pixels) { return (int(pixels) + Tile - 1) / Tile; };
    int columns = tiles(whole.right), rows = tiles(whole.bottom);
    std::vector<bool> isCovered(size_t(columns * rows));
    // The bounds were cut to the whole target in FindChanges, which keeps the tile indices inside
    // the grid.
    for (const auto& [version, bounds] : shown)
        for (int y = int(bounds.top) / Tile; GetArea(bounds) && y < tiles(bounds.bottom); ++y)
            for (int x = int(bounds.left) / Tile; x < tiles(bounds.right); ++x)
                isCovered[size_t(y * columns + x)] = true;

    std::vector<GuiGeometry::Vertex> vertices;
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            // Where the run begins; x moves on to the first tile after it.
            int first = x;
            while (x < columns && isCovered[size_t(y * columns + x)]) ++x;
            if (x == first) continue;
            for (auto [column, row] :
                {std::pair(first, y), {x, y}, {x, y + 1}, {first, y}, {x, y + 1}, {first, y + 1}}) {
                // The last tiles may reach past the target: at a width of 1000, a run over columns
                // 30 and 31 goes from 960 to 1000 instead of 1024, and across the texture from
                // 0.96 to 1.
                float atX = std::min(float(column * Tile), whole.right),
                      atY = std::min(float(row * Tile), whole.bottom);
                vertices.push_back({atX, atY, 0, 0xFFFFFFFF, atX / whole.right, atY / whole.bottom});
            }
        }
    // Set before the return below, so that LayOn draws nothing when no tile is covered.
    coveredTriangles = int(vertices.size() / 3);
    int bytes = int(vertices.size() * sizeof vertices[0]);
    if (!bytes) return;
    if (!covered || covered->GetSize() < bytes) covered = device.CreateBuffer(bytes);
    // Discarding gives fresh memory, so the card may still be reading the former quads while these
    // are written.
    std::memcpy(covered->Lock(0, bytes, D3DLOCK_DISCARD), vertices.data(), size_t(bytes));
    covered->Unlock();
}

// Without a graphics card, copying texels as they are is several times as fast as anything else.
void WidgetPicture::LayOn() {
    if (!coveredTriangles) return;
    // Takes the first argument as it is instead of combining it with the vertex colour.
    for (auto state : {D3DTSS_COLOROP, D3DTSS_ALPHAOP}) device.SetTextureStageState(0, state, D3DTOP_SELECTARG1);
    // The texture is as large as the target, so each pixel has its own texel and there is nothing
    // to smooth.
    SetFilter(device, D3DTEXF_POINT);
    device.SetRenderState(D3DRS_SCISSORTESTENABLE, false);
    // The colours are added in full, without being multiplied by the texture's alpha.
    device.SetRenderState(D3DRS_SRCBLEND, D3DBLEND_ONE);
    device.SetTransform(D3DTS_WORLD, {});
    device.SetTexture(0, picture.Get());
    device.SetStreamSource(covered, 0, sizeof(GuiGeometry::Vertex));
    device.DrawPrimitive(D3DPT_TRIANGLELIST, 0, coveredTriangles);
}

}
