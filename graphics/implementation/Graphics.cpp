#include "graphics/implementation/Graphics.h"

#include "graphics/text/TextWriter.h"
#include "graphics/text/TextWriter2.h"
#include "platform/window/Window.h"

namespace Kesk::Graphics {

Graphics::Graphics(Adapter& adapter, Platform::Window& window)
    : window(window), device(MakeCounted<Device>(adapter, window)), textures(device), materials(*device, textures),
      texts(*this), render(*this, device) {
    UpdateAspectRatio();
    rasterizer = std::make_unique<Rasterizer>(*this);
}

com_ptr<ITextWriter> Graphics::CreateTextWriter(const FontInfo& info) { return MakeCounted<TextWriter>(texts, info); }

com_ptr<ITextWriter2> Graphics::CreateTextWriter2(const FontInfo& info) {
    return MakeCounted<TextWriter2>(texts, info);
}

void Graphics::UpdateAspectRatio() {
    ITexture::Info size = device->GetBackBufferInfo();
    device->GetAdapter().SetAspectRatio(float(size.width) / float(size.height));
}

bool Graphics::CheckDevice(bool tryRestore) {
    texts.Update();
    HRESULT state = device->TestCooperativeLevel();
    if (state == D3DERR_DEVICENOTRESET) return tryRestore && Resurrect();
    return state != D3DERR_DEVICELOST;
}

bool Graphics::IsWindowSeen() {
    const wchar_t* reason = window.IsMinimized()                        ? L"IsWindowIconic() returned false"
                            : !window.IsVisible()                       ? L"IsWindowVisible() returned false"
                            : !window.GetWidth() || !window.GetHeight() ? L"windows RECT not visible"
                                                                        : nullptr;
    if (reason && std::exchange(logsRefusal, false)) Log(Level::Trace, L"%s", reason);
    return !reason;
}

bool Graphics::Resurrect() {
    if (device->TestCooperativeLevel() == D3DERR_DEVICELOST || !IsWindowSeen()) return false;
    logsRefusal = true;
    ITexture::Info before = device->GetBackBufferInfo();
    textures.OnDeviceLost();
    device->OnDeviceLost();
    device->Reset();
    device->OnDeviceReset();
    UpdateAspectRatio();
    ITexture::Info after = device->GetBackBufferInfo();
    bool sizeChanged = before.width != after.width || before.height != after.height;
    for (IDeviceListener* listener : std::vector(deviceListeners)) listener->OnDeviceReset(sizeChanged);
    textures.AcquireAll();
    return true;
}

com_ptr<IGraphics> CreateGraphics(Adapter& adapter, Platform::Window& window) {
    try {
        auto graphics = MakeCounted<Graphics>(adapter, window);
        Log(Level::Info, L"## GraphicsInit ## 1 ##");
        return graphics;
    } catch (const Exception&) {
        Log(Level::Info, L"## GraphicsInit ## 0 ##");
        throw;
    }
}

}
