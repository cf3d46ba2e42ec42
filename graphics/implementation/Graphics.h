#pragma once

#include "graphics/IGraphics.h"
#include "graphics/implementation/MaterialCache.h"
#include "graphics/implementation/Rasterizer.h"
#include "graphics/implementation/Render.h"
#include "graphics/implementation/TextureCache.h"
#include "graphics/implementation/direct3d9/Device.h"
#include "graphics/text/TextManager.h"

namespace Kesk::Graphics {

class Graphics : public IGraphics {
public:
    Graphics(Adapter& adapter, Platform::Window& window);
    ~Graphics() override { Log(Level::Trace, L"shutting down"); }

    IRender& GetRender() override { return render; }
    IRasterizer& GetRasterizer() override { return *rasterizer; }
    Adapter& GetAdapter() override { return device->GetAdapter(); }
    Platform::Window& GetWindow() override { return window; }
    com_ptr<IDirect3DDevice9> GetDevice() override { return &device->GetDirect3D(); }

    com_ptr<ITexture> GetTexture(const std::wstring& name) override { return textures.GetTexture(name); }
    com_ptr<ITexture> CreateTexture(const ITexture::Info& info) override { return textures.CreateTexture(info); }
    void ReloadTextures() override { textures.RecreateAll(); }
    void PreloadTexture(const std::wstring& name) override {
        throw Fail(L"not supported yet, tried to preload texture name=%s", name);
    }
    com_ptr<IMaterial> GetMaterial(const std::wstring& name, bool isShared) override {
        return materials.GetMaterial(name, isShared);
    }

    com_ptr<ITextWriter> GetTextWriter(const std::wstring& name, float scale) override {
        return texts.GetTextWriter(name, scale);
    }
    com_ptr<ITextWriter2> GetTextWriter2(const std::wstring& name, float scale) override {
        return texts.GetTextWriter2(name, scale);
    }
    com_ptr<ITextWriter> CreateTextWriter(const FontInfo& info) override;
    com_ptr<ITextWriter2> CreateTextWriter2(const FontInfo& info) override;
    void AddFont(const std::wstring& name, const std::wstring& file) override { texts.AddFont(name, file); }

    com_ptr<IBuffer> CreateVertexBuffer(int count, int stride, uint32_t fvf, PrimitiveType type) override {
        return device->CreateDynamicBuffer({count, stride, fvf, type});
    }
    com_ptr<IBuffer> CreateStaticVertexBuffer(int count, int stride, uint32_t fvf, PrimitiveType type) override {
        return device->CreateStaticBuffer({count, stride, fvf, type});
    }
    com_ptr<IBuffer> CreateIndexBuffer(int count, PrimitiveType type) override {
        return device->CreateStaticBuffer({count, sizeof(uint16_t), 0, type});
    }

    std::map<std::wstring, com_ptr<IBuffer>>& GetStorage() override { return indexBuffers; }

    ITexture::Info GetBackBufferInfo() const override { return device->GetBackBufferInfo(); }
    void CopyBackBufferToTexture(ITexture& to) override { device->CopyBackBufferToTexture(to); }
    void CopyTextureToTexture(ITexture& from, ITexture& to) override { device->CopyTextureToTexture(from, to); }

    void AddDeviceListener(IDeviceListener* listener) override { deviceListeners.push_back(listener); }
    void RemoveDeviceListener(IDeviceListener* listener) override { std::erase(deviceListeners, listener); }

    bool CheckDevice(bool tryRestore) override;
    bool Resurrect() override;

private:
    void UpdateAspectRatio();
    bool IsWindowSeen();

    Platform::Window& window;
    com_ptr<Device> device;
    TextureCache textures;
    MaterialCache materials;
    TextManager texts;
    Render render;
    std::map<std::wstring, com_ptr<IBuffer>> indexBuffers;
    std::vector<IDeviceListener*> deviceListeners;
    std::unique_ptr<Rasterizer> rasterizer;
    bool logsRefusal = true; // once until the device is back
};

}
