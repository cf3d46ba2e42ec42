#pragma once

#include "platform/device/IDirect3DDevice9.h"

#include <CEGUI/Renderer.h>

#include <map>
#include <memory>
#include <vector>

namespace Kesk::Vorxen::MirvoCEGUI {

class GuiTexture;
class GuiGeometry;
class GuiTextureTarget;

// Draws the widgets on our device; each keeps its vertices there until it changes.
class GuiRenderer final : public CEGUI::Renderer {
public:
    GuiRenderer(const com_ptr<IDirect3DDevice9>& device, const CEGUI::Sizef& size);
    ~GuiRenderer() override;

    // Shows a picture that somebody else draws under this name.
    void ShowTexture(const CEGUI::String& name, const com_ptr<IDirect3DTexture9>& picture);

    // Draws all widgets. While they stand still they are one picture, of which only what is covered is drawn.
    void DrawWidgets(bool standStill);

    CEGUI::RenderTarget& getDefaultRenderTarget() override;
    CEGUI::GeometryBuffer& createGeometryBuffer() override;
    void destroyGeometryBuffer(const CEGUI::GeometryBuffer& buffer) override;
    void destroyAllGeometryBuffers() override;
    CEGUI::TextureTarget* createTextureTarget() override;
    void destroyTextureTarget(CEGUI::TextureTarget* target) override;
    void destroyAllTextureTargets() override;

    CEGUI::Texture& createTexture(const CEGUI::String& name) override;
    CEGUI::Texture& createTexture(
        const CEGUI::String& name, const CEGUI::String& file, const CEGUI::String& group) override;
    CEGUI::Texture& createTexture(const CEGUI::String& name, const CEGUI::Sizef& size) override;
    void destroyTexture(CEGUI::Texture& texture) override;
    void destroyTexture(const CEGUI::String& name) override;
    void destroyAllTextures() override;
    CEGUI::Texture& getTexture(const CEGUI::String& name) const override;
    bool isTextureDefined(const CEGUI::String& name) const override;

    void beginRendering() override;
    void endRendering() override;
    void setDisplaySize(const CEGUI::Sizef& size) override;
    const CEGUI::Sizef& getDisplaySize() const override { return size; }
    const CEGUI::Vector2f& getDisplayDPI() const override { return dpi; }
    CEGUI::uint getMaxTextureSize() const override { return 4096; }
    const CEGUI::String& getIdentifierString() const override { return identifier; }

private:
    void TakePicture();

    com_ptr<IDirect3DDevice9> device;
    CEGUI::Sizef size;
    CEGUI::Vector2f dpi{72, 72}; // so that the sizes of fonts are pixels
    CEGUI::String identifier = "Mirvo";
    CEGUI::uint serial = 0;
    std::unique_ptr<CEGUI::RenderTarget> screen;
    GuiTextureTarget* picture = nullptr;
    std::unique_ptr<GuiGeometry> still; // the picture's covered parts, while it is good
    std::map<CEGUI::String, std::unique_ptr<GuiTexture>, CEGUI::StringFastLessCompare> textures;
    std::vector<std::unique_ptr<GuiGeometry>> geometry;
    std::vector<std::unique_ptr<GuiTextureTarget>> targets;
};

}
