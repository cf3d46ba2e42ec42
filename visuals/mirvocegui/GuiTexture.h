#pragma once

#include "platform/device/IDirect3DDevice9.h"

#include <CEGUI/Rect.h>
#include <CEGUI/Texture.h>

namespace Kesk::Vorxen::MirvoCEGUI {

class GuiTexture final : public CEGUI::Texture {
public:
    GuiTexture(IDirect3DDevice9& device, const CEGUI::String& name) : device(device), name(name) {}

    void Show(const com_ptr<IDirect3DTexture9>& shown) const;
    void Create(const CEGUI::Sizef& wanted, uint32_t usage = 0) const;

    // With all that was copied into it.
    IDirect3DTexture9* GetPicture();

    const CEGUI::String& getName() const override { return name; }
    const CEGUI::Sizef& getSize() const override { return Load(), size; }
    const CEGUI::Sizef& getOriginalDataSize() const override { return getSize(); }
    const CEGUI::Vector2f& getTexelScaling() const override { return Load(), scale; }
    bool isPixelFormatSupported(PixelFormat format) const override { return format == PF_RGB || format == PF_RGBA; }

    // It is read when it is first drawn: most pictures are not shown for a long time.
    void loadFromFile(const CEGUI::String& wanted, const CEGUI::String& in) override { file = wanted, group = in; }
    void loadFromMemory(const void* pixels, const CEGUI::Sizef& pixelSize, PixelFormat format) override;
    void blitFromMemory(const void* pixels, const CEGUI::Rectf& area) override { Copy(pixels, area, 4); }
    void blitToMemory(void* pixels) override;

    // Somebody draws it anew in every frame. Its colours are multiplied with its alpha then.
    bool isLive = false;

private:
    void Load() const;
    void Copy(const void* pixels, const CEGUI::Rectf& area, int bytesPerPixel);

    IDirect3DDevice9& device;
    CEGUI::String name;
    mutable CEGUI::String file; // while it is unread
    CEGUI::String group;
    mutable com_ptr<IDirect3DTexture9> picture;
    mutable CEGUI::Sizef size{0, 0};
    mutable CEGUI::Vector2f scale{0, 0};
    bool isLocked = false;
};

}
