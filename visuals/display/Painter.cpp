/*
 * Gathers quads in lists and draws them in batches with one shader effect. Add appends four
 * vertices and either extends the last batch or opens a new one. Fade reserves a cell on a shared
 * texture, the easel, for something that is to be drawn there first, and adds the quad that shows
 * the cell. Flush draws the separate list onto the easel and then the painter's own list, and it
 * leaves both filled, so Clear has to come before the next picture.
 */
#include "visuals/display/Painter.h"

#include "base/fileio/DamagedFile.h"
#include "graphics/Adapter.h"
#include "platform/device/D3DX.h"
#include "runtime/resource/Resource.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace Kesk::Vorxen::Display {

using Math::Vector3;

constexpr int BatchQuads = 1024, EaselSide = 1024;

static uint32_t Pack(Vector3 color, float alpha) {
    // Adding a half rounds to the nearest step: 0.5 becomes 128. Values outside 0 to 1 are
    // clamped, as they would spill into the neighbouring bytes.
    auto byte = [](float part) { return uint32_t(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(alpha) << 24 | byte(color.x) << 16 | byte(color.y) << 8 | byte(color.z);
}

void Quads::Add(IDirect3DTexture9* sheet, const Math::Rect& area, const std::array<Vector3, 4>& corners, const Ink& ink,
    const Ink* lower, Pass pass) {
    // Only neighbours are joined, which keeps the order of painting; quads that alternate between
    // two sheets therefore cost a draw call each. A batch also ends when the shared indices are
    // used up.
    if (batches.empty() || batches.back().sheet != sheet || batches.back().pass != pass ||
        batches.back().quads == BatchQuads)
        batches.push_back({sheet, pass, 0});
    ++batches.back().quads;
    // The additive share of the ink travels in the alpha byte of the glow.
    uint32_t color = Pack(ink.color, ink.alpha), glow = Pack(ink.glow, ink.add);
    vertices.push_back({corners[0], color, glow, area.left, area.top});
    vertices.push_back({corners[1], color, glow, area.right, area.top});
    // Affects the last two corners, so the colour runs from the upper edge to the lower one.
    if (lower) color = Pack(lower->color, lower->alpha), glow = Pack(lower->glow, lower->add);
    vertices.push_back({corners[2], color, glow, area.right, area.bottom});
    vertices.push_back({corners[3], color, glow, area.left, area.bottom});
}

void Quads::Add(const Picture& picture, const Plane& plane, const Ink& ink) {
    // The pivot is the point of the picture that comes to lie on the plane's origin.
    Vector3 corner = plane.At(-picture.pivot.x, -picture.pivot.y);
    Vector3 across = plane.right * picture.size.x, down = plane.down * picture.size.y;
    Add(picture.sheet.Get(), picture.area, {corner, corner + across, corner + across + down, corner + down}, ink);
}

Painter::Painter(IDirect3DDevice9& device) : device(device) {
    std::string errors, text = Resource::ResourceInstance().Read(L"Shaders/Scene/Sprites.fx");
    effect = D3DXCreateEffect(device, text, {}, nullptr, {}, errors);
    if (!effect)
        throw Fail<FileIO::DamagedFileException>(L"Shaders/Scene/Sprites.fx: %s", StringUtil::FromUtf8(errors));
    effect->SetTechnique(effect->GetTechniques().front());

    constexpr int Bytes = BatchQuads * 6 * sizeof(uint16_t);
    indices = device.CreateBuffer(Bytes);
    auto* index = reinterpret_cast<uint16_t*>(indices->Lock(0, Bytes, D3DLOCK_DISCARD));
    // The same two triangles for each quad, quad 1 being 4, 5, 6 and 4, 6, 7. The highest index is
    // 4095, which fits 16 bits, and later batches reuse the buffer with another base vertex.
    for (int quad = 0; quad < BatchQuads; ++quad)
        for (int corner : {0, 1, 2, 0, 2, 3}) *index++ = uint16_t(quad * 4 + corner);
    indices->Unlock();
}

Painter::~Painter() = default;

void Painter::Clear() {
    for (Quads* quads : {static_cast<Quads*>(this), &apart}) quads->vertices.clear(), quads->batches.clear();
    // Lets Fade fill the easel from its top again.
    lastCell = {};
}

std::optional<Plane> Painter::Fade(const Plane& plane, const Math::Rect& area, float pixelsPerUnit, float alpha) {
    constexpr float Gap = 2;
    float width = area.Width() * pixelsPerUnit, height = area.Height() * pixelsPerUnit;
    // Cells are set in rows with a gap between them: after a cell that ends at 100.4 the next
    // begins at 103. If it would cross the right edge, it starts a new row below the tallest cell
    // of this one.
    float x = std::ceil(lastCell.right) + Gap, y = lastCell.top;
    if (x + width > EaselSide) x = Gap, y = std::ceil(lastCell.bottom) + Gap;
    // No room is no error: the caller gets no plane, and nothing has been added or reserved.
    if (x + width > EaselSide || y + height + Gap > EaselSide) return {};
    if (!easel)
        easel = device.CreateTexture(EaselSide, EaselSide, 1, D3DUSAGE_RENDERTARGET, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT);
    if (!easel) return {};

    // The bottom keeps the greatest value of the row, so that the next row clears its tallest
    // cell.
    lastCell = {x, y, x + width, std::max(lastCell.bottom, y + height)};
    // The alpha applies to the cell as a whole, so parts that overlap within it don't show through
    // one another.
    Add({easel, {x / EaselSide, y / EaselSide, (x + width) / EaselSide, (y + height) / EaselSide},
            {area.Width(), area.Height()}, {-area.left, -area.top}},
        plane, {.alpha = alpha});
    // Maps the caller's units to texels of the cell: with left at -20, 2 pixels per unit and x at
    // 2, the origin is 42, and -20 falls on 2 again.
    return Plane{{x - area.left * pixelsPerUnit, y - area.top * pixelsPerUnit, 0.5f}, {pixelsPerUnit, 0, 0},
        {0, pixelsPerUnit, 0}};
}

void Painter::Flush(const Math::Matrix4& matrix) {
    // Must come first, as the painter's own quads take the easel as a texture.
    if (!apart.vertices.empty()) DrawApart();
    if (!vertices.empty()) Draw(*this, matrix, ownBuffer);
}

void Painter::DrawApart() {
    // The surrounding drawing goes on afterwards, so its target, depth surface and viewport are
    // kept and put back at the end.
    com_ptr<IDirect3DTexture9> target = device.GetRenderTarget();
    com_ptr<IDirect3DSurface9> depth = device.GetDepthStencilSurface();
    D3DVIEWPORT9 viewport = device.GetViewport();

    // Only the rows in use are cleared and drawn. The same number goes into the viewport and the
    // matrix, so a unit stays one texel.
    int rows = std::min(int(lastCell.bottom) + 2, EaselSide);
    device.SetDepthStencilSurface(nullptr);
    device.SetRenderTarget(easel);
    device.SetViewport({0, 0, EaselSide, rows});
    device.Clear(D3DCLEAR_TARGET, 0, 1, 0);
    Draw(apart, Math::OrthoOffCenterLH(0, EaselSide, 0, float(rows), 0, 1), apartBuffer);

    device.SetRenderTarget(target);
    device.SetDepthStencilSurface(depth);
    // Set after the target, because Direct3D 9 resets the viewport to the full size of a new
    // target.
    device.SetViewport(viewport);
}

// As the player has chosen. The nearest of the smaller levels is half the work of two, and a single texel a quarter of
// that.
static void SetFilters(IDirect3DDevice9& device) {
    const Graphics::Adapter& adapter = Graphics::Config2::Instance().GetAdapter(0);
    int limit = adapter.GetProperty(L"MipMapFilteringLimit");
    // A setting of 5 is neutral, 0 gives a bias of 1 and 10 gives -1. The sampler state takes the
    // float's bits as an integer.
    float bias = float(5 - adapter.GetProperty(L"MipMapLodBias")) * 0.2f;
    const uint32_t within = limit > 0 ? D3DTEXF_LINEAR : D3DTEXF_POINT;
    device.SetSamplerState(0, D3DSAMP_MINFILTER, within);
    device.SetSamplerState(0, D3DSAMP_MAGFILTER, within);
    device.SetSamplerState(0, D3DSAMP_MIPFILTER, limit > 1 ? D3DTEXF_LINEAR : D3DTEXF_POINT);
    device.SetSamplerState(0, D3DSAMP_MIPMAPLODBIAS, std::bit_cast<uint32_t>(bias));
}

void Painter::Draw(const Quads& quads, const Math::Matrix4& matrix, com_ptr<IDirect3DBuffer9>& buffer) {
    int bytes = int(quads.vertices.size() * sizeof(Vertex));
    // Twice what is needed, so that a slowly growing scene doesn't make a new buffer each frame.
    if (!buffer || buffer->GetSize() < bytes) buffer = device.CreateBuffer(bytes * 2, D3DUSAGE_DYNAMIC);
    std::memcpy(buffer->Lock(0, bytes, D3DLOCK_DISCARD), quads.vertices.data(), bytes);
    buffer->Unlock();

    effect->GetParameterByName("wvp")->SetMatrix(matrix);
    EffectParameter& sheet = *effect->GetParameterByName("sheet");
    device.SetStreamSource(buffer, 0, sizeof(Vertex));
    // Has to match the layout of Vertex; the glow goes in as the specular colour.
    device.SetFVF(D3DFVF_XYZ | D3DFVF_DIFFUSE | D3DFVF_SPECULAR | D3DFVF_TEX1);
    device.SetIndices(indices);
    int first = 0, pass = -1;
    for (const Batch& batch : quads.batches) {
        sheet.SetTexture(batch.sheet);
        // Starting at -1 makes the first batch begin its pass. Within a running pass, a changed
        // texture reaches the device only through CommitChanges.
        if (std::exchange(pass, batch.pass) != batch.pass) {
            effect->BeginPass(pass);
            SetFilters(device);
        } else effect->CommitChanges();
        // The first vertex of the batch is the base for the shared indices, which start at 0 for
        // each batch.
        device.DrawIndexedPrimitive(D3DPT_TRIANGLELIST, first, 0, batch.quads * 2);
        first += batch.quads * 4;
    }
}

}
