#include "graphics/implementation/Rasterizer.h"

#include "graphics/Adapter.h"
#include "graphics/IRender.h"
#include "platform/window/Keyboard.h"
#include "platform/window/Messages.h"
#include "runtime/config/Config.h"

#include <bit>
#include <numeric>

namespace Kesk::Graphics {

constexpr int GlowSize = 256;

static ITexture::Info MakeTarget(int size, ITexture::Usage usage = ITexture::Usage::RenderTarget) {
    return {size, size, 1, usage};
}

Rasterizer::Rasterizer(IGraphics& graphics) : graphics(graphics) {
    const Adapter& adapter = graphics.GetAdapter();
    hidesGuiOnF11 = adapter.GetPropertyOr(L"EnableF11NoGuiRender", 0) == 1;
    showsGraph = adapter.GetPropertyOr(L"Statistics", 0);
    showsFps = adapter.GetPropertyOr(L"StatisticsFps", 0);
    Config::ConfigInstance().Set(L"graphics", L"light", L"0");

    bool hasGlow = adapter.GetProperty(L"Glow") && adapter.GetRenderingPath();
    Log(Level::Info, L"%s", hasGlow ? L"Glow Enabled" : L"Glow Disabled");
    if (hasGlow) InitializeGlow();
    InitializeRenderTargets();
    graphics.AddDeviceListener(this);
    DrawBlack();
}

void Rasterizer::InitializeGlow() {
    glowTarget = graphics.CreateTexture(MakeTarget(GlowSize));
    if (!TestGlowSupport()) {
        Log(Level::Warning, L"compatibility testing for the Glow failed and it cannot be enabled");
        glowTarget.Reset();
        return;
    }
    sceneCopy = graphics.CreateTexture(MakeTarget(GlowSize));
    extractBrightAreas = graphics.GetMaterial(L"shaders/glow/materials.xml|ExtractBrightAreas");
    blur = graphics.GetMaterial(L"shaders/glow/materials.xml|Blur");
    blendGlow = graphics.GetMaterial(L"shaders/glow/materials.xml|BlendGlow");
    blurPasses = blur->Get("passes", 0);
}

// Whether an empty picture comes back empty from the device.
bool Rasterizer::TestGlowSupport() {
    try {
        com_ptr<ITexture> readable = graphics.CreateTexture(MakeTarget(GlowSize, ITexture::Usage::SystemMemory));
        IRender& render = graphics.GetRender();
        render.BeginQueue();
        render.Clear({.color = Math::Vector4{}, .depth = 1, .stencil = 0});
        graphics.CopyBackBufferToTexture(*glowTarget);
        graphics.CopyTextureToTexture(*glowTarget, *readable);
        render.EndFrame();
        uint32_t texel = *reinterpret_cast<const uint32_t*>(readable->Lock().bits);
        readable->Unlock();
        return texel == 0;
    } catch (const Exception&) {
        Log(Level::Warning, L"an exception was catched during the glow compatibility testing, trying to continue "
                            L"program execution glow disabled");
        return false;
    }
}

void Rasterizer::InitializeRenderTargets() {
    Log(Level::Info, L"Initializing light render targets");
    constexpr int divisors[] = {8, 4, 2};
    int quality = graphics.GetAdapter().GetProperty(L"LightMapSize");
    int divisor = quality >= 0 && quality < 3 ? divisors[quality] : 1;
    uint32_t width = graphics.GetBackBufferInfo().width / 5;
    int size = std::max(16, std::min(256, int(std::bit_ceil(width))) / divisor);
    Log(Level::Info, L"Creating LightRT size=%d", size);
    if (!lightTarget) lightTarget = graphics.CreateTexture(MakeTarget(size));
    else if (lightTarget->GetInfo().width != size) lightTarget->Recreate(MakeTarget(size));
}

void Rasterizer::SetFrameListener(IFrameListener* listener) {
    if (!listener) throw Fail(L"listener cannot be NULL");
    frameListener = listener;
}

void Rasterizer::RemoveFrameListener(IFrameListener* listener) {
    if (frameListener == listener) frameListener = nullptr;
}

void Rasterizer::AddQueueListener(IQueueListener* listener) {
    if (!listener) throw Fail(L"listener cannot be NULL");
    if (std::ranges::find(queueListeners, listener) == queueListeners.end()) queueListeners.push_back(listener);
}

void Rasterizer::DrawBlack() {
    IRender& render = graphics.GetRender();
    render.BeginQueue();
    render.Clear({.color = Math::Vector4{0, 0, 0, 1}, .depth = 1, .stencil = 0});
    render.EndFrame();
    render.Present();
}

bool Rasterizer::RenderFrame(bool tryRestore) {
    if (!graphics.CheckDevice(tryRestore)) return false;
    if (frameListener) {
        frameListener->OnRenderFrame();
        graphics.GetRender().Present();
    } else DrawBlack();
    return true;
}

void Rasterizer::RunQueueListeners() {
    if (!hidesGuiOnF11 || !Platform::IsKeyDown(VK_F11))
        for (size_t i = 0; i < queueListeners.size(); ++i) queueListeners[i]->OnRenderQueue();
    DrawStatistics();
}

void Rasterizer::DrawStatistics() {
    IRender& render = graphics.GetRender();
    if (showsFps) {
        frameTime = 0.1 * timer.Tick() + 0.9 * frameTime;
        render.DebugText(10, 10, Format(L"%2.1f fps", 1 / frameTime));
    }
    if (!showsGraph) return;

    // A bar for each layer, one for the lower ones together and one for the upper ones, on lines for every 50 commands.
    std::array<int, 256> counts = render.CountLayerItems();
    std::vector<Vertex::PositionColorTexture2> bars;
    float base = render.GetTargetSize().y - 40;
    auto add = [&](const Math::Rect& at, uint32_t color) {
        for (const auto& vertex : Vertex::MakeQuad(at, color)) bars.push_back(vertex);
    };
    auto addBar = [&](int place, int count) {
        float right = float(place * 3);
        add({right - 2, base - float(count * 5 + 1), right, base}, 0xFFFF0000);
    };
    for (int line = 1; line <= 151; line += 50) add({1, base - 1 - float(line), 770, base - float(line)}, 0xFFAA0000);
    for (int layer = 0; layer < 256; ++layer) addBar(layer + 2, counts[layer]);
    addBar(261, std::accumulate(&counts[0], &counts[179], 0));
    addBar(264, std::accumulate(&counts[179], &counts[Layer::Last + 1], 0));
    render.Draw({.quads = bars, .material = graphics.GetMaterial(L"Shaders/Misc/Materials.xml|Statistics")});
}

void Rasterizer::ApplyGlow() {
    if (!glowTarget) return;
    IRender& render = graphics.GetRender();
    graphics.CopyBackBufferToTexture(*sceneCopy);

    int direction = blurStep.GetID(sizeof(Math::Vector2), MaterialParameters::Type::Float2, "direction");
    auto cover = [&](const com_ptr<IMaterial>& material, const com_ptr<ITexture>& from, int layer) {
        Math::Vector2 size = render.GetTargetSize();
        auto quad = Vertex::MakeQuad({0, 0, size.x, size.y});
        render.Draw({.quads = quad,
            .material = material,
            .texture = from,
            .parameters = material == blur ? &blurStep : nullptr,
            .layer = layer});
    };
    auto drawInto = [&](const com_ptr<ITexture>& target, const com_ptr<IMaterial>& material,
                        const com_ptr<ITexture>& from) {
        render.BeginSubQueue(target, {.layer = Layer::Glow});
        cover(material, from, 0);
        render.EndSubQueue();
    };
    drawInto(glowTarget, extractBrightAreas, sceneCopy);
    for (int i = 0; i < blurPasses; ++i) {
        blurStep.Set(direction, Math::Vector2{1, 0});
        drawInto(sceneCopy, blur, glowTarget);
        blurStep.Set(direction, Math::Vector2{0, 1});
        drawInto(glowTarget, blur, sceneCopy);
    }
    cover(blendGlow, glowTarget, Layer::Glow + 1);
    render.SortQueues();
    render.Flush(Layer::Glow, Layer::Glow + 1);
}

}
