#pragma once

#include "graphics/IBuffer.h"
#include "graphics/IMaterial.h"
#include "graphics/ITextWriter.h"

namespace Kesk {
class IDirect3DDevice9;

namespace Platform {
class Window;
}
}

namespace Kesk::Graphics {

class Adapter;
class IRasterizer;
class IRender;

// Everything about drawing. Pictures, materials and fonts have names like "ui2/fonts.xml|Default": a file and, behind
// the bar, one of its entries. They are loaded once and shared.
class IGraphics : public ReferenceCounted {
public:
    // Hears of a lost device that is back.
    class IDeviceListener {
    public:
        virtual ~IDeviceListener() = default;
        virtual void OnDeviceReset(bool sizeChanged) = 0;
    };

    virtual IRender& GetRender() = 0;
    virtual IRasterizer& GetRasterizer() = 0;
    virtual Adapter& GetAdapter() = 0;
    virtual Platform::Window& GetWindow() = 0;
    virtual com_ptr<IDirect3DDevice9> GetDevice() = 0;

    virtual com_ptr<ITexture> GetTexture(const std::wstring& name) = 0;
    virtual com_ptr<ITexture> CreateTexture(const ITexture::Info& info) = 0;
    virtual void ReloadTextures() = 0; // unused by the game

    // Not supported yet: always throws. Unused by the game.
    virtual void PreloadTexture(const std::wstring& name) = 0;

    // One that isn't shared has values of its own.
    virtual com_ptr<IMaterial> GetMaterial(const std::wstring& name, bool isShared = true) = 0;

    // Null when the file has no such font.
    virtual com_ptr<ITextWriter2> GetTextWriter2(const std::wstring& name, float scale = 1) = 0;
    virtual com_ptr<ITextWriter> GetTextWriter(const std::wstring& name, float scale = 1) = 0;
    virtual com_ptr<ITextWriter> CreateTextWriter(const FontInfo& info) = 0;
    virtual com_ptr<ITextWriter2> CreateTextWriter2(const FontInfo& info) = 0;

    // Makes a font file known under a name.
    virtual void AddFont(const std::wstring& name, const std::wstring& file) = 0;

    // Dynamic vertices must be written in every frame; a buffer lives until the next one. The game uses only these.
    virtual com_ptr<IBuffer> CreateVertexBuffer(int count, int stride, uint32_t fvf, PrimitiveType type) = 0;
    virtual com_ptr<IBuffer> CreateStaticVertexBuffer(int count, int stride, uint32_t fvf, PrimitiveType type) = 0;
    virtual com_ptr<IBuffer> CreateIndexBuffer(int count, PrimitiveType type) = 0;

    template <class V> com_ptr<IBuffer> CreateVertexBuffer(int count, PrimitiveType type) {
        return CreateVertexBuffer(count, sizeof(V), V::FVF, type);
    }

    // Index buffers that several things share, by name.
    virtual std::map<std::wstring, com_ptr<IBuffer>>& GetStorage() = 0;

    // What the window shows.
    virtual ITexture::Info GetBackBufferInfo() const = 0;
    virtual void CopyBackBufferToTexture(ITexture& to) = 0;
    virtual void CopyTextureToTexture(ITexture& from, ITexture& to) = 0;

    virtual void AddDeviceListener(IDeviceListener* listener) = 0;
    virtual void RemoveDeviceListener(IDeviceListener* listener) = 0;

    // Once per frame: whether the device can draw. A lost one is brought back when it is asked for and possible.
    virtual bool CheckDevice(bool tryRestore) = 0;

    // Resets the device, also for another screen mode; false while the window can't be seen.
    virtual bool Resurrect() = 0;
};

com_ptr<IGraphics> CreateGraphics(Adapter& adapter, Platform::Window& window);

}
