/*
 * Keeps one Direct3D texture for the library and fills it from a file, from memory or from a
 * picture made elsewhere. Every way ends in Show, which keeps the size and the texel scaling in
 * step with the picture. loadFromFile only notes a name; getSize and getTexelScaling call Load,
 * which reads it, so what this changes is mutable. Copied pixels stay in a locked texture until
 * GetPicture unlocks it.
 */
#include "visuals/mirvocegui/GuiTexture.h"

#include "base/Log.h"
#include "platform/device/D3DX.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/Exceptions.h>
#include <CEGUI/ResourceProvider.h>
#include <CEGUI/System.h>

namespace Kesk::Vorxen::MirvoCEGUI {

using namespace CEGUI; // for the macros of its exceptions

void GuiTexture::Show(const com_ptr<IDirect3DTexture9>& shown) const {
    picture = shown;
    D3DSURFACE_DESC desc = picture->GetLevelDesc(0);
    size = {float(desc.Width), float(desc.Height)};
    scale = {1 / size.d_width, 1 / size.d_height};
}

void GuiTexture::Create(const CEGUI::Sizef& wanted, uint32_t usage) const {
    // Direct3D restores managed textures after a device reset but refuses them as render targets,
    // so a texture with a usage goes to the default pool.
    D3DPOOL pool = usage ? D3DPOOL_DEFAULT : D3DPOOL_MANAGED;
    auto created = device.CreateTexture(int(wanted.d_width), int(wanted.d_height), 1, usage, D3DFMT_A8R8G8B8, pool);
    if (!created) throw RendererException("no texture of this size: " + name);
    Show(created);
}

IDirect3DTexture9* GuiTexture::GetPicture() {
    if (std::exchange(isLocked, false)) picture->UnlockRect(0);
    return picture.Get();
}

void GuiTexture::loadFromMemory(const void* pixels, const CEGUI::Sizef& pixelSize, PixelFormat format) {
    Create(pixelSize);
    Copy(pixels, CEGUI::Rectf({0, 0}, pixelSize), format == PF_RGB ? 3 : 4);
}

void GuiTexture::blitToMemory(void* pixels) {
    auto* to = static_cast<uint8_t*>(pixels);
    // A pixel 0x80FF4020 becomes the bytes FF 40 20 80, in the order that Copy reads.
    for (uint32_t pixel : GetPicture()->ReadPixels())
        for (int shift : {16, 8, 0, 24}) *to++ = uint8_t(pixel >> shift);
}

void GuiTexture::Load() const {
    if (file.empty()) return;
    CEGUI::ResourceProvider& provider = *CEGUI::System::getSingleton().getResourceProvider();
    CEGUI::RawDataContainer raw;
    com_ptr<IDirect3DTexture9> loaded;
    try {
        // The name is cleared before the read, so a picture that fails isn't tried again at each
        // call.
        provider.loadRawDataContainer(std::exchange(file, ""), raw, group);
        auto bytes = std::as_bytes(std::span(raw.getDataPtr(), raw.getSize()));
        loaded = D3DXCreateTextureFromFileInMemory(device, bytes, {.levels = 1, .format = D3DFMT_A8R8G8B8});
        provider.unloadRawDataContainer(raw);
    } catch (const std::exception&) {} // a missing file is no worse than a broken one
    if (loaded) return Show(loaded);
    Log(Level::Data, L"cannot read the picture %s", CEGUIStringToWide(name));
    // A single pixel still gives a size above 0 and a scaling to go with it.
    Create({1, 1});
}

// From bytes in the order red, green, blue, alpha. Letters come one by one, so the device gets them when it draws.
void GuiTexture::Copy(const void* pixels, const CEGUI::Rectf& area, int bytesPerPixel) {
    auto* from = static_cast<const uint8_t*>(pixels);
    D3DLOCKED_RECT locked = picture->LockRect(0);
    isLocked = true;
    for (int y = int(area.top()); y < int(area.bottom()); ++y) {
        // Rows of the texture are Pitch bytes apart, which can be more than its width takes; the
        // source has no gaps.
        auto* row = reinterpret_cast<uint32_t*>(static_cast<std::byte*>(locked.pBits) + y * locked.Pitch);
        for (int x = int(area.left()); x < int(area.right()); ++x, from += bytesPerPixel) {
            uint32_t alpha = bytesPerPixel == 4 ? from[3] : 255;
            row[x] = alpha << 24 | uint32_t(from[0]) << 16 | uint32_t(from[1]) << 8 | from[2];
        }
    }
}

}
