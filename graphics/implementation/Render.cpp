#include "graphics/implementation/Render.h"

#include "graphics/IGraphics.h"

namespace Kesk::Graphics {

RenderQueue& Render::Current() const {
    if (open.empty()) throw Fail(L"no queue is open");
    return *queues[open.back()];
}

D3DVIEWPORT9 Render::GetWholeArea(const com_ptr<ITexture>& target) const {
    const ITexture::Info info = target ? target->GetInfo() : device->GetBackBufferInfo();
    return {0, 0, info.width, info.height};
}

void Render::Open(const com_ptr<ITexture>& target, const D3DVIEWPORT9& viewport) {
    if (queueCount == queues.size()) queues.push_back(std::make_unique<RenderQueue>());
    queues[queueCount]->Open(target, viewport);
    open.push_back(queueCount++);
}

void Render::BeginQueue(const com_ptr<ITexture>& target, const D3DVIEWPORT9& viewport, uint32_t mask) {
    device->BeginFrame();
    passMask = mask;
    Open(target, viewport);
    ApplyTarget(Current());
}

void Render::BeginSubQueue(const com_ptr<ITexture>& target, const D3DVIEWPORT9& viewport, const SortKey& key) {
    Current().Add(key, RenderQueue::Kind::SubQueue, queueCount);
    Open(target, viewport);
}

void Render::EndSubQueue() {
    if (open.size() < 2) throw Fail(L"no sub-queue is open");
    open.pop_back();
}

void Render::DrawObject(IText& text, DrawCall call) {
    auto quad = Vertex::MakeQuad(text.GetRect(), text.GetColors(), text.GetTextureCoordinates());
    call.quads = quad;
    call.texture = text.GetTexture();
    Draw(call);
}

void Render::DrawObject(const IText2::Geometry& text, DrawCall call) {
    glyphs.clear();
    for (const auto& [texture, position, color] : text.quads)
        for (const auto& vertex : Vertex::MakeQuad(position, color, texture)) glyphs.push_back(vertex);
    call.quads = glyphs;
    call.texture = text.texture;
    Draw(call);
}

void Render::QueueClear(const SortKey& key, const ClearValues& values) {
    RenderQueue& queue = Current();
    queue.Add(key, RenderQueue::Kind::Clear, queue.clears.size());
    queue.clears.push_back(values);
}

void Render::QueueDrawing(const SortKey& key, std::function<void(IDirect3DDevice9&)> draw) {
    RenderQueue& queue = Current();
    queue.Add(key, RenderQueue::Kind::Drawing, queue.drawings.size());
    queue.drawings.push_back(std::move(draw));
}

Math::Vector2 Render::GetTargetSize() const {
    const D3DVIEWPORT9& area = GetViewport();
    return {float(area.Width), float(area.Height)};
}

std::array<int, 256> Render::CountLayerItems() {
    layerCounts.fill(0);
    for (const RenderQueue::Command& command : Current().commands) ++layerCounts[command.layer];
    return layerCounts;
}

void Render::SortQueues() {
    for (size_t i = 0; i < queueCount; ++i) queues[i]->Sort();
}

void Render::SetTarget(const com_ptr<ITexture>& target, bool useDepth, const D3DVIEWPORT9& viewport) {
    RenderQueue& queue = Current();
    queue.target = target;
    queue.useDepth = useDepth;
    queue.viewport = viewport;
    ApplyTarget(queue);
}

void Render::ApplyTarget(const RenderQueue& queue, const RenderQueue* former) {
    if (!former || former->target != queue.target || former->useDepth != queue.useDepth)
        device->SetRenderTarget(queue.target.Get(), queue.useDepth);
    device->SetViewport(queue.viewport);
}

void Render::Flush(RenderQueue& queue, int fromLayer, int toLayer) {
    queue.Upload(*device, fromLayer, toLayer);
    batch.clear();
    const PassInfo* pass = nullptr;
    for (const RenderQueue::Command& command : queue.commands) {
        if (command.layer < fromLayer) continue;
        if (command.layer > toLayer) break;
        if (command.pass != pass) FlushBatch(std::exchange(pass, command.pass));
        switch (command.kind) {
        case RenderQueue::Kind::Draw:
            batch.push_back(queue.GetItem(command.index));
            if (pass->passCount > 1) FlushBatch(pass);
            break;
        case RenderQueue::Kind::Clear: device->Clear(queue.clears[command.index]); break;
        case RenderQueue::Kind::Drawing: device->DrawForeign(queue.drawings[command.index]); break;
        case RenderQueue::Kind::SubQueue: {
            RenderQueue& inner = *queues[command.index];
            ApplyTarget(inner, &queue);
            Flush(inner, 0, Layer::Last);
            ApplyTarget(queue, &inner);
        }
        }
    }
    FlushBatch(pass);
}

void Render::FlushBatch(const PassInfo* pass) {
    if (pass) device->DrawBatch(*pass, batch, overrides);
    batch.clear();
}

void Render::DrawDebugTexts() {
    if (debugTexts.empty()) return;
    if (!debugFont) {
        std::wstring characters;
        for (wchar_t c = L' '; c < 127; ++c) characters += c;
        debugFont = graphics.CreateTextWriter2({.FontName = L"Arial", .Size = 20})->CreateText(characters);
    }
    com_ptr<IMaterial> material = graphics.GetMaterial(L"Shaders/GUI/Materials.xml|Sprite");
    for (const auto& [x, y, text] : debugTexts) {
        Math::Matrix4 place = Math::Translation({float(x), float(y), 0});
        DrawObject(
            debugFont->Layout(text, 0, 0xFFFFFFFF), {.material = material, .world = &place, .layer = Layer::DebugText});
    }
    Current().Sort();
    Flush(Layer::DebugText, Layer::DebugText);
}

void Render::EndFrame() {
    for (size_t i = 0; i < queueCount; ++i) queues[i]->Close();
    queueCount = 0;
    open.clear();
    debugTexts.clear();
    SetGlobalParameters(nullptr);
}

}
