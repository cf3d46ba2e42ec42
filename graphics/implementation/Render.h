/*
 * Records draws and matrices in the current queue, the last of the open ones, instead of sending
 * them to the device. A draw takes the matrices that are on top of that queue's stacks at the time
 * of the call, so a push has to come before the draws it is for. Clear, Present, the gamma ramp,
 * cull inversion and global parameters go straight to the device, so they act on what is flushed
 * after them, whenever it was recorded.
 */
#pragma once

#include "graphics/implementation/RenderQueue.h"

#include <memory>

namespace Kesk::Graphics {

class IGraphics;

class Render : public IRender {
public:
    Render(IGraphics& graphics, com_ptr<Device> device) : graphics(graphics), device(std::move(device)) {}

    void Draw(const DrawCall& call) override {
        // A call with neither a buffer nor quads has nothing to draw and makes no command.
        if (call.buffer || !call.quads.empty()) Current().AddDraw(call, passMask);
    }
    void DrawObject(IText& text, DrawCall call) override;
    void DrawObject(const IText2::Geometry& text, DrawCall call) override;
    void QueueClear(const SortKey& key, const ClearValues& values) override;
    void QueueDrawing(const SortKey& key, std::function<void(IDirect3DDevice9&)> draw) override;
    void DebugText(int x, int y, const std::wstring& text) override { debugTexts.push_back({x, y, text}); }

    void PushMatrix(int stack, const Math::Matrix4& matrix) override { Current().PushMatrix(stack, matrix); }
    void PopMatrix(int stack) override { Current().PopMatrix(stack); }
    // The reference points into a list that grows with each push and each draw that has its own
    // world. It may dangle after either, so copy the matrix to keep it.
    const Math::Matrix4& TopMatrix(int stack) override { return Current().TopMatrix(stack); }
    TransformOverrides& GetOverrides() override { return overrides; }
    void SetCullInversion(bool invert) override { device->SetCullInversion(invert); }
    // These count when a batch is drawn, not when a draw is recorded.
    void SetGlobalParameters(const MaterialParameters* parameters) override { device->SetDrawParameters(parameters); }

    void BeginSubQueue(const com_ptr<ITexture>& target, const SortKey& key) override {
        BeginSubQueue(target, GetWholeArea(target), key);
    }
    void BeginSubQueue(const com_ptr<ITexture>& target, const D3DVIEWPORT9& viewport, const SortKey& key) override;
    void EndSubQueue() override;

    Math::Vector2 GetTargetSize() const override;
    const D3DVIEWPORT9& GetViewport() const override { return Current().viewport; }
    uint32_t GetPassMask() const override { return passMask; }
    std::array<int, 256> CountLayerItems() override;
    LayerEntry GetLayerEntry(int layer) const override { return {layerCounts.at(layer), layerValues.at(layer)}; }
    void SetLayerValue(int layer, int value) override { layerValues.at(layer) = value; }

    void BeginQueue(const com_ptr<ITexture>& target, uint32_t mask) override {
        BeginQueue(target, GetWholeArea(target), mask);
    }
    void BeginQueue(const com_ptr<ITexture>& target, const D3DVIEWPORT9& viewport, uint32_t passMask) override;
    void SortQueues() override;
    void SetTarget(const com_ptr<ITexture>& target, bool useDepth) override {
        SetTarget(target, useDepth, GetWholeArea(target));
    }
    void SetTarget(const com_ptr<ITexture>& target, bool useDepth, const D3DVIEWPORT9& viewport) override;
    void Clear(const ClearValues& values) override { device->Clear(values); }
    void Flush(int fromLayer, int toLayer) override { Flush(Current(), fromLayer, toLayer); }
    void DrawDebugTexts() override;
    void EndFrame() override;
    void Present() override { device->Present(); }
    void SetGammaRamp(const D3DGAMMARAMP& ramp) override { device->SetGammaRamp(ramp); }

private:
    struct PlacedText {
        int x, y;
        std::wstring text;
    };

    RenderQueue& Current() const;
    D3DVIEWPORT9 GetWholeArea(const com_ptr<ITexture>& target) const;
    void Open(const com_ptr<ITexture>& target, const D3DVIEWPORT9& viewport);
    void ApplyTarget(const RenderQueue& queue, const RenderQueue* former = nullptr);
    void Flush(RenderQueue& queue, int fromLayer, int toLayer);
    void FlushBatch(const PassInfo* pass);

    IGraphics& graphics;
    com_ptr<Device> device;
    TransformOverrides overrides;
    // A pass is queued if its frustumMask shares a bit with this one: 6 & 4 gives 4 and is kept, 2
    // & 4 gives 0 and is left out. At 0 no pass is queued.
    uint32_t passMask = 0;
    // One entry for each value of a command's 8-bit layer; at() throws for a layer outside 0 to
    // 255.
    std::array<int, 256> layerCounts{}, layerValues{};
    // Held by pointer, so that a growing list does not move a queue that is referred to.
    std::vector<std::unique_ptr<RenderQueue>> queues; // those behind the count wait for their next use
    size_t queueCount = 0;
    std::vector<size_t> open; // places in the list; the last one is the current queue
    // Items point into the lists of their queue, so they must be drawn before it records more or
    // is closed.
    std::vector<DrawItem> batch;
    std::vector<Vertex::PositionColorTexture2> glyphs;
    std::vector<PlacedText> debugTexts;
    com_ptr<IText2> debugFont;
};

}
