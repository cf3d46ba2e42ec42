#pragma once

#include "visuals/mirvocegui/WidgetPicture.h"

#include <CEGUI/Renderer.h>

#include <map>
#include <memory>
#include <vector>

namespace Kesk::Vorxen::MirvoCEGUI {

// Draws the widgets on our device.
class GuiRenderer final : public CEGUI::Renderer {
public:
    GuiRenderer(const com_ptr<IDirect3DDevice9>& device, const CEGUI::Sizef& size);
    ~GuiRenderer() override;

    // Shows a picture that somebody else draws under this name.
    void ShowTexture(const CEGUI::String& name, const com_ptr<IDirect3DTexture9>& picture);

    // The library hands each geometry in, while all are drawn.
    void DrawWidgets();
    void Draw(const GuiGeometry& widget) { drawn.push_back(&widget); }

    void OnDeviceReset() { picture.Forget(); }
    IDirect3DDevice9& GetDevice() const { return *device; }

    float scale = 1; // the pixels that a unit takes

    CEGUI::RenderTarget& getDefaultRenderTarget() override;
    CEGUI::GeometryBuffer& createGeometryBuffer() override;
    void destroyGeometryBuffer(const CEGUI::GeometryBuffer& buffer) override;
    void destroyAllGeometryBuffers() override;

    // No window needs a picture of its own, for all of them are one.
    CEGUI::TextureTarget* createTextureTarget() override { return nullptr; }
    void destroyTextureTarget(CEGUI::TextureTarget*) override {}
    void destroyAllTextureTargets() override {}

    CEGUI::Texture& createTexture(const CEGUI::String& name) override;
    CEGUI::Texture& createTexture(
        const CEGUI::String& name, const CEGUI::String& file, const CEGUI::String& group) override;
    CEGUI::Texture& createTexture(const CEGUI::String& name, const CEGUI::Sizef& size) override;
    void destroyTexture(CEGUI::Texture& texture) override;
    void destroyTexture(const CEGUI::String& name) override;
    void destroyAllTextures() override;
    CEGUI::Texture& getTexture(const CEGUI::String& name) const override;
    bool isTextureDefined(const CEGUI::String& name) const override;

    void beginRendering() override { drawn.clear(); }
    void endRendering() override {}
    void setDisplaySize(const CEGUI::Sizef& size) override;
    const CEGUI::Sizef& getDisplaySize() const override { return size; }
    const CEGUI::Vector2f& getDisplayDPI() const override { return dpi; }
    CEGUI::uint getMaxTextureSize() const override { return 4096; }
    const CEGUI::String& getIdentifierString() const override { return identifier; }

private:
    void SetStates();

    com_ptr<IDirect3DDevice9> device;
    CEGUI::Sizef size;
    CEGUI::Vector2f dpi{72, 72}; // so that the sizes of fonts are pixels
    CEGUI::String identifier = "Mirvo";
    std::unique_ptr<CEGUI::RenderTarget> screen;
    WidgetPicture picture;
    std::map<CEGUI::String, std::unique_ptr<GuiTexture>, CEGUI::StringFastLessCompare> textures;
    std::vector<std::unique_ptr<GuiGeometry>> geometry;
    std::vector<const GuiGeometry*> drawn;
};

}
