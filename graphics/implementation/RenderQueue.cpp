/*
 * Collects draws as small commands with a 64-bit sort key, while their vertices, matrices and
 * parameters lie in lists that the commands reach by index. The order of calls is Open, then
 * pushes and draws, Sort, Upload for a range of layers, GetItem for each draw, and Close. Sorting
 * moves only the commands, so the indices stay right.
 */
#include "graphics/implementation/RenderQueue.h"

#include <algorithm>
#include <bit>

namespace Kesk::Graphics {

constexpr int MostVertices = 1 << 24;

// From the top: 8 bits of layer, 2 of mode, 2 of sub, 20 unused, 32 of low. Layer 2, mode 1, sub 3
// give (2 * 4 + 1) * 4 + 3 = 39 above bit 52. A mode or sub above 3 would spill into its
// neighbour.
static uint64_t MakeKey(uint64_t layer, uint64_t mode, uint64_t sub, uint32_t low) {
    return ((layer * 4 + mode) * 4 + sub) << 52 | low;
}

// The bits of floats from zero up sort like their values: 1.0 is 3F800000, 2.0 is 40000000.
// Inverted they are C07FFFFF and BFFFFFFF, so 2.0 comes first. Other modes get 0 and keep the
// order of their calls.
static uint32_t GetSortValue(uint32_t mode, float value) {
    auto bits = std::bit_cast<uint32_t>(value);
    return mode == SortKey::Ascending ? bits : mode == SortKey::Descending ? ~bits : 0;
}

void RenderQueue::Open(const com_ptr<ITexture>& newTarget, const D3DVIEWPORT9& newViewport) {
    target = newTarget;
    viewport = newViewport;
    useDepth = true;
    matrices.assign(1, {});
    for (auto& stack : stacks) stack.assign(1, 0);

    float width = float(viewport.Width), height = float(viewport.Height);
    constexpr int projection = 2;
    constexpr float pixelCenter = 0.4275f;
    // Each set has three stacks: world, view, projection. Set 2 spans 0 to 1, set 3 keeps the
    // aspect ratio, and set 4 has one unit per pixel, since both of its edges shift alike.
    PushMatrix(2 * 3 + projection, Math::OrthoOffCenterLH(0, 1, 0, 1, 0, 1));
    PushMatrix(3 * 3 + projection, Math::OrthoOffCenterLH(0, width / height, 0, 1, 0, 1));
    PushMatrix(4 * 3 + projection,
        Math::OrthoOffCenterLH(pixelCenter, width + pixelCenter, pixelCenter, height + pixelCenter, 0, 1));
}

void RenderQueue::Close() {
    target.Reset();
    commands.clear();
    clears.clear();
    drawings.clear();
    calls.clear();
    vertices.clear();
    // The tables stay in the list for AddDraw to fill again, so their old content has to go here.
    for (MaterialParameters& table : parameters) table.Clear();
    parameterCount = 0;
}

// Matrices are only added until the next Open, so a recorded draw keeps its matrix after the pop.
void RenderQueue::PushMatrix(int stack, const Math::Matrix4& matrix) {
    stacks.at(stack).push_back(int(matrices.size()));
    matrices.push_back(matrix);
}

void RenderQueue::PopMatrix(int stack) {
    // The bottom entry stays, so back() always finds a matrix and a pop too many does nothing.
    if (stacks.at(stack).size() > 1) stacks[stack].pop_back();
}

void RenderQueue::Add(const SortKey& key, Kind kind, size_t index) {
    uint64_t sortKey = MakeKey(key.layer, key.mode, key.sub, GetSortValue(key.mode, key.value));
    commands.push_back({sortKey, uint32_t(commands.size()), uint8_t(key.layer), kind, uint32_t(index), nullptr});
}

void RenderQueue::AddDraw(const DrawCall& call, uint32_t passMask) {
    int set = call.transforms * 3;
    Call& added = calls.emplace_back(Call{call, int(vertices.size()), int(call.quads.size()), -1, stacks.at(set).back(),
        stacks.at(set + 1).back(), stacks.at(set + 2).back()});
    added.draw.material = call.material->GetMaterial();
    vertices.insert(vertices.end(), call.quads.begin(), call.quads.end());
    if (call.world) {
        // The draw's own world replaces the top of the stack for this draw alone.
        added.world = int(matrices.size());
        matrices.push_back(*call.world);
    }
    if (call.parameters) {
        if (parameterCount == parameters.size()) parameters.emplace_back();
        parameters[parameterCount] = *call.parameters;
        added.parameters = int(parameterCount++);
    }
    for (const PassInfo& pass : added.draw.material->GetPassInfos()) {
        if (!(pass.frustumMask & passMask)) continue;
        uint32_t layer = call.layer >= 0 ? call.layer : pass.renderingPass;
        // Puts draws of one effect and set side by side: serial 3 with set 1 gives 769.
        uint32_t low = pass.sorting == SortKey::ByEffect ? pass.effectSerial * 256 + call.transforms
                                                         : GetSortValue(pass.sorting, call.depth);
        commands.push_back({MakeKey(layer, pass.sorting, pass.index, low), uint32_t(commands.size()), uint8_t(layer),
            Kind::Draw, uint32_t(calls.size() - 1), &pass});
    }
}

void RenderQueue::Sort() {
    // The sort is not stable by itself; the order makes it so.
    std::ranges::sort(commands, {}, [](const Command& command) { return std::pair(command.key, command.order); });
}

void RenderQueue::Upload(Device& device, int fromLayer, int toLayer) {
    auto forEachQuadCall = [&](auto f) {
        for (const Command& command : commands)
            if (command.kind == Kind::Draw && command.layer >= fromLayer && command.layer <= toLayer)
                if (Call& call = calls[command.index]; call.vertexCount) f(call);
    };
    int count = 0;
    forEachQuadCall([&](Call& call) { count += call.vertexCount; });
    if (!count) return;

    using V = Vertex::PositionColorTexture2;
    // Each lock moves this buffer to new space, so draws of an earlier Upload must be made before
    // the next one.
    if (!quads) quads = device.CreateDynamicBuffer({MostVertices, sizeof(V), V::FVF, PrimitiveType::QuadList});
    BufferLock<V> lock(quads, count);
    int next = 0;
    forEachQuadCall([&](Call& call) {
        call.draw.buffer = quads;
        // Starts follow one another in sorted order, which lets DrawBatch join neighbours: 4 and 8
        // vertices start at 0 and 4.
        call.draw.start = next;
        call.draw.count = call.vertexCount;
        std::copy_n(&vertices[call.firstVertex], call.vertexCount, &lock[next]);
        next += call.vertexCount;
    });
}

DrawItem RenderQueue::GetItem(uint32_t index) const {
    const Call& call = calls[index];
    return {&call.draw, call.parameters < 0 ? nullptr : &parameters[call.parameters], &matrices[call.world],
        &matrices[call.view], &matrices[call.projection]};
}

}
