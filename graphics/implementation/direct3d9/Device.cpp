/*
 * Turns batches of recorded draws into Direct3D 9 calls and looks after the targets and the reset
 * of the device. DrawBatch makes any pending clear, sets up the effect for each item, joins
 * neighbouring quads and passes the result to Draw, which checks the range and picks the kind of
 * call. SetRenderTarget notes which clears a newly bound depth buffer needs, and Clear crosses
 * them off. A reset runs through OnDeviceLost, Reset and OnDeviceReset, in this order.
 */
#include "graphics/implementation/direct3d9/Device.h"

#include "graphics/implementation/direct3d9/Material.h"
#include "graphics/implementation/direct3d9/Texture.h"

#include <algorithm>

namespace Kesk::Graphics {

namespace {

// Turns a number of vertices into one of primitives: a strip of 10 has (10 - 2) / 1 = 8 triangles,
// a list of 10 has 3 and leaves one vertex over.
struct PrimitiveRow {
    D3DPRIMITIVETYPE type;
    int verticesEach, verticesMore;

    int GetCount(int vertices) const { return (vertices - verticesMore) / verticesEach; }
};

// By PrimitiveType; quads are drawn as triangles, with indices.
constexpr PrimitiveRow Primitives[] = {
    {D3DPT_TRIANGLELIST, 3, 0},
    {D3DPT_LINELIST, 2, 0},
    {D3DPT_POINTLIST, 1, 0},
    {D3DPT_LINESTRIP, 1, 1},
    {D3DPT_TRIANGLEFAN, 1, 2},
    {D3DPT_TRIANGLELIST, 3, 0},
    {D3DPT_TRIANGLESTRIP, 1, 2},
};

void Require(HRESULT result, const wchar_t* failure) {
    // Anything but D3D_OK throws, even another success code; Report takes the same view but only
    // logs.
    if (result != D3D_OK) throw Fail(L"%s = %s", failure, GetDirect3DErrorText(result));
}

void Report(HRESULT result, const wchar_t* failure) {
    if (result != D3D_OK) Log(Level::Warning, L"%s", failure);
}

// A count of 0 means the rest of the buffer: with 100 vertices and a start of 20 that is 80.
int GetCount(const DrawCall& call) { return call.count ? call.count : call.buffer->GetCount() - call.start; }

// Whether an item only draws the quads behind those of another one.
bool Continues(const DrawItem& item, int count, const DrawItem& next) {
    // The count is that of the whole run so far, so a run from 0 with 8 vertices goes on with a
    // start of 8. Matrices are compared by place, not by value, so equal ones that were pushed
    // separately end the run.
    const DrawCall &a = *item.call, &b = *next.call;
    return a.buffer == b.buffer && a.start + count == b.start && a.material == b.material && a.texture == b.texture &&
           !item.parameters && !next.parameters && item.world == next.world && item.view == next.view &&
           item.projection == next.projection && !a.indices && !b.indices &&
           static_cast<const Buffer&>(*a.buffer).GetInfo().type == PrimitiveType::QuadList;
}

// Moves the near plane onto a plane of the view space; what lies behind that one is cut off.
void MakeOblique(Math::Matrix4& projection, const Math::Vector4& plane) {
    // Rewrites the depth column so that points on the plane get depth 0 and the far corner
    // opposite to it gets 1. With near 1, far 2 and the plane (0, 0, 1, -1), distance is 1 - 0.5 =
    // 0.5 and the column becomes 0, 0, 2, -2, just what it was. It divides by p[0][0], p[1][1] and
    // p[3][2], so none of them may be zero.
    auto sign = [](float value) { return float((value > 0) - (value < 0)); };
    auto& p = projection.m;
    float distance = plane.x * sign(plane.x) / p[0][0] + plane.y * sign(plane.y) / p[1][1] + plane.z +
                     plane.w * (1 - p[2][2]) / p[3][2];
    // Reads x, y, z and w as an array, so they must lie in this order without gaps.
    const float* values = &plane.x;
    for (int row = 0; row < 4; ++row) p[row][2] = values[row] / distance;
}

}

Transforms Combine(const DrawItem& item, const TransformOverrides& overrides) {
    Transforms result{*item.world, *item.view, *item.projection};
    // Vectors stand on the left of matrices, so an override acts after the item's own matrix.
    if (overrides.world) result.world = result.world * *overrides.world;
    if (overrides.view) result.view = result.view * *overrides.view;
    if (overrides.projection) result.projection = result.projection * *overrides.projection;
    if (overrides.clipNormal) {
        auto [x, y, z] = *overrides.clipNormal;
        // The plane goes through the origin of the world. The 0 keeps the view's translation out
        // of the normal, the 1 lets it move the origin. An origin at view depth 5 with the normal
        // (0, 0, 1) gives the plane (0, 0, 1, -5).
        Math::Vector4 normal = Math::Vector4{x, y, z, 0} * *item.view, origin = Math::Vector4{0, 0, 0, 1} * *item.view;
        float distance = normal.x * origin.x + normal.y * origin.y + normal.z * origin.z;
        MakeOblique(result.projection, {normal.x, normal.y, normal.z, -distance});
    }
    return result;
}

ITexture::Info Device::GetBackBufferInfo() const {
    return {present.BackBufferWidth, present.BackBufferHeight, 1, ITexture::Usage::RenderTarget};
}

// Direct3D 9 refuses a reset while buffers in its default memory or references to its own surfaces
// are still held, so all of them are let go here.
void Device::OnDeviceLost() {
    loader.Stop();
    sharedBuffers.Release();
    effects.ForEachAlive([](Effect& effect) { effect.OnLostDevice(); });
    backBuffer.Reset();
    depthStencil.Reset();
}

void Device::Reset() {
    FillPresentParameters();
    Require(device->Reset(present), L"failed to reset device");
    const auto [width, height] = std::pair(present.BackBufferWidth, present.BackBufferHeight);
    Log(Level::Trace, L"viewport size: %d x %d, aspect ratio=%f", width, height, float(width) / float(height));
}

void Device::OnDeviceReset() {
    // The reset has made new surfaces, and the old references were dropped in OnDeviceLost.
    backBuffer = device->GetRenderTarget();
    depthStencil = device->GetDepthStencilSurface();
    stateManager->ReferenceSetApply();
}

void Device::BeginFrame() {
    // Makes the first target of the frame count as new, so that its depth buffer is cleared even
    // if it is the one bound last.
    isDepthKnown = false;
    sharedBuffers.Discard();
}

void Device::SetRenderTarget(ITexture* target, bool useDepth) {
    com_ptr<IDirect3DSurface9> depth;
    if (target) depth = static_cast<Texture*>(target)->GetDepthStencil();
    else if (useDepth) depth = depthStencil;
    // Asked before the new depth surface is set, since it compares with the one still bound. Going
    // from the main target to itself with the same depth keeps the depth content and any clears
    // still pending; a texture as target always starts anew.
    bool isNew = target || !isDepthKnown || device->GetDepthStencilSurface() != depth;
    Report(device->SetRenderTarget(target ? &target->GetD3DTexture() : backBuffer),
        target ? L"couldn't set user render target" : L"couldn't set main render target");
    device->SetDepthStencilSurface(depth);
    if (isNew) pendingClears = depth ? D3DCLEAR_ZBUFFER | D3DCLEAR_STENCIL : 0;
    isDepthKnown = true;
}

void Device::Clear(const ClearValues& values) {
    const auto& [color, depth, stencil] = values;
    uint32_t flags = 0;
    if (color) flags |= D3DCLEAR_TARGET;
    if (depth) flags |= D3DCLEAR_ZBUFFER;
    if (stencil) flags |= D3DCLEAR_STENCIL;
    // Nothing was asked for, so the pending clears stay.
    if (!flags) return;
    HRESULT result =
        device->Clear(flags, PackColor(color.value_or(Math::Vector4{})), depth.value_or(0), stencil.value_or(0));
    if (result != D3D_OK)
        Log(Level::Data, L"failed to clear %s%s%s", color ? L"color" : L"", depth ? color ? L"/depth" : L"depth" : L"",
            stencil ? color || depth ? L"/stencil" : L"stencil" : L"");
    // A clear of depth alone leaves one of the stencil pending.
    pendingClears &= ~flags;
}

void Device::CopyBackBufferToTexture(ITexture& to) {
    Require(device->StretchRect(*backBuffer, to.GetD3DTexture(), D3DTEXF_LINEAR),
        L"failed to StretchRect() backbuffer to a texture");
}

void Device::CopyTextureToTexture(ITexture& from, ITexture& to) {
    Require(device->GetRenderTargetData(from.GetD3DTexture(), to.GetD3DTexture()), L"failed to GetRenderTargetData()");
}

void Device::DrawForeign(const std::function<void(IDirect3DDevice9&)>& draw) {
    stateManager->Forget(); // before, since the drawing may fail
    draw(*device);
}

void Device::DrawBatch(const PassInfo& pass, std::span<const DrawItem> items, const TransformOverrides& overrides) {
    if (items.empty()) return;
    // Waiting until something is drawn saves the clear if the caller makes its own first. Depth
    // goes to 1, the far end, and stencil to 0.
    if (lazyClears && pendingClears) {
        ClearValues values;
        if (pendingClears & D3DCLEAR_ZBUFFER) values.depth = 1;
        if (pendingClears & D3DCLEAR_STENCIL) values.stencil = 0;
        Clear(values);
    }

    // The effect of the first item serves for all, so a batch may only hold items of one effect
    // and pass.
    Effect& effect = static_cast<Material&>(*items[0].call->material).GetEffect();
    stateManager->NextStamp();
    for (int index : pass.enabled) {
        effect.BeginPass(index);
        for (size_t i = 0; i < items.size();) {
            const DrawItem& item = items[i];
            const DrawCall& call = *item.call;
            const auto& material = static_cast<Material&>(*call.material);
            // Later values replace earlier ones: first the material's, then the draw's texture and
            // parameters, then those for all draws.
            effect.Apply(material.GetParameters());
            effect.SetTexture("diffuse_tex", call.texture ? call.texture.Get() : material.GetTexture("diffuse_tex"));
            if (item.parameters) effect.Apply(*item.parameters);
            if (drawParameters) effect.Apply(*drawParameters);
            effect.SetTransforms(Combine(item, overrides));
            // The effect's pass has already begun, so changed parameters reach the device only
            // through this call.
            effect.CommitChanges();
            stateManager->Commit();

            // Neighbours that differ in nothing but their vertices are one draw.
            int count = GetCount(call);
            // The item stays the first of the run while the count grows, and i stops at the first
            // one that does not fit. Quads at 0, 4 and 8 become one draw of 12 vertices.
            for (++i; i < items.size() && Continues(item, count, items[i]); ++i) count += GetCount(*items[i].call);
            Draw(call, count);
        }
    }
}

void Device::Draw(const DrawCall& call, int count) {
    const auto& vertices = static_cast<const Buffer&>(*call.buffer);
    const BufferInfo& info = vertices.GetInfo();
    // For dynamic vertices the capacity is that of the last lock, since the range no longer covers
    // earlier ones.
    if (call.start < 0 || count < 0 || count > vertices.GetCapacity() - call.start)
        throw Fail(
            L"maximum buffer size exceeded, buffer=%d, tried to use=%d", vertices.GetCapacity(), call.start + count);
    const BufferRange& range = vertices.GetRange();
    // The stream begins at the call's first vertex, so all draws below count vertices from 0. An
    // offset of 1000, a start of 4 and a stride of 24 give byte 1096.
    device->SetStreamSource(range.memory, range.offset + call.start * info.stride, info.stride);
    device->SetFVF(info.fvf);

    if (call.indices) {
        const auto& indices = static_cast<const Buffer&>(*call.indices);
        // An index count of 0 takes all indices from firstIndex on.
        int indexCount = call.indexCount ? call.indexCount : indices.GetCount() - call.firstIndex;
        const PrimitiveRow& row = Primitives[int(indices.GetInfo().type)];
        device->SetIndices(indices.GetRange().memory);
        Require(device->DrawIndexedPrimitive(row.type, 0, call.firstIndex, row.GetCount(indexCount)),
            L"DrawIndexedPrimitive failed");
    } else if (info.type == PrimitiveType::QuadList) {
        device->SetIndices(static_cast<const Buffer&>(*quadIndices).GetRange().memory);
        // The shared indices cover QuadsPerDraw quads, so a longer run is split, and the base
        // vertex first * 4 lets each part use the same indices. Each quad is two triangles;
        // vertices beyond a multiple of 4 are not drawn.
        for (int first = 0; first < count / 4; first += QuadsPerDraw) {
            int quads = std::min(count / 4 - first, QuadsPerDraw);
            Require(device->DrawIndexedPrimitive(D3DPT_TRIANGLELIST, first * 4, 0, quads * 2),
                L"DrawIndexedPrimitive failed");
        }
    } else {
        const PrimitiveRow& row = Primitives[int(info.type)];
        Require(device->DrawPrimitive(row.type, 0, row.GetCount(count)), L"DrawPrimitive failed");
    }
}

}
